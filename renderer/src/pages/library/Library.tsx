/*
 * Runs the archive page: it shows either persons or question cases, and brings the stored persons
 * through sorting, filtering and paging down to the rows on view. The controls of the list change
 * one `View` object, and one `Task` value says which of the page's dialogs is open, so no two of
 * them are open together. Rows and tools report what the user wants, and the page turns it into a
 * new view, a new task or a change of the archive. The notes and delete dialogs look up their
 * person again in each render, to follow changes made meanwhile.
 */
import { useMemo, useRef, useState } from 'react';
import { useApp } from '../../app';
import { bornDateText, GROUP_UNGROUPED } from '../../archive/list/archiveItems';
import { openTargetOf, useArchiveOpen } from '../../archive/open/useArchiveOpen';
import { AddPanDialog } from '../../archive/person/AddPanDialog';
import { readSetting, type SettingValue } from '../../settings/table';
import { BranchFilter } from './BranchFilter';
import { DeleteModal } from './DeleteModal';
import { EmptyState, FailedState, LoadingState } from '../../ui/EmptyState';
import { loadLater } from '../../ui/loadLater';
import { Page } from '../../ui/Page';
import { Tabs } from '../../ui/Tabs';
import { CaseList } from './CaseList';
import { GroupBar } from './GroupBar';
import { LibraryTools } from './LibraryTools';
import { PagedList } from '../../ui/PagedList';
import { pageOf } from '../../ui/paging';
import { filterEntries, type PersonEntry, personSorter, type Sorting } from './personRows';
import { PersonTable } from './PersonTable';
import { PickBar } from './PickBar';
import { type Archive, useArchive } from './useArchive';
import { usePicks } from './usePicks';
import { useRemoval } from './useRemoval';

interface View {
  /** Null for all persons. */
  groupId: number | null;
  keyword: string;
  sorting: Sorting;
  pageSize: number;
  /** Counted from 1; may lie beyond the last page. */
  page: number;
}

/**
 * The starting state: all persons, the latest updated first, 20 to a page.
 */
const FIRST_VIEW: View = {
  groupId: null,
  keyword: '',
  sorting: { key: 'updateTime', direction: 'desc' },
  pageSize: 20,
  page: 1,
};
/**
 * Stands in until the archive is loaded. It is one constant because a new empty array in each
 * render would make the memoized sorting and filtering run again each time.
 */
const NO_ARCHIVE: Archive = { groups: [], entries: [] };

type Part = SettingValue<'library.defaultCategory'>;

const PARTS: readonly { key: Part; label: string }[] = [
  { key: 'mingli', label: '命理' },
  { key: 'zhanbu', label: '测卦' },
];

/**
 * The kinds with an `entry` keep the person as it was when the dialog was opened. The page finds
 * the present state of that person by its uid.
 */
type Task =
  | { kind: 'add' | 'summaries' }
  | { kind: 'notes' | 'edit' | 'delete'; entry: PersonEntry }
  /**
   * The persons picked when the sheet was opened. A new array would make it calculate the charts
   * again.
   */
  | { kind: 'summarize'; uids: readonly string[] };

/**
 * The import stands inside a function, so the module need not be loaded together with the page.
 */
const PersonNotes = loadLater(async () => (await import('./PersonNotes')).PersonNotes);
const PanPatternSheet = loadLater(
  async () => (await import('./pattern/PanPatternSheet')).PanPatternSheet,
);
/**
 * The sheet wants the same array as long as it is open, so the empty list for the history is a
 * constant too.
 */
const NOBODY: readonly string[] = [];

