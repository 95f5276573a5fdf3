import { useBookToc } from './useBookToc';

/** The chapters of a book in its details; nothing when it has none. */
export function BookToc({ assetId }: { assetId: string }) {
  const { answer, retry } = useBookToc(assetId);
  if (answer && !answer.failed && !answer.toc) return null;
  return (
    <section className="asset-part">
      <h3>
        目录
        {!answer && <small>加载中…</small>}
        {answer?.toc && <small>共 {answer.toc.chapterCount} 章</small>}
        {answer?.failed && (
          <>
            <small role="alert">加载失败（服务端较慢或网络异常）</small>
            <button type="button" className="link" onClick={retry}>
              重试
            </button>
          </>
        )}
      </h3>
      {!answer && (
        <div className="toc-waiting" aria-hidden="true">
          <i />
          <i />
          <i />
        </div>
      )}
      {answer?.toc && (
        <ol className="toc-chapters">
          {answer.toc.chapters.map(({ no, title, sectionCount }, place) => (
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
