/*
 * Lists the entries of one pack, narrowed by the search text, beside the selected entry in full.
 * The entries, the selection and the reload come from the caller's packEntries, and the search
 * text is the caller's too, so this component keeps no state of its own. A click gives a place in
 * the filtered list, which is turned back into the entry before it is selected. When the pack has
 * loaded with no entries, NoEntries explains why and offers the step that fits.
 */
import { useMemo } from 'react';
import { EmptyState, FailedState } from '../../ui/EmptyState';
import { SearchField } from '../../ui/SearchField';
import { Column } from './Column';
import { DownloadButton } from './DownloadButton';
import { EntryDetail } from './EntryDetail';
import { EntryRows } from './EntryRows';
import { countText } from './kbRows';
import { entryFinder, type PackEntry } from './packEntry';
import { isHere, type Listed } from './shelf';
import type { Downloads } from './useDownloads';
import type { usePackEntries } from './usePackEntries';
import { useStudyLinks } from './useStudyLinks';

interface EntriesTabProps {
  item: Listed | undefined;
  packEntries: ReturnType<typeof usePackEntries>;
  search: string;
  onSearch: (search: string) => void;
  downloads: Downloads;
  onFavorite: (entry: PackEntry) => void;
}

/**
 * One shared array keeps the memo below valid while nothing has loaded; a new [] on each render
 * would build the finder again each time.
 */
const NO_ENTRIES: readonly PackEntry[] = [];

/** The entries of a pack, and the selected one. */
export function EntriesTab(props: EntriesTabProps) {
  const { item, packEntries, search, onSearch, downloads, onFavorite } = props;
  // The default serves the list and the finder only. The heading and the empty notice read
  // packEntries.entries itself, so that entries which haven't loaded aren't reported as none.
  const { entries = NO_ENTRIES, entry, select, error, reload } = packEntries;
  // The finder is built once for each set of entries, and typing only runs it again. The selected
  // row is found in its result by identity, so it has to return the same entry objects. If the
  // search hides the selected entry, the index is -1 and no row is marked, but its details stay.
  const find = useMemo(() => entryFinder(entries), [entries]);
  const found = useMemo(() => find(search), [find, search]);
  return (
    <>
      <Column
        title={`${item?.name ?? '词条'}${countText(packEntries.entries)}`}
        tools={
          <SearchField
            placeholder="搜标题 / 标签 / 内容"
            value={search}
            onChange={(event) => onSearch(event.target.value)}
          />
        }
      >
        {error && <FailedState text={`词条加载失败：${error}`} onRetry={reload} />}
        {packEntries.entries?.length === 0 && <NoEntries item={item} downloads={downloads} />}
        <EntryRows
          label="词条"
          listKey={item?.id}
          rows={found}
          rowOf={rowOf}
          selected={entry ? found.indexOf(entry) : -1}
          onSelect={(place) => select(found[place])}
        />
      </Column>
      {entry && item ? (
        <EntryDetail packId={item.id} entry={entry} onFavorite={() => onFavorite(entry)} />
      ) : (
        <Column title="词条详情">
          <EmptyState text="选择左侧词条查看详情" />
        </Column>
      )}
    </>
  );
}

function rowOf(entry: PackEntry) {
  const { key, section, bookTitle, tags, starNames, palaceNames } = entry;
  const facts = [
    tags.slice(0, 4).join(' · '),
    starNames.length > 0 && `星 ${starNames.join('/')}`,
    palaceNames.length > 0 && `宫 ${palaceNames.join('/')}`,
  ];
  return { key, title: section || bookTitle || key, note: facts.filter(Boolean).join('　') };
}

/** Why there is nothing to list, and what to do about it. */
function NoEntries({ item, downloads }: Pick<EntriesTabProps, 'item' | 'downloads'>) {
  const { openReader } = useStudyLinks();
  // Without an item the id and name are only fillers; the cases that use them in a button need a
  // row or an item.
  const { id = '', name = '', row } = item ?? {};
  const isInstalled = row !== undefined && isHere(row);
  // This case comes first because a book without entries would stay empty even after a download.
  // It is about the text, which can be read or downloaded here.
  if (row?.book && !row.entries) {
    return (
      <EmptyState text="本书为全文书籍（无提炼词条）">
        <p className="hint">
          {isInstalled ? '（正文在书阅读器中阅读）' : '（先下载内容包即可阅读正文）'}
        </p>
        {isInstalled ? (
          <button type="button" className="btn btn-primary" onClick={() => openReader(id, name)}>
            阅读正文
          </button>
        ) : (
          <DownloadButton packId={id} label="下载内容包" downloads={downloads} />
        )}
      </EmptyState>
    );
  }
  // From here on, a missing pack is the reason; an item without a row counts as not downloaded
  // too.
  if (item && !isInstalled) {
    return (
      <EmptyState text="该书内容包未下载">
        <p className="hint">（可点下方下载，或在「分册管理」中操作）</p>
        <DownloadButton packId={id} label="下载" downloads={downloads} />
      </EmptyState>
    );
  }
  // What remains is a pack that is here but has no entries, or no item at all. Only a waiting
  // update offers a button.
  return (
    <EmptyState text="该书暂无词条">
      {row?.status === 'update' ? (
        <>
          <p className="hint">（内容包有新版本，更新后再看）</p>
          <DownloadButton packId={id} label="更新" progressLabel="更新" downloads={downloads} />
        </>
      ) : (
        <p className="hint">（若刚下载成功，请稍候重试）</p>
      )}
    </EmptyState>
  );
}
