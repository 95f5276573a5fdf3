/*
 * Holds the state of the knowledge page and decides which tab, pack and columns it shows. The
 * shelf of packs is loaded on mount; from it and the user's choices each render derives the
 * visible tab, the listed items and the active pack, whose entries are then loaded. Downloads,
 * deletions, the pack manager and requests from other pages change the choices or refresh the
 * shelf, and the view follows. The open favourites folder lives here because collecting an entry
 * on another tab needs it.
 */
import type { PackRow } from '@vondrel/bridge';
import { errMsg } from '@vondrel/bridge';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { useActions, useApp } from '../../app';
import { useDialog } from '../../ui/DialogProvider';
import { LoadingState } from '../../ui/EmptyState';
import { BookIcon, ListIcon, PencilIcon, StarIcon } from '../../ui/icons';
import { Page } from '../../ui/Page';
import { Tabs } from '../../ui/Tabs';
import { BooksTab } from './BooksTab';
import { EntriesTab } from './EntriesTab';
import { FailureBar } from './FailureBar';
import { FavouritesTab } from './FavouritesTab';
import { NotesTab } from './NotesTab';
import { PackColumn } from './PackColumn';
import { PackManager } from './PackManager';
import {
  EMPTY_SHELF,
  hasEntryPacks,
  isEntryPack,
  isHere,
  listed,
  nameOfPack,
  type PackTab,
  shownPack,
} from './shelf';
import { useDownloads } from './useDownloads';
import { useFavourite } from './useFavourite';
import { usePackEntries } from './usePackEntries';
import { useShelf } from './useShelf';
import { usePackUpdateCheck } from './usePackUpdateCheck';
import './kb.css';

/**
 * Only the PackTab members have a pack list and a remembered choice; the other two tabs bring
 * their own columns.
 */
type Tab = PackTab | 'favs' | 'notes';

const TABS: readonly { key: Tab; label: string; icon: ReactNode }[] = [
  { key: 'books', label: '我的书籍', icon: <BookIcon /> },
  { key: 'entries', label: '我的词条', icon: <ListIcon /> },
  { key: 'favs', label: '我的收藏', icon: <StarIcon /> },
  { key: 'notes', label: '我的笔记', icon: <PencilIcon /> },
];

