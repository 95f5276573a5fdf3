import { useMemo, useRef, useState } from 'react';
import { useApp } from '../../app';
import { GROUP_UNGROUPED } from '../../archive/list/archiveItems';
import { useArchiveOpen } from '../../archive/open/useArchiveOpen';
import { AddPanDialog } from '../../archive/person/AddPanDialog';
import { personRowToInput } from '../../birth/personInput';
import { BranchFilter } from './BranchFilter';
import { DeleteModal } from './DeleteModal';
import { GroupBar } from './GroupBar';
import { LibraryHead } from './LibraryHead';
import { Pager } from '../../ui/Pager';
import { pageCountOf } from '../../ui/paging';
import { filterEntries, type PersonEntry, personSorter, type Sorting } from './personRows';
import { PersonTable } from './PersonTable';
import { type Archive, useArchive } from './useArchive';
import { useRemoval } from './useRemoval';
import './Library.css';

interface View {
  /** Null for all persons. */
  groupId: number | null;
  keyword: string;
  sorting: Sorting;
  pageSize: number;
  /** From 1; may lie beyond the last one. */
  page: number;
}

const FIRST_VIEW: View = {
  groupId: null,
  keyword: '',
  sorting: { key: 'updateTime', direction: 'desc' },
  pageSize: 20,
  page: 1,
};
const NO_ARCHIVE: Archive = { groups: [], entries: [] };

type Task = { kind: 'add' } | { kind: 'edit' | 'delete'; entry: PersonEntry };

export function Library() {
  const access = useArchive();
  const { archive, error, reload } = access;
  const { groups, entries } = archive ?? NO_ARCHIVE;
  const shushu = useApp((app) => app.shushu);
  const branches = useApp((app) => app.libraryFilter);
  const [view, setView] = useState(FIRST_VIEW);
  const [task, setTask] = useState<Task | null>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const rows = useRef<HTMLTableSectionElement>(null);
  const { openDefault, openChooser, chooser } = useArchiveOpen({ navigate: true });

  const { keyword, sorting, pageSize } = view;
  // The last person without a group takes that chip along.
  const isGone =
    view.groupId === GROUP_UNGROUPED && entries.every((entry) => entry.groupId !== null);
  const groupId = isGone ? null : view.groupId;
  const sort = useMemo(() => personSorter(entries), [entries]);
  const sorted = useMemo(() => sort(sorting), [sort, sorting]);
  const found = useMemo(
    () => filterEntries(sorted, { groupId, keyword, branches }),
    [sorted, groupId, keyword, branches],
  );
  const pageCount = pageCountOf(found.length, pageSize);
  const page = Math.min(view.page, pageCount);

  /** Whatever changes the rows leads back to their first page. */
  const change = (part: Partial<View>) => {
    setView((now) => ({ ...now, page: 1, ...part }));
    scroller.current?.scrollTo(0, 0);
  };
  const { removePerson, removeGroup } = useRemoval(access, ({ id }) =>
    setView((now) => (now.groupId === id ? { ...now, groupId: null, page: 1 } : now)),
  );
  const closeDialog = () => {
    setTask(null);
    reload();
  };

  const isFiltered = keyword.trim() !== '' || branches !== null;
  const nothing = isFiltered ? '没有匹配的命盘' : '暂无命盘，点击右上角「＋ 添加档案」创建';
  const text = archive ? found.length === 0 && nothing : error || '加载中…';
  return (
    <div className="library">
      <LibraryHead
        keyword={keyword}
        onKeyword={(next) => change({ keyword: next })}
        onLeaveSearch={() => rows.current?.rows[0]?.focus()}
        onAdd={() => setTask({ kind: 'add' })}
      />
      <BranchFilter count={found.length} onChange={() => change({})} />
      <GroupBar
        groups={groups}
        entries={entries}
        active={groupId}
        onPick={(id) => change({ groupId: id })}
        onReorder={(next) => {
          access.change((now) => ({ ...now, groups: next }));
          desk.db.reorderGroups(next.map(({ id }) => id)).catch(reload);
        }}
        onSaved={reload}
        onDelete={(group) => {
          const members = entries.filter((entry) => entry.groupId === group.id);
          removeGroup(group, members);
        }}
      />
      <section className="card library-table">
        <div ref={scroller} className="library-rows">
          {text ? (
            <p className="library-text">{text}</p>
          ) : (
            <PersonTable
              ref={rows}
              entries={found.slice((page - 1) * pageSize, page * pageSize)}
              sorting={sorting}
              onSort={(next) => change({ sorting: next })}
              onOpen={(entry) => openDefault(targetOf(entry))}
              onMenu={(at, entry) => openChooser(at, targetOf(entry))}
              onEdit={(entry) => setTask({ kind: 'edit', entry })}
              onDelete={(entry) => setTask({ kind: 'delete', entry })}
            />
          )}
        </div>
        {found.length > pageSize && (
          <Pager
            rows={found.length}
            page={page}
            pageCount={pageCount}
            pageSize={pageSize}
            onPage={(next) => change({ page: next })}
            onPageSize={(size) => change({ pageSize: size })}
          />
        )}
      </section>
      {chooser}
      {task?.kind === 'add' && <AddPanDialog defaultPanType={shushu} onClose={closeDialog} />}
      {task?.kind === 'edit' && <AddPanDialog editUid={task.entry.row.uid} onClose={closeDialog} />}
      {task?.kind === 'delete' && (
        <DeleteModal
          title="删除确认"
          onDelete={() => removePerson(task.entry)}
          onClose={() => setTask(null)}
        >
          确定要删除命盘 <b>{task.entry.row.name}</b>（{task.entry.row.bornDate}
          ）吗？删除后不可恢复。
        </DeleteModal>
      )}
    </div>
  );
}

const targetOf = ({ row }: PersonEntry) => ({
  name: row.name ?? '',
  uid: row.uid,
  person: personRowToInput(row),
});
