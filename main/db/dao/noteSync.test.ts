/*
 * Exercises the life of a note through saving, deleting and syncing, against a database file in a
 * temporary folder. Each test starts with an empty store and a clock that stands still until the
 * test moves it, so expected times can be written as exact offsets. The sync helper plays the
 * whole round: it completes identities, reads the notes, merges a made-up answer and writes the
 * result. Its callback changes the database between reading and writing, which is where local
 * edits could get lost.
 */
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { applyNoteSyncMerged, toLocalNoteRow } from '../../sync/mergeNotes';
import type { MergedNote } from '../../sync/mergeNotes';
import { getDb } from '../connection';
import { initDbAt } from '../opening';
import { tempStore } from '../tempStore';
import { deleteNote, getNote, listNotes, saveNote } from './notes';
import {
  chartKeyPersonMap,
  ensureNoteSyncIdentity,
  listAllNotes,
  personChartKeys,
  replaceNotesFromSync,
} from './noteSync';
import { addPerson, updatePerson } from './persons';

let store: ReturnType<typeof tempStore>;
/**
 * Months count from 0 in Date.UTC, so this is 2026-10-08 04:05:06 UTC, the base of the time
 * strings expected below.
 */
const START = Date.UTC(2026, 9, 8, 4, 5, 6);
const born = { name: 'Li Ming', gender: 1, bornDate: '1990-01-05 08:30' };

beforeEach(() => {
  // Only Date is faked; timers keep working as usual. Writes made without moving the clock get the
  // same current time.
  vi.useFakeTimers({ toFake: ['Date'], now: START });
  vi.spyOn(console, 'info').mockReturnValue();
  store = tempStore();
  initDbAt(join(store.temp, 'a.db'));
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  store.remove();
});

/** A sync whose answer arrives after `meanwhile`. */
function sync(merged: MergedNote[], meanwhile = () => {}) {
  // Has to come first, so that the notes read next carry the noteUid by which the answer is
  // matched.
  ensureNoteSyncIdentity();
  // This snapshot predates the callback. Comparing it with the stored rows at the end reveals what
  // changed in between.
  const read = listAllNotes();
  meanwhile();
  const keys = personChartKeys();
  const { rows, stats } = applyNoteSyncMerged(
    read.map(toLocalNoteRow),
    merged,
    chartKeyPersonMap(keys),
    keys,
  );
  replaceNotesFromSync(rows, read);
  return stats;
}

test('a note can be changed, deleted and brought back, and keeps its identity', () => {
  const person = addPerson(born);
  const note = saveNote(person.uid, '初稿')!;
  expect(note).toMatchObject({ noteTime: START, syncName: 'Li Ming', deleted: 0 });
  // No person has this uid, so there is nothing to derive a key or a name from.
  expect(saveNote('ly_case', '案例批注')).toMatchObject({ chartKey: '', syncName: '' });
  deleteNote(note.id);
  expect(listNotes(person.uid)).toEqual([]);
  vi.setSystemTime(START + 60_000);
  // With a note id the row is found by that id, and the uid passed is not used. Spreading the
  // first result demands that all other fields, noteUid and createTime among them, survive the
  // deletion.
  expect(saveNote('ignored', '定稿', note.id)).toEqual({
    ...note,
    note: '定稿',
    updateTime: '2026-10-08 04:06:06',
    noteTime: START + 60_000,
  });
  // An unknown id must not turn into a new note.
  expect(saveNote(person.uid, '没有这一条', 999)).toBeUndefined();
});

test('a change is newer than what it changes, though that came from a clock that is ahead', () => {
  const { uid } = addPerson(born);
  const note = saveNote(uid, '一')!;
  // One hour past the frozen clock, so the current time alone would make the next edit look older
  // than the synced version.
  const ahead = START + 3_600_000;
  sync([{ noteUid: note.noteUid, chartKey: note.chartKey, note: '远方', noteTime: ahead }]);
  expect(saveNote(uid, '本机', note.id)?.noteTime).toBe(ahead + 1);
  deleteNote(note.id);
  expect(getNote(note.id)).toMatchObject({ deleted: 1, noteTime: ahead + 2 });
});

