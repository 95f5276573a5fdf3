import { createHash, randomUUID } from 'node:crypto';
import type { NoteRow, PersonRow } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { chartKeyFromPerson } from '../chartKey';
import { getDb } from '../connection';
import { msToTimeStr, noteTimeMs } from '../noteTime';
import { getSetting, setSetting } from './settings';

/**
 * When the notes of this archive were last synchronised, in milliseconds, and the user had nothing
 * left to decide.
 */
export const LAST_NOTE_SYNC = 'note.sync.time';

/**
 * When the last sync of these notes began, however it ended. Versions without the column `syncedTime`
 * don't set it.
 */
export const NOTES_SYNCED = 'note.sync.last';

type OlderNote = Pick<NoteRow, 'id' | 'personUid' | 'note' | 'createTime' | 'updateTime'>;

/**
 * The identity of a note that the older program has written. Copies of its file on several computers
 * give the same one, so that a sync does not double the note. The row's number tells equal notes
 * apart.
 */
function olderNoteUid({ personUid, createTime, id, note }: OlderNote): string {
  const name = JSON.stringify([personUid, createTime, id, note]);
  const hash = createHash('sha1').update(name).digest('hex');
  const part = (from: number, to: number) => hash.slice(from, to);
  // A UUID of version 5, which is made from a name. Those of our own notes are random.
  return `${part(0, 8)}-${part(8, 12)}-5${part(13, 16)}-a${part(17, 20)}-${part(20, 32)}`;
}

const OLDER = /^.{14}5/;

/** Whether copies of the older program's file have this note, too, with the same text. */
export const isOlderNote = ({ noteUid }: Pick<NoteRow, 'noteUid'>): boolean =>
  OLDER.test(noteUid ?? '');

/**
 * The identity of a note whose text is changed. The older program's note may have been changed in
 * another copy of the file as well. Until the first sync it therefore becomes a note of its own:
 * otherwise only the later text would be left.
 */
export const changedNoteUid = (note: NoteRow): string | null =>
  isOlderNote(note) && getSetting(LAST_NOTE_SYNC) === undefined ? randomUUID() : note.noteUid;

type KeyedPerson = Pick<PersonRow, 'uid' | 'name' | 'gender' | 'bornDate' | 'dateType'>;

/** Looks up the chart key of a person. It is empty for the uid of a case. */
function chartKeyLookup(db: Database): (personUid: string | null) => string {
  const rows = db
    .prepare<[], KeyedPerson>(
      'select uid, name, gender, bornDate, dateType from person_info where uid is not null',
    )
    .all();
  const persons = new Map(rows.map((person) => [person.uid, person]));
  return (personUid) => {
    const person = persons.get(personUid ?? '');
    return person ? chartKeyFromPerson(person) : '';
  };
}

const SET_IDENTITY =
  'update mingpan_note set noteUid = ?, chartKey = ?, noteTime = ?, updateTime = ? where rowid = ?';

/** Fills in the sync fields that notes lack; runs before every sync. */
export function ensureNoteSyncIdentity(): void {
  takeOverLastSync();
  const db = getDb();
  const notes = db
    .prepare<[], NoteRow>(
      `select * from mingpan_note
       where noteUid is null or noteUid = '' or chartKey is null or noteTime is null`,
    )
    .all();
  if (notes.length === 0) return;
  const chartKeyOf = chartKeyLookup(db);
  const set = db.prepare(SET_IDENTITY);
  db.transaction(() => {
    for (const note of notes) {
      const time = Number(note.noteTime) || noteTimeMs(note.updateTime);
      const chartKey = note.chartKey || chartKeyOf(note.personUid);
      set.run(note.noteUid || olderNoteUid(note), chartKey, time, msToTimeStr(time), note.id);
    }
  })();
}

/**
 * After a sync by a version without `syncedTime`, the account has all notes from before it. Of a note
 * that was changed later, it has a version that is no newer than the sync.
 */
function takeOverLastSync(): void {
  const last = Number(getSetting(LAST_NOTE_SYNC)) || 0;
  if (last <= (Number(getSetting(NOTES_SYNCED)) || 0)) return;
  const db = getDb();
  const mark = db.prepare('update mingpan_note set syncedTime = min(noteTime, ?)');
  db.transaction(() => {
    mark.run(last);
    setSetting(NOTES_SYNCED, String(last));
  })();
}

/**
 * Adds the sync fields to notes from before there was a sync. Runs while the file is being opened.
 */
export function backfillNoteSyncIdentity(db: Database): void {
  try {
    const present = db.prepare(
      `select 1 from pragma_table_info('mingpan_note') where name in ('noteUid', 'chartKey', 'noteTime')`,
    );
    if (present.all().length < 3) return;
    const notes = db
      .prepare<[], OlderNote>(
        `select rowid id, personUid, note, createTime, updateTime from mingpan_note
         where noteUid is null or noteUid = ''`,
      )
      .all();
    if (notes.length === 0) return;
    const chartKeyOf = chartKeyLookup(db);
    const set = db.prepare(SET_IDENTITY);
    db.transaction(() => {
      for (const note of notes) {
        const time = noteTimeMs(note.updateTime);
        const chartKey = chartKeyOf(note.personUid);
        set.run(olderNoteUid(note), chartKey, time, msToTimeStr(time), note.id);
      }
    })();
    console.info('[db] 批注同步身份已补齐：', notes.length, '条（老库迁移，只做一次）');
  } catch (err) {
    console.error('[db] 批注同步身份迁移失败（不阻断启动）：', err);
  }
}
