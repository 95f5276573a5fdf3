import { mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { isAsLeft, leaveArchive } from './asLeft';
import { closeDb, getDb } from './connection';
import { createStudyChat, loadStudyChat, saveStudyChatMsg } from './dao/chats';
import { getLiuYaoCase, listLiuYaoCases, saveLiuYaoCase } from './dao/cases';
import { getKbEntry, listKbEntries, saveKbEntry } from './dao/knowledge';
import { deleteNote, getNote, listAllNotes, listNotes, saveNote } from './dao/notes';
import { addPerson, getPerson, listPersons, updatePerson } from './dao/persons';
import { initDbAt } from './opening';
import { tempStore } from './tempStore';

let store: ReturnType<typeof tempStore>;
let file: string;
let state: string;

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockReturnValue();
  store = tempStore();
  mkdirSync(store.userData);
  file = join(store.userData, 'a.db');
  state = join(store.userData, 'vdl-db-state.json');
});

afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

/** Creates an archive of small pages, so that a few notes fill many. */
function create(pageSize = 512): void {
  const db = new Database(file);
  db.pragma(`page_size = ${pageSize}`);
  db.exec('create table person_group (id integer primary key)');
  db.close();
  initDbAt(file);
}

function rootOf(name: string): number {
  const find = getDb().prepare<[string], number>(
    'select rootpage from sqlite_master where name = ?',
  );
  return find.pluck().get(name)!;
}

const pageOf = (bytes: Buffer, page: number, size = 512) =>
  bytes.subarray((page - 1) * size, page * size);

/** Where the root page of a table, which has leaves below it, names the first of them. */
function firstLeaves(root: Buffer): [number, number] {
  expect(root[0]).toBe(5);
  return [root.readUInt16BE(12), root.readUInt16BE(14)];
}

/** In one transaction, because each would wait for the disk. */
const save = (count: number, text: string) =>
  getDb().transaction(() =>
    Array.from({ length: count }, (_, n) => saveNote(`u_${n % 9}`, `${text}${n}`)!),
  )();

function expectFound(
  notes: readonly { id: number; note: string | null; personUid: string | null }[],
) {
  for (const { id, note, personUid } of notes) {
    expect(getNote(id)?.note).toBe(note);
    expect(listNotes(personUid!).map((row) => row.id)).toContain(id);
  }
}

/** Lets the table begin on the first page of another one. */
function shareRoot(table: string, other: string): void {
  const db = new Database(file);
  db.unsafeMode();
  db.exec(`
    pragma writable_schema = on;
    update sqlite_master set rootpage =
      (select rootpage from sqlite_master where name = '${other}') where name = '${table}'`);
  db.close();
}

/** From now on these statements fail, as on a full disk. */
function fillDisk(isFor: (sql: string) => boolean, code = 'SQLITE_FULL') {
  const exec = Reflect.get(Database.prototype, 'exec') as (sql: string) => Database.Database;
  return vi.spyOn(Database.prototype, 'exec').mockImplementation(function (
    this: Database.Database,
    sql,
  ) {
    if (!isFor(sql)) return exec.call(this, sql);
    throw Object.assign(new Error('full'), { code });
  });
}

test.each([512, 65_536])(
  'a file of pages of %i bytes that was copied during a save loses nothing, now or later',
  async (size) => {
    create(size);
    const notes = save(60, '旧');
    deleteNote(saveNote('u_1', '长'.repeat(99_999))!.id);
    await nextTurn();
    const before = readFileSync(file);
    const index = rootOf('idx_note_uid');
    notes.push(...save(60, '新'), saveNote('u_1', '长'.repeat(200_000))!);
    closeDb();

    // The copy has these pages as they were before the save.
    const copied = readFileSync(file);
    pageOf(before, 1, size).copy(copied);
    if (size === 65_536) pageOf(before, index, size).copy(pageOf(copied, index, size));
    writeFileSync(file, copied);
    for (const text of ['一', '二', '三']) {
      initDbAt(file);
      expectFound(notes);
      notes.push(...save(60, text));
      expectFound(notes);
      leaveArchive();
      rmSync(state);
    }
  },
);

test('rows that are listed but stand in the wrong place are found again', () => {
  create();
  const notes = save(60, '批注');
  // As in the older program.
  getDb().exec('drop index idx_note_sync; alter table mingpan_note drop column noteUid');
  const root = rootOf('mingpan_note');
  closeDb();
  const bytes = readFileSync(file);
  const page = pageOf(bytes, root);
  const [a, b] = firstLeaves(page);
  const leaf = page.readUInt32BE(a);
  page.writeUInt32BE(page.readUInt32BE(b), a);
  page.writeUInt32BE(leaf, b);
  writeFileSync(file, bytes);

  initDbAt(file);
  expect(listAllNotes()).toHaveLength(60);
  expectFound(notes);
});

