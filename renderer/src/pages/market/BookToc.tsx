/*
 * Shows a book's chapter list as a details section with three faces: placeholder bars while
 * loading, a retry link after a failure, and the chapters with their count. A book without
 * chapters gets no section at all.
 */
import { useBookToc } from './useBookToc';

/** The chapters of a book in its details; nothing when it has none. */
export function BookToc({ assetId }: { assetId: string }) {
  // `toc` is undefined until an answer comes, null when the book has no chapters, and otherwise
  // holds them. So the next line must test for null exactly: a plain falsy test would also hide
  // the loading and failure states.
  const { value: toc, error, reload } = useBookToc(assetId);
  if (toc === null) return null;
  const isLoading = !toc && !error;
  return (
    <section className="asset-part">
      <h3>
        目录
        {isLoading && <small>加载中…</small>}
        {toc && <small>共 {toc.chapterCount ?? toc.chapters.length} 章</small>}
        {error && (
          <>
            <small role="alert">加载失败（服务端较慢或网络异常）</small>
            <button type="button" className="link" onClick={reload}>
              重试
            </button>
          </>
        )}
      </h3>
      {isLoading && (
        <div className="toc-waiting" aria-hidden="true">
          <i />
          <i />
          <i />
        </div>
      )}
      {toc && (
        <ol className="toc-chapters">
          {toc.chapters.map(({ no, title, sectionCount }, place) => (
            <li key={place}>
              <span className="toc-no">{no}</span>
              <span className="toc-title" title={title}>
                {title}
              </span>
              {sectionCount > 0 && <small>{sectionCount} 节</small>}
            </li>
          ))}
        </ol>
      )}
    </section>
  );
}
