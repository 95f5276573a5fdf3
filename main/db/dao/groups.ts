/*
 * Manages the groups that persons are sorted into: their names, their order and their number.
 * Adding and renaming both check the name against the present list before they write. The order is
 * kept in `sortOrder`, which `addGroup` continues at the end and `reorderGroups` numbers afresh.
 */
import type { PersonGroupRow } from '@vondrel/bridge';
import { okResult } from '../../lib/failures';
import { changedRow } from '../changedRow';
import { getDb } from '../connection';
import { findNamed } from '../findNamed';
import { timeStamp } from '../stamps';
import { deletePersonsOfGroup } from './persons';

const MAX_GROUPS = 10;

/**
 * The id settles the order of groups with the same `sortOrder`.
 */
export function listGroups(): PersonGroupRow[] {
  return getDb()
    .prepare<[], PersonGroupRow>('select * from person_group order by sortOrder, id')
    .all();
}

/**
 * Reads the groups anew unless the caller passes a list that it already has.
 */
export const findGroup = (
  name: string,
  groups: readonly PersonGroupRow[] = listGroups(),
): PersonGroupRow | undefined => findNamed(groups, name, ({ groupName }) => groupName);

/** The online service identifies groups by name. */
function refuseTaken(name: string, others: readonly PersonGroupRow[]): void {
  if (findGroup(name, others)) throw new Error(`分组「${name}」已存在`);
}

/**
 * Puts the new group last. If three groups have the places 0, 1 and 5, the maximum of 3, 1, 2 and
 * 6 gives it 6, where the bare count would put it before the group at 5.
 */
export function addGroup(name: string): PersonGroupRow {
  const groups = listGroups();
  refuseTaken(name, groups);
  if (groups.length >= MAX_GROUPS) throw new Error(`最多创建 ${MAX_GROUPS} 个分组`);
  // After deletions, and in the older program's files, `sortOrder` can exceed the number of groups.
  const last = Math.max(groups.length, ...groups.map(({ sortOrder }) => (sortOrder ?? 0) + 1));
  const now = timeStamp();
  return changedRow<PersonGroupRow>(
    `insert into person_group (groupName, sortOrder, createTime, updateTime)
     values (?, ?, ?, ?) returning *`,
    name,
    last,
    now,
    now,
  )!;
}

function renameGroup(id: number, name: string): void {
  const groups = listGroups();
  // Keeping the name writes nothing, so `updateTime` stays as well.
  if (groups.find((group) => group.id === id)?.groupName === name) return;
  // The group itself is left out, or a new name that `findGroup` takes for its old one would be
  // refused.
  refuseTaken(
    name,
    groups.filter((group) => group.id !== id),
  );
  const { changes } = getDb()
    .prepare('update person_group set groupName = ?, updateTime = ? where id = ?')
    .run(name, timeStamp(), id);
  if (changes === 0) throw new Error('分组不存在（可能已被删除）');
}

/**
 * Numbers the given groups from 0. A group that isn't in `ids` keeps its old place, so pass them
 * all.
 */
export function reorderGroups(ids: number[]): void {
  const db = getDb();
  const place = db.prepare('update person_group set sortOrder = ? where id = ?');
  db.transaction(() => ids.forEach((id, position) => place.run(position, id)))();
}

/** Also deletes the group's persons. */
export function deleteGroup(id: number): void {
  const db = getDb();
  db.transaction(() => {
    deletePersonsOfGroup(id);
    db.prepare('delete from person_group where id = ?').run(id);
  })();
}

export const groupHandlers = {
  listGroups,
  addGroup: (name: string) => okResult(() => ({ group: addGroup(name) })),
  renameGroup: (id: number, name: string) =>
    okResult(() => {
      renameGroup(id, name);
      return {};
    }),
  deleteGroup,
  reorderGroups,
};
