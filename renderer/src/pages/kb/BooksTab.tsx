/*
 * Shows one book in two columns: its facts with the buttons that act on it, and its chapter list.
 * The counts and the status come from the pack's row, while the chapters are read from the pack
 * itself through useChapters, which skips the read and gives an empty list unless the row counts
 * chapters and the pack is here. A click on a chapter passes its place in that list to the reader,
 * not its printed number, so readChapters must keep the order of the pack. Both columns accept a
 * missing item, and an item without a row.
 */
import type { PackRow } from '@vondrel/bridge';
import { EmptyState } from '../../ui/EmptyState';
import { useLoading } from '../../ui/useLoading';
import { WhenLoaded } from '../../ui/WhenLoaded';
import { Column } from './Column';
import { DownloadButton } from './DownloadButton';
import { keepLast } from './keepLast';
import { isHere, type Listed } from './shelf';
import type { Downloads } from './useDownloads';
import { useStudyLinks } from './useStudyLinks';

interface BooksTabProps {
  /** The book that is shown; missing when there is none. */
  item: Listed | undefined;
  /**
   * Only chooses the wording of the hint for an empty book that has no row; with a row, the hint
   * doesn't depend on it.
   */
  remoteOk: boolean;
  downloads: Downloads;
  onEntries: (packId: string) => void;
}

/** The details of a book, and its chapters. */
export function BooksTab({ item, remoteOk, downloads, onEntries }: BooksTabProps) {
  const { openReader } = useStudyLinks();
  // The hook runs even without an item, because hooks must run in the same order on each render;
  // it then yields an empty list.
  const chapters = useChapters(item?.row);
  return (
    <>
      <Column title="书籍信息">
        <BookInfo item={item} remoteOk={remoteOk} downloads={downloads} onEntries={onEntries} />
      </Column>
      <Column title="章节目录">
        <WhenLoaded from={chapters} failed="目录读取失败：">
          {(list) =>
            list.length === 0 ? (
              <EmptyState text="暂无正文章节">
                <p className="hint">
                  {item?.row?.status === 'update'
                    ? '（内容包有新版本，更新后显示）'
                    : '（内容包未下载，或该包只有提炼词条）'}
                </p>
              </EmptyState>
            ) : (
              <ol className="kb-chapters">
                {list.map(({ no, title, sections }, place) => (
                  <li key={place}>
                    <button
                      type="button"
                      title={`阅读第 ${no} 章`}
                      onClick={() => item && openReader(item.id, item.name, place)}
                    >
                      <span>
                        第 {no} 章 · {title}
                      </span>
                      <small>
                        {sections} 节{place === 0 && ' · 起始'}
                      </small>
                    </button>
                  </li>
                ))}
              </ol>
            )
          }
        </WhenLoaded>
      </Column>
    </>
  );
}

function BookInfo({ item, remoteOk, downloads, onEntries }: BooksTabProps) {
  const { openReader } = useStudyLinks();
  if (!item) return <p className="kb-book-name">未选择书籍</p>;
  const { id, name, row } = item;
  // An item without a row gets zero for both counts, which hides the reading and entry buttons and
  // leaves the name and a hint.
  const { book = 0, entries = 0, desc } = row ?? {};
  // A book with an update available can be read as it is.
  const canRead = row !== undefined && isHere(row);
  // A pack with status 'update' isn't called empty even when both counts are 0, and neither is one
  // that isn't downloaded. With 0 and 0, an installed row or a missing row gives true.
  const isEmpty = book === 0 && entries === 0 && (!row || row.status === 'installed');
  return (
    <div className="kb-scroll">
      <p className="kb-book-name selectable">{name}</p>
      {desc && <p className="kb-book-desc selectable">{desc}</p>}
      {row && (
        <dl className="kb-facts">
          <dt>正文：</dt>
          <dd>{book > 0 ? `${book} 章` : '无正文段'}</dd>
          <dt>词条：</dt>
          <dd>{entries > 0 ? `${entries} 条` : '无（纯正文书）'}</dd>
          <dt>内容包：</dt>
          <dd>{stateOf(row)}</dd>
        </dl>
      )}
      <div className="kb-buttons">
        {book > 0 && (
          <button
            type="button"
            className="btn btn-primary"
            disabled={!canRead}
            title={canRead ? '打开书阅读器阅读正文' : '请先下载内容包'}
            onClick={() => openReader(id, name)}
          >
            阅读正文
          </button>
        )}
        {entries > 0 && (
          <button
            type="button"
            className="btn"
            title="查看该书 AI 词条"
            onClick={() => onEntries(id)}
          >
            查看词条（{entries}）
          </button>
        )}
        {row && row.status !== 'installed' && (
          <DownloadButton
            packId={id}
            label={canRead ? '更新内容包' : '下载内容包'}
            progressLabel={canRead ? '更新' : undefined}
            className={canRead ? 'btn' : undefined}
            downloads={downloads}
          />
        )}
      </div>
      {isEmpty && (
        <p className="hint">
          {remoteOk || row ? '（该书内容包尚未发布内容）' : '（内容源暂不可达，连接后可查看）'}
        </p>
      )}
    </div>
  );
}

/**
 * Any status other than 'update' and 'installed' reads as not downloaded. An installed row without
 * a localVersion shows the version of the row instead: with version 3 that is "已装 v3".
 */
function stateOf({ status, localVersion, version }: PackRow): string {
  if (status === 'update') return '有新版本';
  return status === 'installed' ? `已装 v${localVersion ?? version}` : '未下载';
}

/** The chapters of an installed book. */
const readChapters = keepLast(async (packId) => {
  // A pack without a book gives an empty list, not an error. A chapter without a number is counted
  // from its place: the third one has place 2 and becomes 3. A number of 0 is kept, since only
  // null and undefined are replaced.
  const book = await desk.pack.book(packId);
  return (book?.chapters ?? []).map(({ no, title = '', sections }, place) => ({
    no: no ?? place + 1,
    title,
    sections: sections?.length ?? 0,
  }));
});

function useChapters(row: PackRow | undefined) {
  // A row that counts no chapters, or whose pack isn't here, leaves the id undefined, and then
  // nothing is read.
  const packId = row?.book && isHere(row) ? row.id : undefined;
  // An update keeps the id and changes only localVersion, so the version has to be among the
  // values below for the chapters to be read again. The loader inside readChapters ignores it; it
  // is there for keepLast. Without a row it is the text "undefined", which is stable between
  // renders.
  const version = String(row?.localVersion);
  return useLoading(
    async () => (packId === undefined ? [] : readChapters(packId, version)),
    [packId, version],
  );
}
