import { randomUUID } from 'node:crypto';
import type { NoteCountRow, NoteRow, PersonRow } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { changedRow } from '../changedRow';
import { chartKeyFromPerson } from '../chartKey';
import { getDb } from '../connection';
import { noteTimeMs } from '../noteTime';
import { timeStamp } from '../stamps';
import { changedNoteUid } from './olderNotes';

/** In notes of the older program `deleted` is null. */
export const LIVE_NOTE = '(deleted is null or deleted = 0)';

/**
 * In a sync the later version wins. A change must therefore be later than the version it replaces,
 * even if that came from a computer whose clock is ahead. It moves to the next whole second,
 * because the sync itself adds milliseconds.
 */
const NEXT_TIME = 'max(?, (coalesce(noteTime, 0) / 1000 + 1) * 1000)';

/** Removes the text too, because users back up their file and pass it on. */
export const EMPTIED = "deleted = 1, note = '', syncName = ''";

export function listNotes(personUid: string): NoteRow[] {
  return getDb()
    .prepare<[string], NoteRow>(
      `select * from mingpan_note where personUid = ? and ${LIVE_NOTE} order by updateTime, id`,
    )
    .all(personUid);
}

/** Every note, the deleted ones included. */
export function listAllNotes(): NoteRow[] {
  return getDb().prepare<[], NoteRow>('select * from mingpan_note order by id').all();
}

export function getNote(id: number): NoteRow | undefined {
  return getDb().prepare<[number], NoteRow>('select * from mingpan_note where id = ?').get(id);
}

/**
 * With a `noteId`, replaces the text of that note and restores it if it was deleted; returns
 * undefined if it doesn't exist. Without one, adds a note.
 */
export function saveNote(
  personUid: string,
  text: string,
  noteId?: number | null,
): NoteRow | undefined {
  const now = timeStamp();
  if (noteId) {
    const stored = getNote(noteId);
    if (!stored) return undefined;
    const { chartKey, syncName } = stored.deleted ? chartOf(stored.personUid) : stored;
    return changedRow<NoteRow>(
      `update mingpan_note set note = ?, updateTime = ?, noteTime = ${NEXT_TIME}, deleted = 0,
         noteUid = ?, chartKey = ?, syncName = ?
       where id = ? returning *`,
      text,
      now,
      noteTimeMs(now),
      text === stored.note ? stored.noteUid : changedNoteUid(stored),
      chartKey,
      syncName,
      noteId,
    );
  }
  const { chartKey, syncName } = chartOf(personUid);
  return changedRow<NoteRow>(
    `insert into mingpan_note
       (personUid, note, createTime, updateTime, noteUid, chartKey, noteTime, deleted, syncName)
     values (?, ?, ?, ?, ?, ?, ?, 0, ?) returning *`,
    personUid,
    text,
    now,
    now,
    randomUUID(),
    chartKey,
    noteTimeMs(now),
    syncName,
  );
}

/** Both fields are empty for notes on cases. */
function chartOf(personUid: string | null): Pick<NoteRow, 'chartKey' | 'syncName'> {
  const person = getDb()
    .prepare<[string | null], PersonRow>('select * from person_info where uid = ?')
    .get(personUid);
  return { chartKey: person ? chartKeyFromPerson(person) : '', syncName: person?.name ?? '' };
}

/**
 * Keeps the row, marked as deleted, so that a sync doesn't bring the note back from another device.
 */
export function deleteNote(noteId: number): void {
  const now = timeStamp();
  getDb()
    .prepare(
      `update mingpan_note set ${EMPTIED}, updateTime = ?, noteTime = ${NEXT_TIME} where id = ?`,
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

/** Runs inside the transaction that deletes these persons or cases. */
export function deleteNotesOf(uids: readonly string[], time: string, db = getDb()): void {
  // One statement for all, because an archive that is just being opened may have no index.
  db.prepare(
    `update mingpan_note set ${EMPTIED}, updateTime = ?, noteTime = ${NEXT_TIME}
     where personUid in (select value from json_each(?)) and ${LIVE_NOTE}`,
  ).run(time, noteTimeMs(time), JSON.stringify(uids));
}

/** Builds before 1.0.0 left the notes of deleted cases behind. Runs while the file is opened. */
export function deleteNotesOfGoneCases(db: Database): void {
  try {
    const gone = db
      .prepare<[], string>(
        `select distinct personUid from mingpan_note
         where ${LIVE_NOTE} and (personUid glob 'ly_*' or personUid glob 'qm_*')
           and personUid not in (select uid from user_liuyao_info where uid is not null)
           and personUid not in (select uid from user_qimen_info where uid is not null)`,
      )
      .pluck()
      .all();
    if (gone.length > 0) db.transaction(() => deleteNotesOf(gone, timeStamp(), db))();
  } catch (err) {
    console.error('[db] 已删案例的批注清理失败（不阻断启动）：', err);
  }
}

export const noteHandlers = { listNotes, saveNote, deleteNote, listNoteCounts };