/** Charts of persons, and cases of questions. */
export function Library() {
  const isReady = useApp((app) => app.settingsReady);
  const usualPart = useApp((app) => readSetting(app.settings, 'library.defaultCategory'));
  const [pickedPart, setPart] = useState<Part>();
  // Until the user picks a tab, the part follows the setting. After that the pick wins, even if
  // the setting changes.
  const part = pickedPart ?? usualPart;
  const access = useArchive();
  const { archive, error, reload } = access;
  const { groups, entries } = archive ?? NO_ARCHIVE;
  const shushu = useApp((app) => app.shushu);
  const branches = useApp((app) => app.libraryFilter);
  const [view, setView] = useState(FIRST_VIEW);
  const [task, setTask] = useState<Task | null>(null);
  const rows = useRef<HTMLTableSectionElement>(null);
  // Gets all persons, not just those that the filters leave.
  const picks = usePicks(entries);
  const { openDefault, openChooser, chooser } = useArchiveOpen({ navigate: true });

  const { keyword, sorting, pageSize } = view;
  // A deleted group has no chip, and neither has 未分组 without persons. Then all persons are shown.
  const hasChip =
    view.groupId === GROUP_UNGROUPED
      ? entries.some((entry) => entry.groupId === null)
      : groups.some(({ id }) => id === view.groupId);
  // `view.groupId` itself is left as it is, so the choice takes effect again if its chip comes
  // back, for example when 未分组 gets a person again.
  const groupId = hasChip ? view.groupId : null;
  // The sorter is made anew only when the entries change. A click on a column head just runs it
  // with another order.
  const sort = useMemo(() => personSorter(entries), [entries]);
  // Sorting comes before filtering, so that a typed keyword filters the sorted list without
  // sorting it again.
  const sorted = useMemo(() => sort(sorting), [sort, sorting]);
  const found = useMemo(
    () => filterEntries(sorted, { groupId, keyword, branches }),
    [sorted, groupId, keyword, branches],
  );
  // The page that is shown is this `page`, not `view.page`, which isn't corrected when the list
  // gets shorter.
  const { page, shown } = pageOf(found, view.page, pageSize);

  /** Changes the view. Unless `part` has a page, this goes back to the first one. */
  const change = (part: Partial<View>) => setView((now) => ({ ...now, page: 1, ...part }));
  const { removePerson, removeGroup } = useRemoval(access);
  const closeDialog = () => setTask(null);
  // The person of the dialog as stored now: notes may be added, or the person deleted, meanwhile.
  const present =
    task && 'entry' in task && entries.find(({ row }) => row.uid === task.entry.row.uid);
  // If the person vanishes while the confirmation is open, the dialog goes on with the entry it
  // was opened for.
  const removed = task?.kind === 'delete' ? present || task.entry : undefined;

  // The chosen group doesn't count as a filter here: an empty group gets the text for no charts,
  // not the one for no matches. A keyword of spaces alone doesn't count either.
  const isFiltered = keyword.trim() !== '' || branches !== null;
  const nothing = isFiltered ? '没有匹配的命盘' : '暂无命盘，点击右上角「＋ 添加档案」创建';
  const parts = <Tabs label="档案库" items={PARTS} active={part} onPick={setPart} />;
  // The settings decide which part is shown first, so this waits for them.
  if (!isReady || part === 'zhanbu') {
    // The hooks of the page all stand above this return, because React needs the same hook calls
    // in each render.
    return (
      <Page title="档案库" layout="fixed" note={parts}>
        {isReady && <CaseList />}
      </Page>
    );
  }
  const tools = (
    <LibraryTools
      keyword={keyword}
      onKeyword={(next) => change({ keyword: next })}
      onLeaveSearch={() => rows.current?.rows[0]?.focus()}
      onAdd={() => setTask({ kind: 'add' })}
      onSummaries={() => setTask({ kind: 'summaries' })}
    />
  );
  // After a failed first load this is skipped, and the list area below shows the error with a way
  // to retry.
  if (!archive && !error) {
    return (
      <Page title="档案库" layout="fixed" note={parts} tools={tools}>
        <LoadingState />
      </Page>
    );
  }
  return (
    <Page title="档案库" layout="fixed" note={parts} tools={tools}>
      <BranchFilter count={found.length} onChange={() => change({})} />
      {archive && (
        <GroupBar
          groups={groups}
          entries={entries}
          active={groupId}
          onPick={(id) => change({ groupId: id })}
          onReorder={(next) => {
            // The new order is shown at once, before it is stored, so the chips don't jump back
            // while the call runs.
            access.change((now) => ({ ...now, groups: next }));
            // If storing fails, the page is ahead of the database, so the archive is loaded again.
            desk.db.reorderGroups(next.map(({ id }) => id)).catch(reload);
          }}
          onDelete={removeGroup}
        />
      )}
      <PagedList
        view={view}
        rows={found.length}
        page={page}
        pageSize={pageSize}
        onPage={(next) => change({ page: next })}
        onPageSize={(size) => change({ pageSize: size })}
      >
        {archive && found.length === 0 && <EmptyState text={nothing} />}
        {!archive && <FailedState text={error} onRetry={reload} />}
        {found.length > 0 && (
          <PersonTable
            ref={rows}
            entries={shown}
            picks={picks}
            sorting={sorting}
            onSort={(next) => change({ sorting: next })}
            onOpen={({ row }) => openDefault(openTargetOf(row))}
            onMenu={(at, { row }) => openChooser(at, openTargetOf(row))}
            onNotes={(entry) => setTask({ kind: 'notes', entry })}
            onEdit={(entry) => setTask({ kind: 'edit', entry })}
            onDelete={(entry) => setTask({ kind: 'delete', entry })}
          />
        )}
      </PagedList>
      {picks.uids.length > 0 && (
        <PickBar
          count={picks.uids.length}
          onSummarize={() => setTask({ kind: 'summarize', uids: picks.uids })}
          onClear={picks.clear}
        />
      )}
      {chooser}
      {task?.kind === 'add' && <AddPanDialog defaultPanType={shushu} onClose={closeDialog} />}
      {/* The key restarts the dialog if the user chooses another person while the first one is
          loading. */}
      {task?.kind === 'edit' && (
        <AddPanDialog key={task.entry.row.uid} editUid={task.entry.row.uid} onClose={closeDialog} />
      )}
      {task?.kind === 'notes' && (
        <PersonNotes
          key={task.entry.row.uid}
          uid={task.entry.row.uid}
          name={(present || task.entry).row.name}
          isGone={!present}
          onClose={closeDialog}
        />
      )}
      {(task?.kind === 'summarize' || task?.kind === 'summaries') && (
        <PanPatternSheet
          uids={task.kind === 'summarize' ? task.uids : NOBODY}
          historyOnly={task.kind === 'summaries'}
          onClose={closeDialog}
        />
      )}
      {removed && (
        <DeleteModal title="删除确认" onDelete={() => removePerson(removed)} onClose={closeDialog}>
          确定要删除命盘 <b translate="no">{removed.row.name}</b>（{bornDateText(removed.row)}
          ）吗？{removed.notes > 0 && `${removed.notes} 条批注会一并删除，`}删除后不可恢复。
        </DeleteModal>
      )}
    </Page>
  );
}
