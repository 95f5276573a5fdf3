/*
 * Remembers for each person which kind of chart was opened last and when, and lists the latest
 * ones. The list takes name and birth data from the person's row through a join, so a snapshot
 * whose person is gone does not appear.
 */
import type { PanType, ShushuId, SnapshotRow } from '@vondrel/bridge';
import { getDb } from '../connection';
import { timeStamp } from '../stamps';

/** Remembers that a person's chart was opened now; one row a person. */
export function touchSnapshot(personUid: string, shushuId: ShushuId, panType: PanType): void {
  const db = getDb();
  const now = timeStamp();
  // Updating first keeps the row and its id; a new row is inserted only if none was changed.
  const { changes } = db
    .prepare(
      'update chart_snapshot set shushuId = ?, panType = ?, updateTime = ? where personUid = ?',
    )
    .run(shushuId, panType, now, personUid);
  if (changes > 0) return;
  db.prepare(
    `insert into chart_snapshot (personUid, shushuId, panType, data, updateTime)
     values (?, ?, ?, '', ?)`,
  ).run(personUid, shushuId, panType, now);
}

/**
 * Without a limit ten rows come back. A limit of 0 is taken literally and gives none.
 */
export function listSnapshots(limit?: number | null): SnapshotRow[] {
  return getDb()
    .prepare<[number], SnapshotRow>(
      `select s.id, s.personUid, s.shushuId, s.panType, s.data, s.updateTime,
              p.name, p.bornDate, p.gender, p.dateType, p.monthType
       from chart_snapshot s join person_info p on p.uid = s.personUid
       order by s.updateTime desc, s.id desc limit ?`,
    )
    .all(limit ?? 10);
}

export const snapshotHandlers = { touchSnapshot, listSnapshots };
