import type { EmptiedPerson, NoteRow, PersonRow } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { chartKeyFromPerson } from '../../sync/chartKey';
import type { SyncNoteRow } from '../../sync/mergeNotes';
import type { NoteRoads } from '../../sync/noteRoads';
import { msToTimeStr, noteTimeMs } from '../../sync/noteTime';
import { assigned, type ColumnOf, into } from '../columns';
import { getDb } from '../connection';
import { EMPTIED, LIVE_NOTE } from './notes';
import { olderNoteUid } from './olderNotes';
import type { OlderNote } from './olderNotes';

type KeyedPerson = Pick<PersonRow, 'uid' | 'name' | 'gender' | 'bornDate' | 'dateType'>;

/** Every note, the deleted ones included. */
export function listAllNotes(): NoteRow[] {
  return getDb().prepare<[], NoteRow>('select * from mingpan_note order by id').all();
}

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
 * Gives each note its person and the chart key that other computers know, and empties notes that
 * older versions deleted without removing the text. A changed note gets one more millisecond:
 * enough to upload it again, but still older than any edit made elsewhere.
 */
export function prepareNotes(roads: NoteRoads): void {
  const db = getDb();
  const set = db.prepare(
    `update mingpan_note set personUid = @personUid, note = @note, chartKey = @chartKey,
       syncName = @syncName, noteTime = @noteTime
     where id = @id`,
  );
  db.transaction(() => {
    for (const note of listAllNotes()) {
      const ready = note.deleted ? emptied(note) : onItsRoad(note, roads);
      if (ready !== note) set.run(ready);
    }
  })();
}

function emptied(note: NoteRow): NoteRow {
  if (!note.note && !note.chartKey && !note.syncName) return note;
  const noteTime = (note.noteTime ?? 0) + (note.note ? 1 : 0);
  return { ...note, note: '', chartKey: '', syncName: '', noteTime };
}

function onItsRoad(note: NoteRow, { persons, personOf, keyFor }: NoteRoads): NoteRow {
  const present = note.chartKey ?? '';
  const uid = persons.has(note.personUid ?? '') ? note.personUid! : personOf(present);
  if (!uid) return note;
  const found = uid === note.personUid ? note : { ...note, personUid: uid };
  const chartKey = keyFor(uid, present);
  if (chartKey === present) return found;
  const syncName = persons.get(uid)!.name;
  return { ...found, chartKey, syncName, noteTime: (note.noteTime ?? 0) + 1 };
}

/** Notes whose person is not in this archive. Notes on cases have no chart key and don't count. */
export function countHomelessNotes(): number {
  return getDb()
    .prepare<[], number>(
      `select count(*) from mingpan_note
       where ${LIVE_NOTE} and coalesce(chartKey, '') <> ''
         and coalesce(personUid, '') not in (select uid from person_info where uid is not null)`,
    )
    .pluck()
    .get()!;
}

/**
 * Applies the user's decision about notes that were deleted elsewhere. Notes edited after the
 * deletion stay in either case.
 */
export function settleEmptied(persons: readonly EmptiedPerson[], answer: 'keep' | 'delete'): void {
  const db = getDb();
  const settle = db.prepare(
    answer === 'keep'
      ? `update mingpan_note set noteTime = (@noteTime / 1000 + 1) * 1000
         where noteUid = @noteUid and ${LIVE_NOTE} and noteTime <= @noteTime`
      : `update mingpan_note set ${EMPTIED}, noteTime = @noteTime, updateTime = @updateTime
         where noteUid = @noteUid and ${LIVE_NOTE} and noteTime <= @noteTime`,
  );
  db.transaction(() => {
    for (const note of persons.flatMap(({ notes }) => notes))
      settle.run({ ...note, updateTime: msToTimeStr(note.noteTime) });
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

const SYNCED = 'personUid note createTime updateTime chartKey noteTime deleted syncName'.split(
  ' ',
) as ColumnOf<'mingpan_note'>[];

/**
 * Writes the merged notes of a sync. Since the notes were read, the user may have changed them or
 * opened another database: a note that has changed keeps its newer state, and a note of another
 * database is not copied into this one. Rows with id 0 are new to this device.
 */
export function replaceNotesFromSync(
  rows: readonly SyncNoteRow[],
  asRead: readonly NoteRow[],
): void {
  const db = getDb();
  const readById = new Map(asRead.map((note) => [note.id, note]));
  const find = db.prepare<[string, number], NoteRow>(
    'select * from mingpan_note where noteUid = ? order by id = ? desc, id limit 1',
  );
  const update = db.prepare(`update mingpan_note set ${assigned(SYNCED)} where id = @id`);
  const insert = db.prepare(`insert ${into('mingpan_note', ['noteUid', ...SYNCED])}`);
  db.transaction(() => {
    for (const merged of rows) {
      const row = { ...merged, syncName: merged.personName };
      if (!row.noteUid) continue;
      const stored = find.get(row.noteUid, row.id);
      if (!stored && row.id === 0) insert.run(row);
      if (stored && !isNewer(stored, readById.get(stored.id), row)) {
        update.run({ ...row, id: stored.id });
      }
    }
  })();
}

function isNewer(stored: NoteRow, read: NoteRow | undefined, row: SyncNoteRow): boolean {
  if (read?.noteUid !== stored.noteUid) return (stored.noteTime ?? 0) > row.noteTime;
  return (
    read.noteTime !== stored.noteTime ||
    read.note !== stored.note ||
    (read.deleted ?? 0) !== (stored.deleted ?? 0)
  );
}
