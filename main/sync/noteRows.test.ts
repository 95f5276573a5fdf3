/*
 * Checks how notes are stored before and after a sync, on a real SQLite database in a temporary
 * folder that is new for each test. The helper `sync` plays one round without a network: it gives
 * notes their ids and owners, reads them, merges a made-up reply and writes the result. Ownership
 * comes from comparing `cloud`, which a test may fill, with the persons stored at that moment. The
 * clock stands still unless a test moves it, so expected times are exact offsets from `START`.
 */
import { copyFileSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getDb } from '../db/connection';
import { deleteNote, getNote, listAllNotes, listNotes, saveNote } from '../db/dao/notes';
import { ensureNoteSyncIdentity, LAST_NOTE_SYNC } from '../db/dao/olderNotes';
import { addPerson, deletePerson, listPersons, updatePerson } from '../db/dao/persons';
import { setSetting } from '../db/dao/settings';
import { initDbAt } from '../db/opening';
import { tempStore } from '../db/tempStore';
import type { CloudPerson } from './cloudPersons';
import { compare } from './differences';
import { applyNoteSyncMerged, toLocalNoteRow } from './mergeNotes';
import type { MergedNote } from './mergeNotes';
import { noteOwners } from './noteOwners';
import {
  countHomelessNotes,
  prepareNotes,
  replaceNotesFromSync,
  separateNotes,
  settleEmptied,
} from './noteRows';

let store: ReturnType<typeof tempStore>;
/**
 * Months count from 0 here, so this is 2026-10-08 04:05:06 UTC. It is a whole second, which lets
 * the tests expect round steps such as `START + 1000`, stored as '04:05:07'.
 */
const START = Date.UTC(2026, 9, 8, 4, 5, 6);
const born = { name: 'Li Ming', gender: 1, bornDate: '1990-01-05 08:30' };

beforeEach(() => {
  // Only `Date` is replaced, so real timers still run. Two saves in a row see the same time unless
  // `setSystemTime` is called between them.
  vi.useFakeTimers({ toFake: ['Date'], now: START });
  vi.spyOn(console, 'info').mockReturnValue();
  cloud = [];
  store = tempStore();
  initDbAt(join(store.temp, 'a.db'));
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  store.remove();
});

/** The persons in the account. */
let cloud: CloudPerson[] = [];
/**
 * Computed anew on each call, because tests add or rename persons and change `cloud` between two
 * calls.
 */
const owners = () => noteOwners(compare(cloud, listPersons()));

/** Runs a sync. `meanwhile` runs while the service's reply is awaited. */
function sync(merged: MergedNote[], meanwhile = () => {}, lastSync?: number) {
  // The order matters. Ids come first because merged notes are matched by them, and `prepareNotes`
  // may raise a `noteTime`, so the notes are read after it. Otherwise `replaceNotesFromSync` would
  // take its changes for edits of the user.
  ensureNoteSyncIdentity();
  prepareNotes(owners());
  const read = listAllNotes();
  meanwhile();
  const { rows, stats, emptied } = applyNoteSyncMerged(
    read.map(toLocalNoteRow),
    merged,
    owners(),
    lastSync,
  );
  // `read` is the state from before `meanwhile`. Comparing it with what is stored now reveals
  // edits made during the wait.
  replaceNotesFromSync(rows, read);
  return { stats, emptied };
}

test('a note can be changed, deleted and brought back, and keeps its identity', () => {
  const person = addPerson(born);
  const note = saveNote(person.uid, '初稿')!;
  expect(note).toMatchObject({ noteTime: START, syncName: 'Li Ming', deleted: 0 });
  // The first argument is the id of a case here, not of a person, so there is neither a chart key
  // nor a name to store.
  expect(saveNote('ly_case', '案例批注')).toMatchObject({ chartKey: '', syncName: '' });
  deleteNote(note.id);
  expect(listNotes(person.uid)).toEqual([]);
  vi.setSystemTime(START + 60_000);
  // With a note id, the first argument has no effect. Saving also clears the deletion: the result
  // equals the first version, with `deleted` 0 and the same `noteUid`, except for text and times.
  expect(saveNote('ignored', '定稿', note.id)).toEqual({
    ...note,
    note: '定稿',
    updateTime: '2026-10-08 04:06:06',
    noteTime: START + 60_000,
  });
  // An unknown id must not create a note.
  expect(saveNote(person.uid, '没有这一条', 999)).toBeUndefined();
});