test('notes without identity get one before a sync, at the time they bear', () => {
  // Written with plain SQL, because saveNote would fill in the identity. The first row has a
  // noteTime that disagrees with its updateTime, and the noteTime wins: 1700000000000 is
  // 2023-11-14 22:13:20 UTC. The second has none, so its updateTime is read as UTC.
  getDb().exec(`insert into mingpan_note (personUid, note, updateTime, noteTime)
    values ('x', 'a', '2001-01-01 00:00:00', 1700000000000), ('x', 'b', '2001-01-01 00:00:00', null)`);
  ensureNoteSyncIdentity();
  expect(listAllNotes()).toMatchObject([
    { updateTime: '2023-11-14 22:13:20', noteTime: 1_700_000_000_000, chartKey: '' },
    { updateTime: '2001-01-01 00:00:00', noteTime: Date.UTC(2001, 0, 1) },
  ]);
});

test('merged notes are adopted and find their person by the chart key', () => {
  const first = addPerson(born);
  // Despite the other spelling and hour, this person is expected to share the chart key of the
  // first.
  const second = addPerson({ ...born, name: 'li ming ', bornDate: '1990-01-05 14:00' });
  const note = saveNote(second.uid, '申时')!;
  const chartKey = note.chartKey!;
  const remote = { chartKey, chartName: '李明', noteTime: START + 1000 };
  // The four cases are a known note, a new one with a known chart, a new one whose chart nobody
  // has, and one without a noteUid, which is not counted as adopted.
  const stats = sync([
    { ...remote, noteUid: note.noteUid, note: '申时，改' },
    { ...remote, noteUid: 'from-afar', note: '新' },
    { ...remote, noteUid: 'nobody', chartKey: 'f'.repeat(40), note: '无主' },
    { note: '没有身份' },
  ]);
  expect(stats).toEqual({ adopted: 3, kept: 0 });
  // The known note stays with its own person, although the chart key alone leads to the first one.
  expect(listNotes(second.uid)).toMatchObject([
    { id: note.id, note: '申时，改', createTime: note.createTime },
  ]);
  // A note new to this device takes its createTime from the noteTime, one second after START.
  expect(listNotes(first.uid)).toMatchObject([
    { noteUid: 'from-afar', createTime: '2026-10-08 04:05:07' },
  ]);
  expect(listNotes('')).toMatchObject([{ note: '无主' }]);

  // The same answer once more adds nothing.
  sync([{ ...remote, noteUid: 'from-afar', note: '新' }]);
  expect(listAllNotes()).toHaveLength(3);

  // The note follows its chart when its own person no longer has it.
  updatePerson(second.uid, { name: '王五' });
  sync([{ ...remote, noteUid: note.noteUid, note: '申时，改' }]);
  // These are 'from-afar' and the note that has moved over.
  expect(listNotes(first.uid)).toHaveLength(2);
});

test('a deleted note does not come back when an answer is written', () => {
  const { uid } = addPerson(born);
  const [kept, named] = [saveNote(uid, '一')!, saveNote(uid, '二')!];
  vi.setSystemTime(START + 1000);
  deleteNote(kept.id);
  // An empty answer neither revives the deleted note nor removes the other one.
  sync([]);
  expect(listNotes(uid)).toHaveLength(1);
  sync([{ noteUid: named.noteUid, deleted: true, noteTime: START + 2000, note: '二' }]);
  expect(listNotes(uid)).toEqual([]);
  // Both rows are still there, only marked as deleted.
  expect(listAllNotes()).toHaveLength(2);
});

test('what was written while the service was waited for stays, even within the same second', () => {
  const { uid } = addPerson(born);
  const [edited, deleted] = [saveNote(uid, '旧')!, saveNote(uid, '删')!];
  // The answer repeats the notes exactly as they were before the callback, so writing it blindly
  // would undo the edit and the deletion.
  const answer = [edited, deleted].map(({ noteUid, note, noteTime }) => ({
    noteUid,
    note,
    noteTime,
  }));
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
  // The callback opens a second file after the notes of the first were read. Ids of the two files
  // may coincide, so an id alone can't tell whose note a row is.
  sync([], () => {
    initDbAt(join(store.temp, 'b.db'));
    saveNote('y', '乙库');
  });
  expect(listAllNotes().map(({ note }) => note)).toEqual(['乙库']);
});
