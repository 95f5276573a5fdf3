import { randomUUID } from 'node:crypto';
import type { NoteCountRow, NoteRow, PersonRow } from '@vondrel/bridge';
import { chartKeyFromPerson } from '../../sync/chartKey';
import { noteTimeMs } from '../../sync/noteTime';
import { getDb } from '../connection';
import { timeStamp } from '../stamps';

/** Older rows have no mark at all. */
const LIVE_NOTE = '(deleted is null or deleted = 0)';

/**
 * Of two versions the later one holds in a sync, and the version that a change follows may bear the
 * time of another computer whose clock is ahead.
 */
const NEXT_TIME = 'max(?, coalesce(noteTime, 0) + 1)';

export function listNotes(personUid: string): NoteRow[] {
  return getDb()
    .prepare<[string], NoteRow>(
      `select * from mingpan_note where personUid = ? and ${LIVE_NOTE} order by updateTime, id`,
    )
    .all(personUid);
}

export function getNote(id: number | bigint): NoteRow | undefined {
  return getDb()
    .prepare<[number | bigint], NoteRow>('select * from mingpan_note where id = ?')
    .get(id);
}

/**
 * With the id of a note it replaces its text, and brings back a deleted one; no value when there
 * is no such note. Without an id it adds one.
 */
export function saveNote(
  personUid: string,
  text: string,
  noteId?: number | null,
): NoteRow | undefined {
  const db = getDb();
  const now = timeStamp();
  if (noteId) {
    db.prepare(
      `update mingpan_note set note = ?, updateTime = ?, noteTime = ${NEXT_TIME}, deleted = 0
       where id = ?`,
    ).run(text, now, noteTimeMs(now), noteId);
    return getNote(noteId);
  }
  const person = db
    .prepare<[string], PersonRow>('select * from person_info where uid = ?')
    .get(personUid);
  const { lastInsertRowid } = db
    .prepare(
      `insert into mingpan_note
         (personUid, note, createTime, updateTime, noteUid, chartKey, noteTime, deleted, syncName)
       values (?, ?, ?, ?, ?, ?, ?, 0, ?)`,
    )
    .run(
      personUid,
      text,
      now,
      now,
      randomUUID(),
      person ? chartKeyFromPerson(person) : '',
      noteTimeMs(now),
      person?.name ?? '',
    );
  return getNote(lastInsertRowid);
}

/** The note stays as a mark, so that a sync does not bring it back from another device. */
export function deleteNote(noteId: number): void {
  const now = timeStamp();
  getDb()
    .prepare(
      `update mingpan_note set deleted = 1, updateTime = ?, noteTime = ${NEXT_TIME} where id = ?`,
    )
    .run(now, noteTimeMs(now), noteId);
}

export function listNoteCounts(): NoteCountRow[] {
  return getDb()
    .prepare<[], NoteCountRow>(
      `select personUid, count(*) as count from mingpan_note where ${LIVE_NOTE} group by personUid`,
    )
    .all();
}

/** Notes are never removed, so that a sync does not bring them back from another device. */
export function deleteNotesOf(personUids: readonly string[], time: string): void {
  const mark = getDb().prepare(
    `update mingpan_note set deleted = 1, updateTime = ?, noteTime = ${NEXT_TIME}
     where personUid = ? and ${LIVE_NOTE}`,
  );
  for (const uid of personUids) mark.run(time, noteTimeMs(time), uid);
}

export const noteHandlers = { listNotes, saveNote, deleteNote, listNoteCounts };