test('a change is newer than the former version, even if that came from a clock that is ahead', () => {
  const { uid } = addPerson(born);
  const note = saveNote(uid, '一')!;
  // One hour ahead of the clock of this device, which stays at `START` for the whole test.
  const ahead = START + 3_600_000;
  sync([{ noteUid: note.noteUid, chartKey: note.chartKey, note: '远方', noteTime: ahead }]);
  // The clock would give `START`, which is older than the adopted version, and the edit would lose
  // the next merge. So the time goes one second beyond the former one, and the deletion below adds
  // another second.
  expect(saveNote(uid, '本机', note.id)?.noteTime).toBe(ahead + 1000);
  deleteNote(note.id);
  expect(getNote(note.id)).toMatchObject({ deleted: 1, noteTime: ahead + 2000 });
});

test('notes without an id get one before a sync and keep their time', () => {
  // Written past the DAO, so neither row has a `noteUid`. The first has a `noteTime` that
  // contradicts its `updateTime`, the second has none.
  getDb().exec(`insert into mingpan_note (personUid, note, updateTime, noteTime)
    values ('x', 'a', '2001-01-01 00:00:00', 1700000000000), ('x', 'b', '2001-01-01 00:00:00', null)`);
  ensureNoteSyncIdentity();
  // An existing `noteTime` wins and `updateTime` is rewritten from it. Without one, `noteTime` is
  // read from `updateTime` as UTC.
  expect(listAllNotes()).toMatchObject([
    { updateTime: '2023-11-14 22:13:20', noteTime: 1_700_000_000_000, chartKey: '' },
    { updateTime: '2001-01-01 00:00:00', noteTime: Date.UTC(2001, 0, 1) },
  ]);
});

test('after a sync by a build before 1.0.0, the account has all notes from before it', () => {
  saveNote('x', '以前');
  const changed = saveNote('x', '以前，后来改过')!;
  const LAST = START + 1000;
  setSetting(LAST_NOTE_SYNC, String(LAST));
  vi.setSystemTime(START + 5000);
  saveNote('x', '以后', changed.id);
  const synced = () => {
    ensureNoteSyncIdentity();
    return listAllNotes().map(({ syncedTime }) => syncedTime);
  };
  // Otherwise the account's version of the changed note would seem to come from elsewhere.
  expect(synced()).toEqual([START, LAST]);
  // From then on each note knows it itself.
  getDb().exec('update mingpan_note set syncedTime = null');
  // The setting is still there, but the times are not derived from it a second time.
  expect(synced()).toEqual([null, null]);
});

test("copies of the older program's file share their notes, but none that was changed", () => {
  const copies = ['one.db', 'two.db', 'three.db'].map((name) => join(store.temp, name));
  const write = (copy: string, sql: string) => {
    // Opened directly instead of through `initDbAt`, which would already bring the older tables up
    // to date. It is closed before the file is copied.
    const db = new Database(copy);
    db.exec(sql);
    db.close();
  };
  // Deliberately awkward data: two persons share a uid, one has none, and the four notes differ in
  // nothing but their row id.
  write(
    copies[0]!,
    `create table person_info (id integer primary key, uid text, name text, gender integer,
       bornDate text, dateType text);
     insert into person_info values (1, 'same', '甲', 1, '1990-01-05 08:30', 'EN'),
       (2, 'same', '乙', 1, '1991-01-05 08:30', 'EN'), (3, null, '丙', 1, '1992-01-05 08:30', 'EN');
     create table mingpan_note (id integer primary key, personUid text, note text,
       createTime text, updateTime text);
     insert into mingpan_note select value, 'same', 'alike', '2020-03-04', '2020-03-04 05:06:07'
       from json_each('[1, 2, 3, 4]');`,
  );
  // Copied before any of them is opened, so equal ids can come only from equal contents.
  for (const copy of copies.slice(1)) copyFileSync(copies[0]!, copy);
  write(copies[1]!, `update mingpan_note set note = 'older program' where id = 1`);

  const uids = copies.map((copy) => {
    // Switches the open database, so the calls below act on this copy.
    initDbAt(copy);
    const [, second, third] = listAllNotes();
    // The second note is edited before a sync is recorded, and only in the later copies. The third
    // is edited after that in all of them.
    if (copy !== copies[0]) saveNote('', `changed in ${copy}`, second!.id);
    setSetting(LAST_NOTE_SYNC, '1');
    // The account knows the note by now.
    saveNote('', `changed in ${copy}`, third!.id);
    return listAllNotes().map(({ noteUid }) => noteUid);
  });
  const [one, two, three] = uids as [string[], string[], string[]];
  // Notes that look alike must still not share an id.
  expect(new Set(one).size).toBe(4);
  // Each number is the position of the id in the first copy, and -1 means that it is a different
  // note. Here the first note was changed by the older program and the second before a sync, so
  // both differ. The third keeps its id although it was edited, because the account already knew
  // it.
  expect(two.map((uid) => one.indexOf(uid))).toEqual([-1, -1, 2, 3]);
  expect(three.map((uid) => one.indexOf(uid))).toEqual([0, -1, 2, 3]);
  // Both copies changed this note separately, so the two versions must not be merged as one.
  expect(two[1]).not.toBe(three[1]);
});

