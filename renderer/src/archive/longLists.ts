import type { ArchiveSubject } from '@vondrel/bridge';

/**
 * Reads a list only if it has changed since the last time. All callers get the same rows, which are
 * frozen for this reason.
 */
function keptList<Row extends object>(subject: ArchiveSubject, read: () => Promise<Row[]>) {
  let kept: { revision: string; rows: readonly Row[] } | undefined;
  return {
    forget: () => void (kept = undefined),
    read: async (): Promise<readonly Row[]> => {
      // Asked before the rows are read: a change in between makes the next call read them again.
      const revision = await desk.db.revisionOf(subject);
      if (kept?.revision === revision) return kept.rows;
      const rows = Object.freeze((await read()).map((row) => Object.freeze(row)));
      kept = { revision, rows };
      return rows;
    },
  };
}

const persons = keptList('persons', () => desk.db.listPersons());
const stats = keptList('personStats', () => desk.db.listPersonStats());
const noteCounts = keptList('notes', () => desk.db.listNoteCounts());

/** The persons of all groups, the latest first. */
export const allPersons = persons.read;
export const allPersonStats = stats.read;
export const allNoteCounts = noteCounts.read;

/** The next calls read everything again, also what has not changed. */
export function forgetLists(): void {
  for (const list of [persons, stats, noteCounts]) list.forget();
}
