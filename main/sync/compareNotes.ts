import type { NoteRow, NoteSyncItem } from '@vondrel/bridge';
import { isOlderNote } from '../db/dao/olderNotes';

/** What a sync could lose, or count wrongly. Everything else is up to the service. */
export interface NoteComparison {
  /** The account's versions of notes that were changed only here. */
  replaced: NoteSyncItem[];
  /** Changed both here and in the account. */
  clashing: NoteRow[];
  /** The same, but within one second, so that neither text is the later one. */
  tied: NoteRow[];
  /** New or changed here, while the account never had them or has deleted them. */
  missing: NoteRow[];
  /** Changed or deleted in the account, which this archive has not received yet. */
  outdated: NoteRow[];
}

/** An edit changes the second; if only the note's person was renamed, a few milliseconds are added. */
const secondOf = (time: number | null | undefined) => Math.floor((time ?? 0) / 1000);

/**
 * Compares the notes of the archive with those of the account, and both with the version that they
 * last had in common. That one is known to the archive itself, so it is right in a backup, too.
 */
export function compareNotes(
  here: readonly NoteRow[],
  there: ReadonlyMap<string, NoteSyncItem>,
): NoteComparison {
  const found: NoteComparison = {
    replaced: [],
    clashing: [],
    tied: [],
    missing: [],
    outdated: [],
  };
  for (const note of here) {
    const common = secondOf(note.syncedTime ?? (isOlderNote(note) ? note.noteTime : 0));
    const isChanged = secondOf(note.noteTime) > common;
    const other = there.get(note.noteUid ?? '');
    if (other ? other.note === note.note : note.deleted) continue;
    const isLater = !other || secondOf(other.noteTime) > common;
    if (!isChanged) {
      if (isLater && !note.deleted) found.outdated.push(note);
    } else if (!other) found.missing.push(note);
    else if (!note.deleted && secondOf(other.noteTime) === secondOf(note.noteTime))
      found.tied.push(note);
    else if (isLater) found.clashing.push(note);
    else if (secondOf(other.noteTime) === common) found.replaced.push(other);
  }
  return found;
}
