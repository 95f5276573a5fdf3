import { randomUUID } from 'node:crypto';
import type { EmptiedPerson, NoteRow, OutdatedNotes } from '@vondrel/bridge';
import { assigned, type ColumnOf, into } from '../db/columns';
import { getDb } from '../db/connection';
import { EMPTIED, listAllNotes, LIVE_NOTE } from '../db/dao/notes';
import { msToTimeStr } from '../db/noteTime';
import { separateArchive } from './archiveAccount';
import type { SyncNoteRow } from './mergeNotes';
import type { NoteOwners } from './noteOwners';

/**
 * Gives each note its person and the chart key that other computers know, and empties notes that
 * builds before 1.0.0 deleted without removing the text. A changed note gets one more millisecond:
 * enough to upload it again, but still older than any edit made elsewhere.
 */
export function prepareNotes(owners: NoteOwners): void {
  const db = getDb();
  const set = db.prepare(
    `update mingpan_note set personUid = @personUid, note = @note, chartKey = @chartKey,
       syncName = @syncName, noteTime = @noteTime
     where id = @id`,
  );
  db.transaction(() => {
    for (const note of listAllNotes()) {
      const ready = note.deleted ? emptied(note) : withOwner(note, owners);
      if (ready !== note) set.run(ready);
    }
  })();
}

function emptied(note: NoteRow): NoteRow {
  if (!note.note && !note.syncName) return note;
  const noteTime = (note.noteTime ?? 0) + (note.note ? 1 : 0);
  return { ...note, note: '', syncName: '', noteTime };
}

function withOwner(note: NoteRow, { persons, personOf, keyFor }: NoteOwners): NoteRow {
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

/** The notes that were made new ones since the start, by their former ids. */
const separated = new Map<string, string>();

/**
 * Makes these notes new ones, so that a sync leaves both them and the account's versions as they
 * are. Returns the new ids by the former ones.
 */
export function separateNotes(noteUids: readonly string[]): Map<string, string> {
  const db = getDb();
  const rename = db.prepare(
    'update mingpan_note set noteUid = ?, syncedTime = null where noteUid = ?',
  );
  db.transaction(() => {
    for (const former of noteUids) {
      const noteUid = randomUUID();
      // If two syncs run at once, the other one has given it a new id already.
      if (rename.run(noteUid, former).changes > 0) separated.set(former, noteUid);
    }
  })();
  return new Map(noteUids.map((former) => [former, separated.get(former) ?? former]));
}

/** Applies the user's decision about the notes of an older archive. */
export function settleOutdated(kept: readonly OutdatedNotes[]): void {
  getDb().transaction(() => {
    separateNotes(kept.flatMap(({ notes }) => notes));
    separateArchive();
  })();
}

/** Stores which versions are being sent. Later they must not seem to come from elsewhere. */
export function markSent(notes: readonly NoteRow[]): void {
  const db = getDb();
  const mark = db.prepare(
    'update mingpan_note set syncedTime = @noteTime where id = @id and noteUid = @noteUid',
  );
  db.transaction(() => {
    for (const note of notes) if (note.syncedTime !== note.noteTime) mark.run(note);
  })();
}

const SYNCED =
  'personUid note createTime updateTime chartKey noteTime deleted syncName syncedTime'.split(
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
  // If the note here was made a new one, the account's version belongs beside it. The account doesn't
  // know on which case that is.
  const findPlace = db
    .prepare<[string | undefined], string>(
      `select personUid from mingpan_note where noteUid = ? and ${LIVE_NOTE}`,
    )
    .pluck();
  db.transaction(() => {
    for (const merged of rows) {
      const row = { ...merged, syncName: merged.personName, syncedTime: merged.noteTime };
      if (!row.noteUid) continue;
      const stored = find.get(row.noteUid, row.id);
      if (!stored && row.id === 0) {
        const place = findPlace.get(separated.get(row.noteUid));
        insert.run({ ...row, personUid: place ?? row.personUid });
      }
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
