import { spawn } from 'node:child_process';
import { once } from 'node:events';
import {
  copyFileSync,
  existsSync,
  linkSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join } from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { isAsLeft, leaveArchive } from './asLeft';
import { closeDb, getDb } from './connection';
import { listNotes, saveNote } from './dao/notes';
import { addPerson, listPersons, updatePerson } from './dao/persons';
import { getAllSettings, getSetting, setSetting } from './dao/settings';
import { initDb, setDataPath } from './dataPath';
import { defaultDbPath } from './defaultPath';
import { migrateLegacy } from '../legacy/migrateLegacy';
import { initDbAt } from './opening';
import { refuseEndlessContents } from './refuseEndlessContents';
import { tempStore } from './tempStore';

let store: ReturnType<typeof tempStore>;
let own: string;
let foreign: string;

beforeEach(() => {
  for (const level of ['info', 'log', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockReturnValue();
  store = tempStore();
  own = join(store.userData, 'tarnel.db');
  foreign = join(store.home, 'cases', '名人案例.db');
  for (const file of [own, foreign]) {
    mkdirSync(dirname(file), { recursive: true });
    initDbAt(file);
    add('甲');
    closeDb();
  }
});

afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

const add = (name: string) => addPerson({ name, gender: 1, bornDate: '1990-01-05 08:30' });

/** Writes into the foreign archive as its author would, without our own rules. */
function author(sql: string): void {
  const db = new Database(foreign);
  db.pragma('foreign_keys = off');
  db.exec(sql);
  db.close();
}

function replaceByLink(path: string): void {
  rmSync(path, { force: true });
  linkSync(own, path);
}

/** The journal of an interrupted change that also concerned the file of this name. */
function journalNaming(path: string): Buffer {
  const magic = Buffer.from('d9d505f920a163d7', 'hex');
  const name = Buffer.from(path);
  const numbers = (...values: number[]) => {
    const bytes = Buffer.alloc(values.length * 4);
    values.forEach((value, at) => bytes.writeUInt32BE(value, at * 4));
    return bytes;
  };
  const head = Buffer.concat([magic, numbers(0, 0, 1, 512, 4096)]);
  const sum = name.reduce((total, byte) => total + ((byte << 24) >> 24), 0) >>> 0;
  const end = [numbers(0x4000_0000 / 4096 + 1), name, numbers(name.length, sum), magic];
  return Buffer.concat([head, Buffer.alloc(512 - head.length), ...end]);
}

const MOVE_IT = '请把它移走后再试';
const COPY_IT = '用副本替换它后再试';

test.each<[string, string, (beside: string) => void]>([
  [
    'a journal that names it',
    MOVE_IT,
    (beside) => writeFileSync(`${beside}-journal`, journalNaming(own)),
  ],
  ['a log that is linked to it', COPY_IT, (beside) => replaceByLink(`${beside}-wal`)],
  ['the memory of a log that is linked to it', COPY_IT, (beside) => replaceByLink(`${beside}-shm`)],
])('an archive cannot harm another file through %s', async (_, refusal, harm) => {
  initDb();
  await nextTurn();
  const before = readFileSync(own);
  harm(foreign);
  const link = join(store.home, '名人.db');
  symlinkSync(foreign, link);
  for (const path of [foreign, link]) {
    expect(() => setDataPath(path)).toThrow(refusal);
    expect(migrateLegacy(path).errors).toEqual([expect.stringContaining(refusal)]);
  }
  expect(readFileSync(own)).toEqual(before);

  // The archive is put in the place of one that is in use, and is there at the next start.
  const used = join(store.home, 'used.db');
  setDataPath(used);
  await nextTurn();
  renameSync(foreign, used);
  harm(used);
  try {
    add('乙');
  } catch (err) {
    expect(err).toMatchObject({ message: expect.stringContaining(refusal) });
  }
  closeDb();
  harm(used);
  expect(() => initDb()).toThrow(refusal);
  expect(readFileSync(own)).toEqual(before);
});

test('a change that another program has left half done is undone', async () => {
  const halfDone = `
    const db = new (require('better-sqlite3'))(process.argv[1]);
    db.pragma('journal_mode = delete');
    db.pragma('cache_size = 1');
    db.exec("begin; update person_info set name = '乙'; create table filler as select zeroblob(999999)");
    process.kill(process.pid, 'SIGKILL');`;
  await once(spawn(process.execPath, ['-e', halfDone, foreign], { stdio: 'inherit' }), 'exit');
  expect(existsSync(`${foreign}-journal`)).toBe(true);
  const torn = new Database(foreign, { readonly: true });
  expect(() => torn.prepare('select * from person_info').all()).toThrow();
  torn.close();

  initDbAt(foreign);
  expect(listPersons()).toMatchObject([{ name: '甲' }]);
  expect(getDb().pragma('integrity_check', { simple: true })).toBe('ok');
});

/** Fails if it is ever calculated. */
const TRAP = 'abs(-9223372036854775807 - 1)';

test.each([
  ['a trigger', `create trigger "a""b" after update on person_info begin select ${TRAP}; end`],
  ['a check', `alter table person_info add column x check (x is null and name = '甲' or ${TRAP})`],
  ['an index of an expression', `create index x on person_info (iif(name = '甲', 1, ${TRAP}))`],
  ['an index with a condition', `create index x on person_info (id) where name = '甲' or ${TRAP}`],
  [
    'a reference',
    `create table x (name references person_info (name));
     create unique index y on person_info (name); insert into x values ('甲')`,
  ],
])('%s in an archive does nothing', (_, sql) => {
  author(sql);
  initDbAt(foreign);
  const [person] = listPersons();
  updatePerson(person!.uid!, { name: '乙' });
  add('丙');
  expect(listPersons().map(({ name }) => name)).toEqual(expect.arrayContaining(['乙', '丙']));
  const left = getDb().prepare("select 1 from sqlite_master where name = 'x' and type <> 'table'");
  expect(left.get()).toBeUndefined();
});

const again = (table: string, columns: string) => `drop table ${table}; create table ${columns}`;

test.each([
  ['a computed column', `alter table person_info add column x as (${TRAP})`],
  ['a stored computed column', again('settings', `settings (key, value as (${TRAP}) stored)`)],
  ['a view', again('person_stat', `y (uid); create view PERSON_STAT as select ${TRAP} as uid`)],
  ['a virtual table', again('settings', 'y (x); create virtual table settings using fts5 (key)')],
  [
    'a computed column that is denied',
    `alter table person_info add column x as (${TRAP});
     create virtual table pragma_table_xinfo using fts5 (hidden, dflt_value)`,
  ],
  ['a default', again('settings', `settings (key, value default (${TRAP}))`)],
  [
    'a default in a comment',
    again('settings', `settings (key, x default (1 --'\n + ${TRAP} --'\n))`),
  ],
  [
    'thousands of triggers',
    Array.from(
      { length: 2000 },
      (__, n) => `create trigger t${n} after insert on settings begin select 1; end;`,
    ).join(''),
  ],
])('an archive with %s is refused and left as it is', (_, sql) => {
  author(sql);
  const before = readFileSync(foreign);
  initDb();
  expect(() => setDataPath(foreign)).toThrow('会自动运行的计算');
  expect(migrateLegacy(foreign).errors).toEqual([expect.stringContaining('会自动运行的计算')]);
  expect(readFileSync(foreign)).toEqual(before);
  expect(listPersons()).toHaveLength(1);
});

/** Each of these pages, which lead to others, leads to the next of them only, as often as it can. */
function leadOnly(leading: readonly number[]): void {
  const bytes = readFileSync(foreign);
  for (const [place, page] of leading.entries()) {
    const next = leading[place + 1];
    if (next === undefined) break;
    const start = (page - 1) * 512;
    const head = page === 1 ? start + 100 : start;
    bytes.writeUInt32BE(next, head + 8);
    for (let cell = 0; cell < bytes.readUInt16BE(head + 3); cell++)
      bytes.writeUInt32BE(next, start + bytes.readUInt16BE(head + 12 + 2 * cell));
  }
  writeFileSync(foreign, bytes);
}

test('an archive whose pages lead to one another is refused', () => {
  author(`
    pragma journal_mode = delete;
    pragma page_size = 512;
    vacuum;
    with recursive numbers (n) as (select 1 union all select n + 1 from numbers where n < 20000)
      insert into settings (key, value) select n, 'a value' from numbers`);
  const bytes = readFileSync(foreign);
  const pages = Array.from({ length: bytes.length / 512 - 1 }, (_, place) => place + 2);
  leadOnly(pages.filter((page) => bytes[(page - 1) * 512] === 5));
  expect(() => initDbAt(foreign)).toThrow('可能使软件卡住');
  initDb();
  expect(() => setDataPath(foreign)).toThrow('可能使软件卡住');
  expect(listPersons()).toHaveLength(1);
});

test.each([
  ['without an identity', "'old' || n, null"],
  ['on deleted cases', "'ly_' || n, n"],
])('thousands of notes %s do not hold up the start', (_, note) => {
  author(`
    drop table mingpan_note;
    create table mingpan_note (id, noteUid, chartKey, noteTime, personUid, deleted);
    with recursive numbers (n) as (select 1 union all select n + 1 from numbers where n < 40000)
      insert into mingpan_note (personUid, noteUid) select ${note} from numbers`);
  const start = performance.now();
  initDbAt(foreign);
  expect(performance.now() - start).toBeLessThan(10_000);
});

test('a start checks only an archive that was changed since the last run', () => {
  initDbAt(own);
  leaveArchive();
  // Beside a file of the older program, a start looks into our own before it opens it.
  mkdirSync(join(store.home, 'Documents'));
  copyFileSync(foreign, join(store.home, 'Documents', 'tarnel.db'));
  expect(defaultDbPath()).toBe(own);
  expect(isAsLeft(own)).toBe(true);
  const { atime, mtime } = statSync(own);
  writeFileSync(own, readFileSync(own));
  utimesSync(own, atime, mtime);
  expect(isAsLeft(own)).toBe(false);
});

test('bytes and numbers in the place of texts are read as texts', () => {
  author(`
    drop table settings;
    create table settings (key, value integer);
    insert into settings values ('nav.paipanList', 7), ('app.skin', x'696e6b');
    update person_info set name = x'e4b999'`);
  initDbAt(foreign);
  expect(getAllSettings()).toMatchObject({ 'nav.paipanList': '7', 'app.skin': 'ink' });
  expect(listPersons()).toMatchObject([{ name: '乙', gender: 1 }]);
});

test('defaults with the present time are ordinary, and no table is changed', () => {
  rmSync(foreign);
  const tables = [
    `CREATE TABLE settings (key varchar(64) primary key, value text default '(a)', since default (datetime('now', 'localtime')))`,
    `CREATE TABLE person_group (id integer primary key, groupName text default 默认, sortOrder integer default -1,
       createTime timestamp default CURRENT_TIMESTAMP, updateTime default (cast(strftime('%s','now') as integer) * 1000))`,
  ];
  author(tables.join(';'));
  initDbAt(foreign);
  setSetting('app.skin', 'ink');
  expect(getSetting('app.skin')).toBe('ink');
  const since = getDb().prepare('select since from settings').pluck().get();
  expect(since).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/);
  const stored = getDb().prepare('select sql from sqlite_master where name = ?').pluck();
  expect(['settings', 'person_group'].map((name) => stored.get(name))).toEqual(tables);
});

test('a list of free pages that names a page in use destroys nothing', () => {
  author(`
    pragma journal_mode = delete;
    create table gone as select zeroblob(9999);
    drop table gone`);
  const db = new Database(foreign);
  const find = db.prepare("select rootpage from sqlite_master where name = 'person_info'");
  const used = find.pluck().get() as number;
  db.close();
  const bytes = readFileSync(foreign);
  const firstFree = (bytes.readUInt32BE(32) - 1) * bytes.readUInt16BE(16);
  bytes.writeUInt32BE(used, firstFree + 8);
  writeFileSync(foreign, bytes);

  initDbAt(foreign);
  saveNote('u_1', '长'.repeat(99_999));
  expect(listPersons()).toMatchObject([{ name: '甲' }]);
});

test('tables that share a page get pages of their own', () => {
  const db = new Database(foreign);
  db.unsafeMode();
  db.exec(`
    pragma writable_schema = on;
    update sqlite_master set rootpage =
      (select rootpage from sqlite_master where name = 'person_info') where name = 'study_note'`);
  db.close();
  initDbAt(foreign);
  getDb().exec('delete from study_note');
  expect(listPersons()).toMatchObject([{ name: '甲' }]);
});

test('a table of contents without an end is refused in time', () => {
  author(`
    pragma journal_mode = delete;
    pragma page_size = 512;
    vacuum;
    ${Array.from({ length: 450 }, (_, n) => `create table t${n} (a default '${'x'.repeat(300)}');`).join('')}`);
  const db = new Database(foreign);
  const find = db.prepare<[], number>(
    "select pageno from dbstat where name = 'sqlite_schema' and pagetype = 'internal'",
  );
  const leading = find.pluck().all();
  db.close();
  leadOnly(leading);
  expect(() => refuseEndlessContents(foreign, {}, 1000)).toThrow('目录一直读不完');
  // Each request would try it again if the file was put in place of the open one.
  const begun = Date.now();
  expect(() => initDbAt(foreign)).toThrow('目录一直读不完');
  expect(Date.now() - begun).toBeLessThan(5000);
});

test('a first look into a file does not write its log into it', () => {
  const db = new Database(own);
  db.exec("update person_info set name = '乙'");
  const copy = join(store.home, 'copy.db');
  for (const end of ['', '-wal']) copyFileSync(`${own}${end}`, `${copy}${end}`);
  db.close();
  const { size } = statSync(`${copy}-wal`);
  refuseEndlessContents(copy);
  expect(statSync(`${copy}-wal`).size).toBe(size);
});

test.each([
  ['replaces others', 'unique (gender) on conflict replace'],
  ['gets lost', 'unique (gender) on CONFLICT ignore'],
])('an archive in which a new person %s is refused', (_, rule) => {
  author(again('person_info', `person_info (id integer primary key, uid, gender, ${rule})`));
  expect(() => initDbAt(foreign)).toThrow('自动删除原有内容');
});

test('only the columns of our own unique indexes are unique', () => {
  author(`
    drop index idx_person_uid;
    create unique index idx_person_uid on person_info (gender);
    create unique index strange on person_info (name, gender);
    drop table settings;
    create table settings (key, value);
    create unique index idx_settings on settings (key)`);
  initDbAt(foreign);
  add('甲');
  setSetting('app.skin', 'ink');
  setSetting('app.skin', 'jade');
  expect(listPersons()).toHaveLength(2);
  expect(getSetting('app.skin')).toBe('jade');
});

test('no change reaches another row because of a large number', () => {
  author("update sqlite_sequence set seq = 9007199254740992 where name = 'mingpan_note'");
  initDbAt(foreign);
  const notes = ['一', '二', '三'].map((text) => saveNote('u_1', text)!);
  saveNote('u_1', '改', notes[0]!.id);
  expect(new Set(listNotes('u_1').map(({ note }) => note))).toEqual(new Set(['改', '二', '三']));
  closeDb();
  author('update mingpan_note set id = id + 9007199254740992');
  expect(() => initDbAt(foreign)).toThrow('编号过大');
});

test('an archive with tables of another kind opens while another program uses it', () => {
  author('create table sums (a, b as (a + 1)); pragma journal_mode = wal');
  const other = new Database(foreign);
  other.prepare('select * from person_info').all();
  expect(() => initDbAt(foreign)).not.toThrow();
  closeDb();
  other.close();
});

test('texts as ids are no large numbers', () => {
  author("insert into kb_entry (id) values (''), ('-1'), ('(旧)'), ('9007199254740993')");
  expect(() => initDbAt(foreign)).not.toThrow();
});
