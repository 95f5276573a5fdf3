import { createHash, randomUUID } from 'node:crypto';
import type { NoteRow } from '@vondrel/bridge';
import { getSetting } from './settings';

/** When the notes of this archive were last synchronised, in milliseconds. */
export const LAST_NOTE_SYNC = 'note.sync.time';

export type OlderNote = Pick<NoteRow, 'id' | 'personUid' | 'note' | 'createTime' | 'updateTime'>;

/**
 * The identity of a note that the older program has written. Copies of its file on several computers
 * give the same one, so that a sync does not double the note. The row's number tells equal notes
 * apart.
 */
export function olderNoteUid({ personUid, createTime, id, note }: OlderNote): string {
  const name = JSON.stringify([personUid, createTime, id, note]);
  const hash = createHash('sha1').update(name).digest('hex');
  const part = (from: number, to: number) => hash.slice(from, to);
  // A UUID of version 5, which is made from a name. Those of our own notes are random.
  return `${part(0, 8)}-${part(8, 12)}-5${part(13, 16)}-a${part(17, 20)}-${part(20, 32)}`;
}

const OLDER = /^.{14}5/;

/**
 * The identity of a note whose text is changed. The older program's note may have been changed in
 * another copy of the file as well. Until the first sync it therefore becomes a note of its own:
 * otherwise only the later text would be left.
 */
export const changedNoteUid = ({ noteUid }: NoteRow): string | null =>
  OLDER.test(noteUid ?? '') && getSetting(LAST_NOTE_SYNC) === undefined ? randomUUID() : noteUid;
