import { execFileSync } from 'node:child_process';
import {
  copyFileSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { archiveInUse, asPage, closeDb, inArchive } from './connection';
import { addPerson, listPersons } from './dao/persons';
import { getDbInitNotice, initDb, setDataPath } from './dataPath';
import { onOutdatedPage } from './pages';
import { tempStore } from './tempStore';

let store: ReturnType<typeof tempStore>;
let file: string;
let elsewhere: string;

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  file = join(store.userData, 'tarnel.db');
  elsewhere = join(store.temp, 'elsewhere.db');
  for (const level of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockReturnValue();
});

afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

const add = (name: string) => addPerson({ name, gender: 1, bornDate: '1990-01-05 08:30' });
const names = () =>
  listPersons()
    .map(({ name }) => name)
    .sort()
    .join('');

/** Reads a copy of the file without its log, which is all that another program would copy. */
function namesIn(path: string): string {
  const alone = join(store.temp, 'alone.db');
  copyFileSync(path, alone);
  const db = new Database(alone, { readonly: true });
  try {
    expect(db.pragma('integrity_check', { simple: true })).toBe('ok');
    return db.prepare('select name from person_info order by name').pluck().all().join('');
  } finally {
    db.close();
  }
}

/** Moves a file as between two drives: copies it and deletes the original. */
function carry(from: string, to: string): void {
  copyFileSync(from, to);
  rmSync(from);
}

test('a copy of the file without its log has every save as soon as the application is idle', async () => {
  initDb();
  add('甲');
  await nextTurn();
  expect(namesIn(file)).toBe('甲');
  expect(statSync(`${file}-wal`).size).toBe(0);
});

test.each([
  ['renamed over the new file', renameSync],
  ['copied over the new file', copyFileSync],
])(
  'a missing file that is put back as the message says still has its data: %s',
  async (_, putBack) => {
    initDb();
    setDataPath(file);
    add('甲');
    closeDb();
    renameSync(file, elsewhere);

    initDb();
    expect(getDbInitNotice()?.detail).toContain('放回上述路径后重启');
    await nextTurn();
    putBack(elsewhere, file);
    closeDb();
    initDb();
    expect(names()).toBe('甲');
    expect(namesIn(file)).toBe('甲');
  },
);

test('after a move to another drive and back, saves go into the file that is there', async () => {
  initDb();
  add('甲');
  await nextTurn();
  carry(file, elsewhere);
  expect(() => add('乙')).toThrow('数据库文件已不在原处');
  carry(elsewhere, file);
  add('丙');
  expect(names()).toBe('丙甲');
  closeDb();
  expect(namesIn(file)).toBe('丙甲');
});

test.each([
  ['renamed', (from: string, to: string) => renameSync(from, to)],
  ['copied', (from: string, to: string) => copyFileSync(from, to)],
])('a backup that is %s over the open file replaces all of it', async (_, replace) => {
  initDb();
  add('甲');
  await nextTurn();
  copyFileSync(file, elsewhere);
  add('乙');
  await nextTurn();
  replace(elsewhere, file);
  add('丙');
  expect(names()).toBe('丙甲');
  closeDb();
  expect(namesIn(file)).toBe('丙甲');
});

test('pages load anew after a backup was put in place, even if none of them asks for anything', async () => {
  initDb();
  const page = { window: undefined, onPageGone: () => () => {} };
  const loadAnew = vi.fn();
  onOutdatedPage(loadAnew);
  asPage(page, () => add('甲'));
  await nextTurn();
  copyFileSync(file, elsewhere);
  // The watch begins a moment after the file was opened, and doesn't see what was copied before.
  const again = setInterval(() => copyFileSync(elsewhere, file), 500);
  onTestFinished(() => clearInterval(again));
  await vi.waitFor(() => expect(loadAnew).toHaveBeenCalledWith(page), 10_000);
});

