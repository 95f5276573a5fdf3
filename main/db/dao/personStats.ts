/*
 * Keeps one row with two texts and a time for each person uid. Saving again overwrites the row,
 * and deleting one uid goes through the deletion for many.
 */
import type { PersonStatRow } from '@vondrel/bridge';
import { getDb } from '../connection';
import { timeStamp } from '../stamps';

export function upsertPersonStat(uid: string, mingDizhi: string, ziweiDizhi: string): void {
  getDb()
    .prepare(
      `insert into person_stat (uid, mingDizhi, ziweiDizhi, updateTime) values (?, ?, ?, ?)
       on conflict(uid) do update set
         mingDizhi = excluded.mingDizhi, ziweiDizhi = excluded.ziweiDizhi,
         updateTime = excluded.updateTime`,
    )
    .run(uid, mingDizhi, ziweiDizhi, timeStamp());
}

export function listPersonStats(): PersonStatRow[] {
  return getDb().prepare<[], PersonStatRow>('select * from person_stat').all();
}

export function deletePersonStat(uid: string): void {
  deletePersonStats([uid]);
}

export function deletePersonStats(uids: readonly string[]): void {
  // Prepared once and run for each uid. An unknown uid deletes nothing, and an empty list leaves
  // the table alone.
  const drop = getDb().prepare('delete from person_stat where uid = ?');
  for (const uid of uids) drop.run(uid);
}