test('merged notes are adopted and find their person by the chart key', () => {
  const first = addPerson(born);
  // Case, the space at the end and the hour make no difference to the chart key, so both persons
  // have the same one.
  const second = addPerson({ ...born, name: 'li ming ', bornDate: '1990-01-05 14:00' });
  const note = saveNote(second.uid, '申时')!;
  const chartKey = note.chartKey!;
  const remote = { chartKey, chartName: '李明', noteTime: START + 1000 };
  // The known note stays with the second person, whom it already belonged to. The new one has only
  // the shared key to go by and comes to the first. The item without a `noteUid` is not counted.
  const { stats } = sync([
    { ...remote, noteUid: note.noteUid, note: '申时，改' },
    { ...remote, noteUid: 'from-afar', note: '新' },
    { ...remote, noteUid: 'nobody', chartKey: 'f'.repeat(40), note: '无主' },
    { note: '没有身份' },
  ]);
  expect(stats).toEqual({ adopted: 3, kept: 0 });
  expect(listNotes(second.uid)).toMatchObject([
    { id: note.id, note: '申时，改', createTime: note.createTime },
  ]);
  // A note that is new here takes its `createTime` from `noteTime`, one second after `START`.
  expect(listNotes(first.uid)).toMatchObject([
    { noteUid: 'from-afar', createTime: '2026-10-08 04:05:07' },
  ]);
  // No person has this key, so the note is kept without one.
  expect(listNotes('')).toMatchObject([{ note: '无主' }]);

  // The same reply again adds nothing.
  sync([{ ...remote, noteUid: 'from-afar', note: '新' }]);
  expect(listAllNotes()).toHaveLength(3);

  // Renaming a person must not detach their notes.
  updatePerson(second.uid, { name: '王五' });
  sync([{ ...remote, noteUid: note.noteUid, note: '申时，又改' }]);
  expect(listNotes(second.uid).map((one) => one.note)).toEqual(['申时，又改']);
  // Computers with different names for the person must not keep sending the note to each other.
  const synced = getNote(note.id);
  // If this changed the key again, `noteTime` would grow by 1 with each run and the note would be
  // uploaded each time.
  prepareNotes(owners());
  expect(getNote(note.id)).toEqual(synced);
});

test('notes use the chart key of their person in the account, and can arrive before the person', () => {
  const known = { ...born, fateCode: 'F1', groupName: '客户', bazi: '', remark: '' };
  const inCloud = { ...known, name: '周二', dateType: 'EN', monthType: 'NORMAL' } as const;
  // Borrows the chart key of this name from a person who is then deleted. Their note goes too, or
  // two homeless notes would be counted below.
  const { chartKey } = saveNote(addPerson({ ...born, name: '周二' }).uid, '别处')!;
  deletePerson(listPersons()[0]!.uid);

  sync([{ noteUid: 'early', note: '先到', chartKey, noteTime: START }]);
  expect([countHomelessNotes(), listNotes('').length]).toEqual([1, 1]);
  // The person was renamed here after the account had received the old name.
  cloud = [inCloud];
  // The shared `fateCode` links this person to the one in the account in spite of the different
  // name.
  const { uid } = addPerson({ ...born, name: '周贰', fateCode: 'F1' });
  const own = saveNote(uid, '本机')!;
  expect(own.chartKey).not.toBe(chartKey);
  prepareNotes(owners());
  // The early note already has the account's key, so its time stays. The local note is given that
  // key in place of its own, which costs one millisecond.
  expect(listNotes(uid)).toMatchObject([
    { note: '先到', chartKey, noteTime: START },
    { note: '本机', chartKey, noteTime: START + 1 },
  ]);
  expect(countHomelessNotes()).toBe(0);
});