test('if a copy has a note twice, before and after a change, both texts stay', async () => {
  create();
  const notes = save(60, '旧');
  await nextTurn();
  const before = readFileSync(file);
  const root = rootOf('mingpan_note');
  const leaf = pageOf(before, root).readUInt32BE(firstLeaves(pageOf(before, root))[0]);
  // The first note now needs so much room that the fourth one moves to another page.
  saveNote('u_0', '长'.repeat(99), notes[0]!.id);
  saveNote('u_3', '新', notes[3]!.id);
  closeDb();
  const copied = readFileSync(file);
  pageOf(before, leaf).copy(pageOf(copied, leaf));
  writeFileSync(file, copied);

  initDbAt(file);
  const found = listAllNotes();
  expect(found.map(({ note }) => note)).toEqual(expect.arrayContaining(['旧3', '新']));
  expectFound(found);
});

test.each<[table: string, save: (n: number, text: string) => void, read: () => unknown[]]>([
  [
    'person_info',
    (n, remark) => {
      const uid = listPersons().find(({ name }) => name === `${n}`)?.uid;
      if (uid) updatePerson(uid, { remark });
      else addPerson({ name: `${n}`, gender: 1, bornDate: '1990-01-05 08:30', remark });
    },
    () => listPersons().map((row) => [row.remark, getPerson(row.uid)?.remark]),
  ],
  [
    'user_liuyao_info',
    (n, description) => void saveLiuYaoCase({ uid: `ly_${n}`, description }),
    () => listLiuYaoCases().map((row) => [row.description, getLiuYaoCase(row.uid)?.description]),
  ],
  [
    'kb_entry',
    (n, body) => void saveKbEntry({ id: `note_${n}`, level: 'self', title: `${n}`, body }),
    () => listKbEntries().map(({ id }) => [getKbEntry(id)?.body, getKbEntry(id)?.body]),
  ],
])('if a copy has a row of %s twice, both can be opened', async (table, write, read) => {
  create();
  getDb().transaction(() => {
    for (let n = 0; n < 40; n++) write(n, '旧');
  })();
  await nextTurn();
  const before = readFileSync(file);
  const root = pageOf(before, rootOf(table));
  const leaf = root.readUInt32BE(firstLeaves(root)[0]);
  write(0, '长'.repeat(100));
  for (const n of [1, 2, 3, 4]) write(n, '新');
  closeDb();
  const copied = readFileSync(file);
  pageOf(before, leaf).copy(pageOf(copied, leaf));
  writeFileSync(file, copied);

  initDbAt(file);
  const found = read() as [string, string][];
  expect(found.length).toBeGreaterThan(40);
  for (const [listed, opened] of found) expect(opened).toBe(listed);
  expect(getDb().pragma('integrity_check', { simple: true })).toBe('ok');
});

test('a new chat has no messages of one that a copy has lost', () => {
  create();
  saveStudyChatMsg(createStudyChat('study').id, 'user', '留下', 0, 0);
  const { id } = createStudyChat('study');
  saveStudyChatMsg(id, 'user', '别人的问题', 0, 0);
  getDb().exec(`
    delete from study_chat where id = ${id};
    update sqlite_sequence set seq = ${id - 1} where name = 'study_chat'`);
  closeDb();
  initDbAt(file);
  expect(loadStudyChat(createStudyChat('study').id)).toEqual([]);
});

test('notes that an index lacks are found once the disk has room to repair it', () => {
  create();
  const notes = save(60, '批注');
  const root = rootOf('idx_note_uid');
  closeDb();
  const bytes = readFileSync(file);
  const page = pageOf(bytes, root);
  // The last entries are missing.
  const leaf = page[0] === 2 ? pageOf(bytes, page.readUInt32BE(8)) : page;
  leaf.writeUInt16BE(leaf.readUInt16BE(3) - 2, 3);
  writeFileSync(file, bytes);
  const full = fillDisk((sql) => sql.startsWith('reindex'));
  initDbAt(file);
  expect(() => expectFound(notes)).toThrow();
  leaveArchive();
  full.mockRestore();
  initDbAt(file);
  expectFound(notes);
});

test('an archive that lacks a page opens while another program works in it', () => {
  create();
  const [note] = save(1, '长'.repeat(999));
  const root = rootOf('mingpan_note');
  closeDb();
  const bytes = readFileSync(file);
  pageOf(bytes, root).writeUInt32BE(99_999, 508);
  writeFileSync(file, bytes);
  const other = new Database(file);
  try {
    other.prepare('select * from settings').all();
    initDbAt(file);
    expect(() => getNote(note!.id)).toThrow('malformed');
    expect(saveNote('u_1', '新')).toMatchObject({ note: '新' });
  } finally {
    other.close();
  }
});