/** Books, entries of classical texts, and what the user has collected and written. */
export function Knowledge() {
  const { alert, confirm } = useDialog();
  const { setPage, setKbEntryFocus } = useActions();
  const { shelf: loaded, refreshPacks, refreshCatalogue } = useShelf();
  // Lets the values below be derived before the first load. Whether it has finished is tested with
  // loaded, so that an empty shelf isn't shown as a result.
  const shelf = loaded ?? EMPTY_SHELF;
  const [tab, setTab] = useState<Tab>('books');
  /** The pack that each tab shows, once the user has chosen one. */
  const [chosen, setChosen] = useState<Partial<Record<PackTab, string>>>({});
  /** The pack whose entries the user asked for, even if it is a book. */
  const [opened, setOpened] = useState<string>();
  const [search, setSearch] = useState('');
  const [isManaging, setManaging] = useState(false);
  const [isRefreshing, setRefreshing] = useState(false);
  // Goes up with each full refresh and is part of the version given to usePackEntries, which then
  // changes even when the pack has the same version.
  const [round, setRound] = useState(0);
  /** The open folder of favourites, into which the next one goes. */
  const [folderId, setFolderId] = useState<number>();
  const handleFavorite = useFavourite(folderId);
  const { isChecking, check } = usePackUpdateCheck(refreshPacks);

  // Updates from the current value, so that the choice of the other tab is kept when several
  // changes fall into one render.
  const choose = (on: PackTab, packId: string | undefined) =>
    setChosen((now) => ({ ...now, [on]: packId }));
  const tabOf = (row: PackRow): PackTab => (isEntryPack(shelf, row) ? 'entries' : 'books');
  // Setting opened as well as the choice matters for a book: it makes the entries tab available
  // and is passed to listed. Without it the tab could fall back to the books.
  const showEntries = (packId: string) => {
    setOpened(packId);
    choose('entries', packId);
    setTab('entries');
  };

  const downloads = useDownloads((packId, silent) => {
    void refreshPacks();
    // The refresh isn't awaited, so the row comes from the shelf as it was. A pack that isn't in
    // it yet refreshes the shelf but isn't selected.
    const row = shelf.rows.find(({ id }) => id === packId);
    // An automatic download doesn't replace the pack that the user has chosen.
    if (row && !(silent && chosen[tabOf(row)])) choose(tabOf(row), packId);
  });

  const refreshAll = async () => {
    setRefreshing(true);
    // The two reads run together, and the round goes up after both, so the entries are asked for
    // again once the shelf is fresh.
    await Promise.all([refreshPacks(), refreshCatalogue()]);
    setRound((now) => now + 1);
    setRefreshing(false);
  };
  // As an effect event it can call the refresh functions of the latest render without being a
  // dependency, which lets the effect below run on mount alone.
  const start = useEffectEvent(() => {
    void refreshPacks();
    void refreshCatalogue();
  });
  useEffect(() => start(), []);

  const focus = useApp((app) => app.kbEntryFocus);
  // Remembers the last request that was handled. The test below runs while rendering, and without
  // this value it would set state on each pass and never settle. Requests are compared by
  // identity, so a new object for the same pack counts as a new request.
  const [taken, setTaken] = useState<typeof focus>(null);
  if (focus && focus !== taken) {
    setTaken(focus);
    showEntries(focus.assetId);
  }
  // Clearing the request changes state outside this component, so it has to wait for an effect. By
  // then the pack has been taken over into local state.
  useEffect(() => {
    if (focus) setKbEntryFocus(null);
  }, [focus, setKbEntryFocus]);

  // A book opened for its entries is enough to make the tab appear, even without any entry pack.
  const hasEntries = hasEntryPacks(shelf) || opened !== undefined;
  // The tab is corrected here and not in state: if 'entries' is chosen while there are none, the
  // books show, and the entries return once there are some.
  const shownTab = tab === 'entries' && !hasEntries ? 'books' : tab;
  // On the favourites and notes tabs this is 'books'; the items are still derived there, but no
  // pack column is drawn.
  const packTab = shownTab === 'entries' ? 'entries' : 'books';
  const items = listed(shelf, packTab, opened);
  // The choice may be missing or name a pack that isn't listed, so the code below uses this result
  // and not the stored choice.
  const activePackId = shownPack(items, chosen[packTab]);
  const item = items.find(({ id }) => id === activePackId);
  // On other tabs no pack is passed. The text changes with an update or a full refresh: version 3
  // gives "3 0" at first and "3 1" after one refresh.
  const packEntries = usePackEntries(
    shownTab === 'entries' ? activePackId : undefined,
    `${item?.row?.localVersion} ${round}`,
  );

  async function handleDelete(row: PackRow): Promise<void> {
    // The name is looked up before the deletion, while the pack is still on the shelf.
    const name = nameOfPack(shelf, row.id);
    const question = `卸载知识包「${name}」？\n已收藏到「我的收藏」的条目不受影响。`;
    if (!(await confirm(question))) return;
    try {
      await desk.pack.delete(row.id);
      // Runs only if the deletion succeeded. A choice is cleared only where it names this pack, so
      // the other tab keeps its own.
      setChosen((now) => ({
        books: now.books === row.id ? undefined : now.books,
        entries: now.entries === row.id ? undefined : now.entries,
      }));
      await refreshPacks();
    } catch (error) {
      void alert(`删除失败：${errMsg(error)}`);
    }
  }

  const { rows, remoteOk } = shelf;
  const here = rows.filter(isHere).length;
  // Used only while the source can be reached: with three packs here and an update, the line reads
  // "内容源已连接 · 3 册已装 · 有更新". Otherwise it says that only local content is there.
  const news = rows.some(({ status }) => status === 'update') ? ' · 有更新' : '';
  const state = remoteOk ? `内容源已连接 · ${here} 册已装${news}` : '内容源暂不可达 · 仅本地';
  const nameOf = (packId: string) => nameOfPack(shelf, packId);
  const toBooks = () => setTab('books');
  return (
    <Page
      title="知识库"
      layout="fixed"
      note={
        <>
          <Tabs
            label="知识库"
            items={TABS.filter(({ key }) => key !== 'entries' || hasEntries)}
            active={shownTab}
            onPick={setTab}
          />
          {loaded && <p className="hint">{state}</p>}
        </>
      }
      tools={
        <>
          <button
            type="button"
            className="btn btn-bare"
            title="向服务端问一次各包最新版本：书籍/词条包有新版会在「分册管理」标出「可更新」；技能内容也会复查一遍（版本相同不会重下）"
            disabled={isChecking}
            onClick={() => void check()}
          >
            {isChecking ? '检查中…' : '检查更新'}
          </button>
          <button
            type="button"
            className="btn btn-bare"
            title="重新读取内容列表、书籍目录、我的书籍和词条"
            disabled={isRefreshing}
            onClick={() => void refreshAll()}
          >
            {isRefreshing ? '刷新中…' : '刷新'}
          </button>
          <button
            type="button"
            className="btn btn-bare"
            title="分册管理：下载 / 更新 / 卸载 / 空间占用"
            onClick={() => setManaging(true)}
          >
            分册管理
          </button>
        </>
      }
    >
      <FailureBar downloads={downloads} nameOfPack={nameOf} />
      <div className="kb-columns">
        {(shownTab === 'books' || shownTab === 'entries') &&
          (loaded ? (
            <PackColumn
              tab={packTab}
              items={items}
              remoteOk={remoteOk}
              active={activePackId}
              onPick={(packId) => choose(packTab, packId)}
            />
          ) : (
            <LoadingState />
          ))}
        {loaded && shownTab === 'books' && (
          <BooksTab item={item} remoteOk={remoteOk} downloads={downloads} onEntries={showEntries} />
        )}
        {loaded && shownTab === 'entries' && (
          <EntriesTab
            item={item}
            packEntries={packEntries}
            search={search}
            onSearch={setSearch}
            downloads={downloads}
            onFavorite={async (entry) => {
              // The tab changes only after the entry has been stored; a cancelled or failed
              // attempt leaves the user where they are.
              if (!activePackId || !(await handleFavorite(activePackId, entry))) return;
              // If the user has switched to another tab meanwhile, that stays open.
              setTab((now) => (now === 'entries' ? 'favs' : now));
            }}
          />
        )}
        {shownTab === 'favs' && (
          <FavouritesTab
            nameOfPack={nameOf}
            folderId={folderId}
            onFolder={setFolderId}
            onBooks={toBooks}
          />
        )}
        {shownTab === 'notes' && <NotesTab nameOfPack={nameOf} onBooks={toBooks} />}
      </div>
      <footer className="kb-foot">
        <p className="hint">知识库内容由「内容包」提供 · 版本管理见上方「分册管理」</p>
        <button type="button" className="link" onClick={() => setPage('home')}>
          ← 返回首页
        </button>
      </footer>
      {isManaging && loaded && (
        <PackManager
          shelf={shelf}
          downloads={downloads}
          onDelete={(row) => void handleDelete(row)}
          onBrowse={(row) => {
            // The kind of the pack decides the tab, and the same kind must be used for the choice,
            // or the tab would open on another pack.
            choose(tabOf(row), row.id);
            setTab(tabOf(row));
            setManaging(false);
          }}
          onClose={() => setManaging(false)}
        />
      )}
    </Page>
  );
}