test('a person whose notes were all deleted elsewhere keeps them until the user decides', () => {
  const { uid } = addPerson(born);
  const notes = [saveNote(uid, '一')!, saveNote(uid, '二')!];
  const deletedAt = START + 5000;
  const gone = notes.map(({ noteUid }) => ({ noteUid, deleted: true, noteTime: deletedAt }));
  const texts = () => listNotes(uid).map(({ note }) => note);

  // The person still has the first note, so this deletion is carried out without a question.
  expect(sync(gone.slice(1)).emptied).toEqual([]);
  saveNote(uid, '二', notes[1]!.id);
  vi.setSystemTime(START + 9000);
  // Written after the last sync, so the other computer never had it.
  saveNote(uid, '三');
  const { emptied } = sync(gone, undefined, START + 2000);
  // Now both synced notes would go. The third is newer than the last sync at `START + 2000`, so it
  // does not count as one that remains.
  expect(emptied).toMatchObject([{ uid, name: 'Li Ming', notes: [{}, {}] }]);
  expect(texts()).toEqual(['一', '二', '三']);

  settleEmptied(emptied, 'keep');
  // Keeping moves the time to the next full second after the deletion, from `START + 5000` to
  // `START + 6000`, so the note wins the next merge.
  expect(getNote(notes[0]!.id)!.noteTime).toBeGreaterThan(deletedAt);
  // The same answer list no longer fits: the kept notes are newer than the deletion, so nothing is
  // deleted.
  settleEmptied(emptied, 'delete');
  expect(texts()).toHaveLength(3);
  // These deletions date from `START + 14000`, later than the kept versions, so they take effect.
  settleEmptied(
    sync(gone.map((one) => ({ ...one, noteTime: deletedAt + 9000 }))).emptied,
    'delete',
  );
  expect(texts()).toEqual(['三']);
});

test('when a note on a case was made a new one, the version of the account comes to the same case', () => {
  const { noteUid } = saveNote('ly_case', '本机')!;
  // The note gets a new id and forgets that it was synced.
  separateNotes([noteUid!]);
  expect(listAllNotes()).toMatchObject([{ note: '本机', syncedTime: null }]);
  // The reply carries the former id and no chart key. The case is found through the note that was
  // made from it.
  sync([{ noteUid, chartKey: '', note: '云端', noteTime: START }]);
  expect(listNotes('ly_case').map(({ note }) => note)).toEqual(['本机', '云端']);
});

test('a deleted note keeps its chart key but no text, even if a build before 1.0.0 sent it', () => {
  const { uid } = addPerson(born);
  const [first, second] = [saveNote(uid, '一')!, saveNote(uid, '二')!];
  // One live note must remain, or the deletions would become a question to the user.
  saveNote(uid, '三');
  const mark = { note: '', chartKey: first.chartKey, syncName: '', deleted: 1 };
  deleteNote(first.id);
  expect(getNote(first.id)).toMatchObject(mark);
  // A build before 1.0.0 kept the text. One millisecond makes the emptied note newer.
  getDb().exec(`update mingpan_note set deleted = 1, noteTime = ${START} where id = ${second.id}`);
  sync([{ noteUid: first.noteUid, deleted: true, note: '一', noteTime: START + 7000 }]);
  // The reply still had text. Emptying it adds 1 ms to its `START + 7000`, so the empty version
  // goes out again.
  expect(getNote(first.id)).toMatchObject({ ...mark, noteTime: START + 7001 });
  expect(getNote(second.id)).toMatchObject({ ...mark, noteTime: START + 1 });
});

test('a deleted note does not come back when a reply is written', () => {
  const { uid } = addPerson(born);
  const [kept, named] = [saveNote(uid, '一')!, saveNote(uid, '二')!];
  saveNote(uid, '三');
  vi.setSystemTime(START + 1000);
  deleteNote(kept.id);
  // The reply doesn't mention the deletion, so the stored row itself must carry it through the
  // merge.
  sync([]);
  expect(listNotes(uid)).toHaveLength(2);
  sync([{ noteUid: named.noteUid, deleted: true, noteTime: START + 2000, note: '二' }]);
  expect(listNotes(uid)).toMatchObject([{ note: '三' }]);
  // Deleted notes stay as rows, because the deletion still has to reach other devices.
  expect(listAllNotes()).toHaveLength(3);
});

test('notes written while waiting for the service stay, even within the same second', () => {
  const { uid } = addPerson(born);
  const [edited, deleted] = [saveNote(uid, '旧')!, saveNote(uid, '删')!];
  // The service answers with the very versions that were sent, so their content gives no sign of
  // the later edits.
  const answer = [edited, deleted].map(({ noteUid, note, noteTime }) => ({
    noteUid,
    note,
    noteTime,
  }));
  // The edited and the deleted note differ from what was read, so the reply doesn't overwrite
  // them. The third is in neither the reply nor the read notes and is left alone.
  sync(answer, () => {
    saveNote(uid, '新', edited.id);
    deleteNote(deleted.id);
    saveNote(uid, '刚写');
  });
  expect(listNotes(uid).map(({ note }) => note)).toEqual(['新', '刚写']);
  expect(getNote(deleted.id)).toMatchObject({ deleted: 1 });
});

test('notes of a file that was open before are not copied into the one that is open now', () => {
  saveNote('x', '甲库');
  // The merged row has an id from the first database. Its `noteUid` is not found in the second
  // one, and only rows with id 0 are inserted.
  sync([], () => {
    initDbAt(join(store.temp, 'b.db'));
    saveNote('y', '乙库');
  });
  expect(listAllNotes().map(({ note }) => note)).toEqual(['乙库']);
});
