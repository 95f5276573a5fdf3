import { noteTimeMs } from '../../sync/noteTime';
import { getDb } from '../connection';

/** Older rows have no mark at all. */
export const LIVE_NOTE = '(deleted is null or deleted = 0)';

/** Notes are never removed, so that a sync does not bring them back from another device. */
export function deleteNotesOf(personUids: readonly string[], time: string): void {
  const mark = getDb().prepare(
    `update mingpan_note set deleted = 1, updateTime = ?, noteTime = ?
     where personUid = ? and ${LIVE_NOTE}`,
  );
  for (const uid of personUids) mark.run(time, noteTimeMs(time), uid);
}