test('a restored backup has nothing of what another program wrote before', async () => {
  initDb();
  add('甲');
  await nextTurn();
  copyFileSync(file, elsewhere);
  const other = new Database(file);
  const rename = () => other.exec("update person_info set name = '乙'");
  rename();
  // The watch begins a moment after the file was opened, and doesn't see what was written before.
  const again = setInterval(rename, 500);
  await expect.poll(() => statSync(`${file}-wal`).size).toBe(0);
  clearInterval(again);
  other.close();
  expect(namesIn(file)).toBe('乙');
  copyFileSync(elsewhere, file);
  expect(names()).toBe('甲');
  closeDb();
  expect(namesIn(file)).toBe('甲');
});

test('what was saved just before the file was moved is in the moved file', () => {
  initDb();
  add('甲');
  renameSync(file, elsewhere);
  closeDb();
  expect(namesIn(elsewhere)).toBe('甲');
  initDb();
  expect(names()).toBe('');
});

test('a file is not opened until it is copied completely, and not changed if it is no database', async () => {
  initDb();
  for (let n = 0; n < 50; n++) add('甲');
  await nextTurn();
  const whole = readFileSync(file);
  renameSync(file, elsewhere);
  copyFileSync(elsewhere, file);
  truncateSync(file, 8192);
  expect(() => add('乙')).toThrow('数据库文件不完整');
  writeFileSync(file, whole);
  expect(listPersons()).toHaveLength(50);

  await nextTurn();
  const letter = 'Dear reader, this is no database. '.repeat(99);
  writeFileSync(file, letter);
  expect(() => add('乙')).toThrow('file is not a database');
  closeDb();
  expect(readFileSync(file, 'utf8')).toBe(letter);
});

/** Runs the statements in another process, with or without emptying the log. */
function elsewhereRun(statements: string): void {
  const run = `new (require('better-sqlite3'))(process.argv[1]).exec(process.argv[2])`;
  execFileSync(process.execPath, ['-e', run, file, statements]);
}
const RENAME = "update person_info set name = '乙';";

test.each<[what: string, isSame: boolean, happens: () => unknown]>([
  ['another program writes', true, () => elsewhereRun(RENAME)],
  [
    'it also empties the log',
    true,
    () => elsewhereRun(`${RENAME} pragma wal_checkpoint(truncate)`),
  ],
  [
    'it does so some time later',
    true,
    async () => {
      elsewhereRun(RENAME);
      archiveInUse();
      elsewhereRun('pragma wal_checkpoint(passive)');
    },
  ],
  [
    'the file is moved away and comes back',
    true,
    () => {
      renameSync(file, elsewhere);
      expect(archiveInUse).toThrow('数据库文件已不在原处');
      renameSync(elsewhere, file);
    },
  ],
  ['a switch fails', true, () => expect(() => setDataPath(store.userData)).toThrow()],
  ['a copy is renamed over it', false, () => renameSync(elsewhere, file)],
  ['a copy is written over it', false, () => copyFileSync(elsewhere, file)],
  ['another file is opened', false, () => setDataPath(elsewhere)],
])('whether it is still the same archive when %s: %s', async (_, isSame, happens) => {
  initDb();
  add('甲');
  await nextTurn();
  const backup = join(store.temp, 'backup.db');
  for (const copy of [elsewhere, backup]) copyFileSync(file, copy);
  const archive = archiveInUse();
  await nextTurn();
  await happens();
  for (let turn = 0; turn < 2; turn++) {
    expect(archiveInUse() === archive).toBe(isSame);
    await nextTurn();
  }
  // Whoever else has written, what is copied over the file is noticed.
  copyFileSync(backup, file);
  expect(archiveInUse()).not.toBe(archive);
});

test('work for an archive goes into its file, also when another one is in use', async () => {
  initDb();
  const archive = archiveInUse();
  setDataPath(elsewhere);
  add('乙');
  inArchive(archive, () => {
    add('甲');
    expect(archiveInUse()).toBe(archive);
  });
  expect([names(), namesIn(file)]).toEqual(['乙', '甲']);
  inArchive(archiveInUse(), () => add('丙'));
  expect(names()).toBe('丙乙');
  rmSync(file);
  expect(() => inArchive(archive, () => add('丁'))).toThrow('数据库文件已不在原处');
  setDataPath(file);
  inArchive(archive, () => add('戊'));
  expect(names()).toBe('戊');
});
