import type { ArchiveChange, Maybe } from '@vondrel/bridge';
import { reportError } from '../lib/reportError';

/** The row of the archive that a tab shows, and the previous one. */
interface Shown {
  uid?: string | undefined;
  lostUid?: string | undefined;
}

/**
 * Reads the rows of the archive that the tabs show. The returned function gives the row of a tab,
 * null if the archive no longer has it, or undefined if the tab can stay as it is. Without
 * `changed`, any row may have changed, and a lost one may have come back.
 */
export async function readShownRows<Row>(
  tabs: readonly Shown[],
  changed: ArchiveChange['uids'],
  read: (uid: string) => Promise<Maybe<Row>>,
  failure: string,
): Promise<(tab: Shown) => { uid: string; row: Row } | null | undefined> {
  const uidsOf = ({ uid, lostUid }: Shown): string[] =>
    (changed ? [uid] : [uid, lostUid]).filter(
      (each) => each !== undefined && (!changed || changed.includes(each)),
    ) as string[];
  const rows = new Map<string, Maybe<Row>>();
  for (const uid of new Set(tabs.flatMap(uidsOf))) {
    try {
      rows.set(uid, await read(uid));
    } catch (error) {
      reportError(failure, error);
    }
  }
  return (tab) => {
    const uids = uidsOf(tab);
    // The row could not be read, or the tab was saved meanwhile and gets its own change event.
    if (uids.length === 0 || !uids.every((uid) => rows.has(uid))) return undefined;
    for (const uid of uids) {
      const row = rows.get(uid);
      if (row) return { uid, row };
    }
    return null;
  };
}