test('persons and notes stay readable if a row of another table is not', () => {
  create();
  addPerson({ name: '甲', gender: 1, bornDate: '1990-01-05 08:30' });
  const notes = save(9, '批注');
  getDb().exec(`insert into kb_entry (id, body) values ('a', '${'长'.repeat(999)}')`);
  const entries = rootOf('kb_entry');
  closeDb();
  shareRoot('study_note', 'person_group');
  const bytes = readFileSync(file);
  const page = pageOf(bytes, entries);
  expect([page[0], page.readUInt16BE(3)]).toEqual([13, 1]);
  // The row ends with the number of the page on which it goes on.
  page.writeUInt32BE(0, 508);
  writeFileSync(file, bytes);

  initDbAt(file);
  expect(() => getDb().prepare('select * from kb_entry').all()).toThrow('malformed');
  expect(listPersons()).toMatchObject([{ name: '甲' }]);
  expectFound(notes);
});

/** Marks the archive as one that an earlier build has left like this. */
function noteAsLeft(...checks: string[]): void {
  const { ino, size, ctimeNs } = statSync(file, { bigint: true });
  writeFileSync(state, JSON.stringify([...checks, ...[ino, size, ctimeNs].map(String)]));
}

test('a damaged archive in which the user has worked with an earlier build is not refused', () => {
  create();
  save(60, '批注');
  const root = rootOf('mingpan_note');
  closeDb();
  const bytes = readFileSync(file);
  const page = pageOf(bytes, root);
  const [a, b] = firstLeaves(page);
  page.writeUInt32BE(page.readUInt32BE(b), a);
  writeFileSync(file, bytes);
  expect(() => initDbAt(file)).toThrow('可能使软件卡住');

  noteAsLeft();
  // Another damaged file was copied over the archive.
  writeFileSync(file, bytes);
  expect(() => initDbAt(file)).toThrow('可能使软件卡住');

  noteAsLeft();
  for (const text of ['一', '二', '三']) {
    initDbAt(file);
    const [note] = save(1, text);
    if (text === '一') leaveArchive();
    // As after a crash: the state is not noted.
    else closeDb();
    initDbAt(file);
    expect(getNote(note!.id)?.note).toBe(`${text}0`);
    closeDb();
  }
});

/** One page more is counted as free than the list has. */
function miscountFree(): void {
  deleteNote(saveNote('u_1', '长'.repeat(999))!.id);
  closeDb();
  const bytes = readFileSync(file);
  bytes.writeUInt32BE(bytes.readUInt32BE(36) + 1, 36);
  writeFileSync(file, bytes);
}

test('an archive whose list of free pages is wrong is mended beside another program', () => {
  create();
  const notes = save(9, '旧');
  miscountFree();
  const other = new Database(file);
  try {
    other.prepare('select * from settings').all();
    initDbAt(file);
    expectFound([...notes, ...save(60, '新')]);
    expect(getDb().pragma('integrity_check', { simple: true })).toBe('ok');
  } finally {
    other.close();
  }
});

test('an archive that was mended does not count as damaged', () => {
  create();
  miscountFree();
  initDbAt(file);
  leaveArchive();
  expect(readFileSync(state, 'utf8')).not.toContain('damaged');
});

test('an archive in use opens although the disk is too full to repair it', () => {
  create();
  const [note] = save(60, '批注');
  const root = rootOf('mingpan_note');
  closeDb();
  const bytes = readFileSync(file);
  const page = pageOf(bytes, root);
  const [a, b] = firstLeaves(page);
  page.writeUInt32BE(page.readUInt32BE(a), b);
  writeFileSync(file, bytes);
  noteAsLeft('2');
  let noted = '';
  fillDisk((sql) => {
    if (sql === 'vacuum') noted = readFileSync(state, 'utf8');
    return sql === 'vacuum';
  });
  initDbAt(file);
  expect(getNote(note!.id)?.note).toBe('批注0');
  // If the application ends meanwhile, the next start must know that the archive is the user's.
  expect(noted).toContain('damaged');

  // The user quits while another archive is open.
  const other = join(store.userData, 'b.db');
  initDbAt(other);
  leaveArchive();
  expect(isAsLeft(other)).toBe(true);
  initDbAt(file);
  expect(getNote(note!.id)?.note).toBe('批注0');
});

test('an archive in use whose tables share pages waits until the disk has room for a repair', () => {
  create();
  addPerson({ name: '甲', gender: 1, bornDate: '1990-01-05 08:30' });
  closeDb();
  shareRoot('study_note', 'person_info');
  noteAsLeft('2');
  const full = fillDisk((sql) => sql === 'vacuum');
  expect(() => initDbAt(file)).toThrow('full');
  full.mockRestore();
  // A bad place on the disk doesn't pass.
  const broken = fillDisk((sql) => sql === 'vacuum', 'SQLITE_IOERR_READ');
  initDbAt(file);
  expect(listPersons()).toMatchObject([{ name: '甲' }]);
  closeDb();
  broken.mockRestore();
  initDbAt(file);
  getDb().exec('delete from study_note');
  expect(listPersons()).toMatchObject([{ name: '甲' }]);
});
