/*
 * Tests which database file opens at the start, how the user switches it, and what happens if a
 * file is away, damaged or not ours. The tests use real files in temporary folders and imitate a
 * restart with `closeDb` followed by `initDb`. Besides the returned path they check the data, the
 * stored configuration and the notice for the user, because these must agree after each switch and
 * after each failure.
 */
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { migrateLegacy } from '../legacy/migrateLegacy';
import { closeDb, getCurrentDbPath } from './connection';
import { addPerson, listPersons } from './dao/persons';
import { getSetting, setSetting } from './dao/settings';
import {
  findMissingDb,
  getDbInitNotice,
  initDb,
  isDbPathConfigured,
  resetDataPath,
  setDataPath,
} from './dataPath';
import { tempStore } from './tempStore';

let store: ReturnType<typeof tempStore>;
let config: string;
let standard: string;

beforeEach(() => {
  store = tempStore();
  // `tempStore` only names these two folders, so they are created here.
  mkdirSync(store.userData);
  mkdirSync(store.home);
  // The file that holds the chosen path; while it doesn't exist, no path is configured.
  config = join(store.userData, 'vdl-db.json');
  standard = join(store.userData, 'tarnel.db');
  for (const level of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockReturnValue();
});

afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

// Windows doesn't allow renaming an open file.
test.skipIf(process.platform === 'win32')(
  'nothing is saved into a file that was moved away, until it is back',
  () => {
    initDb();
    setSetting('kept', '1');
    renameSync(standard, `${standard}.moved`);
    // The open connection would still reach the moved file, so the write must fail instead of
    // ending up there unnoticed.
    expect(() => setSetting('lost', '1')).toThrow('数据库文件已不在原处');
    renameSync(`${standard}.moved`, standard);
    expect([getSetting('kept'), getSetting('lost')]).toEqual(['1', undefined]);
  },
);

test('switching the file switches data and settings at once, and the path is remembered', () => {
  expect(initDb()).toBe(standard);
  expect(isDbPathConfigured()).toBe(false);
  setSetting('app.skin', 'ink');
  addPerson({ name: '甲', gender: 1, bornDate: '1990-01-05 08:30' });

  // The folder doesn't exist yet, so the switch has to create it.
  const chosen = join(store.home, 'new folder', '命盘.db');
  expect(setDataPath(chosen)).toBe(chosen);
  // Settings are stored in the database as well, so the new file begins without the skin and
  // without persons.
  expect([getSetting('app.skin'), listPersons().length]).toEqual([undefined, 0]);
  expect(readFileSync(config, 'utf8')).toBe(JSON.stringify({ path: chosen }, null, 2));
  closeDb();
  // After closing, the path can come only from the configuration file.
  expect(initDb()).toBe(chosen);

  expect(resetDataPath()).toBe(standard);
  expect([getSetting('app.skin'), listPersons().length]).toEqual(['ink', 1]);
  expect(isDbPathConfigured()).toBe(false);
});

test('a copy in the documents folder does not replace the database in use', () => {
  const documents = join(store.home, 'Documents');
  const copy = join(documents, 'tarnel.db');
  mkdirSync(documents);
  initDb();
  closeDb();
  copyFileSync(standard, copy);
  // Nothing was saved in the default file yet, so the copy is taken for the older program's.
  expect(initDb()).toBe(copy);
  closeDb();
  rmSync(copy);

  // With the copy gone the default file opens, and the person added now marks it as the one in
  // use.
  initDb();
  addPerson({ name: '甲', gender: 1, bornDate: '1990-01-05 08:30' });
  closeDb();
  copyFileSync(standard, copy);
  expect(initDb()).toBe(standard);
  // Going back to the default must not pick the copy in the documents folder either.
  expect(resetDataPath()).toBe(standard);
});

test('the next start says when the configured file was moved away or its name is lost', () => {
  initDb();
  expect(getDbInitNotice()).toBeUndefined();
  const chosen = join(store.home, 'a.db');
  setDataPath(chosen);
  closeDb();
  renameSync(chosen, join(store.home, 'b.db'));
  // The folder is still there, so an empty database is created at the configured place, and the
  // notice has to explain where the data went.
  expect(initDb()).toBe(chosen);
  expect(getDbInitNotice()?.detail).toMatch(
    `配置的数据库文件不存在：\n${chosen}\n\n应用已在该位置新建了一个空数据库`,
  );

  // A blank path, text that is no JSON, and JSON without an object are all treated as a damaged
  // configuration, and the default file opens.
  for (const text of ['{"path": "   "}', 'not json', 'null']) {
    writeFileSync(config, text);
    expect(initDb()).toBe(standard);
    expect(getDbInitNotice()?.detail).toMatch(/^存储位置配置文件（vdl-db.json）已损坏/);
  }
  // A successful choice writes a valid configuration again and clears the notice.
  setDataPath(chosen);
  expect(getDbInitNotice()).toBeUndefined();
});

test('without the drive of the chosen database, the default one opens until it is back', () => {
  const drive = join(store.home, 'drive');
  const chosen = join(drive, 'a.db');
  initDb();
  setDataPath(chosen);
  expect(findMissingDb()).toBeUndefined();
  closeDb();
  // Here the whole folder disappears, like a drive that was unplugged, and not just the file in
  // it.
  renameSync(drive, `${drive}.away`);
  expect(findMissingDb()).toEqual({ path: chosen, isOwn: false });
  // The argument accepts the default file for this start. The configuration is left alone, so the
  // chosen file opens again once its folder is back.
  expect([initDb(true), getDbInitNotice()]).toEqual([standard, undefined]);
  closeDb();
  renameSync(`${drive}.away`, drive);
  expect([findMissingDb(), initDb()]).toEqual([undefined, chosen]);
});

describe("who works in the older program's file", () => {
  const born = { name: '甲', gender: 1, bornDate: '1990-01-05 08:30' };
  let folder: string;
  let older: string;

  beforeEach(() => {
    folder = join(store.home, 'Documents', 'tarnel');
    older = join(folder, 'tarnel.db');
    mkdirSync(folder, { recursive: true });
    // An empty file at this place is enough to be taken for the older program's.
    writeFileSync(older, '');
    expect([findMissingDb(), initDb()]).toEqual([undefined, older]);
    // This one person shows later whether the same file was opened again.
    addPerson(born);
    closeDb();
  });

  test.each([
    ['the folder', () => folder],
    ['the file', () => older],
  ])('is asked each time while %s is away, and then finds everything again', (_, away) => {
    renameSync(away(), `${away()}.away`);
    // Two starts, because opening the default file and saving a person in it must not replace the
    // memory of the older file. The second start has to ask again.
    for (let start = 0; start < 2; start++) {
      expect(findMissingDb()).toEqual({ path: older, isOwn: false });
      expect(initDb(true)).toBe(standard);
      addPerson(born);
      closeDb();
    }
    renameSync(`${away()}.away`, away());
    expect([findMissingDb(), initDb(), listPersons().length]).toEqual([undefined, older, 1]);
    // What was added meanwhile is in the default file.
    expect([resetDataPath(), listPersons().length]).toEqual([standard, 2]);
    closeDb();
    // The reset was a choice of the user, so the default file stays in use although the older one
    // is back in its place.
    expect(initDb()).toBe(standard);
  });

  test('can give the file up, or choose it where it is now', () => {
    const moved = join(store.home, 'moved.db');
    renameSync(older, moved);
    initDb(true);
    // The default file is already open, but only this call gives the missing one up; after it
    // nothing is reported as missing.
    expect(resetDataPath()).toBe(standard);
    expect(findMissingDb()).toBeUndefined();
    setDataPath(moved);
    closeDb();
    expect([findMissingDb(), initDb(), listPersons().length]).toEqual([undefined, moved, 1]);
  });
});

test('our own file is missed as well, and counts as in use with only a provider in it', () => {
  initDb();
  // No person is added, so this setting alone must make the file count as in use.
  setSetting('ai.providers', '[{"id":"own"}]');
  closeDb();
  mkdirSync(join(store.home, 'Documents'));
  const copy = join(store.home, 'Documents', 'tarnel.db');
  copyFileSync(standard, copy);
  expect(initDb()).toBe(standard);
  closeDb();
  // Builds before 1.0.0 did not remember the file, and opened the other one.
  rmSync(join(store.userData, 'vdl-db-last.json'));
  expect(initDb()).toBe(copy);
  rmSync(copy);
  // The deleted copy is given up and our own file is in use again, so that its absence can be
  // noticed below.
  resetDataPath();
  closeDb();
  rmSync(standard);
  expect(findMissingDb()).toEqual({ path: standard, isOwn: true });
});

test('the user is told about an empty file, and a failed start leaves none behind', () => {
  // A file of zero bytes opens as a new database, so the user would otherwise just see that
  // everything is gone.
  writeFileSync(standard, '');
  expect(initDb()).toBe(standard);
  expect(getDbInitNotice()).toMatchObject({ detail: expect.stringContaining(standard) });
  closeDb();
  rmSync(standard);

  // Makes the start fail as on a full disk, at the first SQL that is executed.
  const failing = vi.spyOn(Database.prototype, 'exec').mockImplementation(() => {
    throw new Error('database or disk is full');
  });
  expect(() => initDb()).toThrow('disk is full');
  failing.mockRestore();
  // An empty file left here would be found by the next start.
  expect(existsSync(standard)).toBe(false);
});

test('a switch that fails leaves everything as it was', () => {
  initDb();
  const letter = join(store.home, 'letter.txt');
  // These 6000 bytes are neither empty nor begin like a SQLite file, so opening them must fail.
  writeFileSync(letter, 'no database '.repeat(500));
  expect(() => setDataPath(letter)).toThrow('file is not a database');
  // The configuration is not written for a file that could not be opened.
  expect([getCurrentDbPath(), existsSync(config)]).toEqual([standard, false]);

  // The new path can't be stored.
  mkdirSync(config);
  expect(() => setDataPath(join(store.home, 'b.db'))).toThrow(/EISDIR|EPERM/);
  expect(getCurrentDbPath()).toBe(standard);
  // And the stored path can't be removed.
  expect(() => resetDataPath()).toThrow();
  rmSync(config, { recursive: true });

  const chosen = join(store.home, 'c.db');
  setDataPath(chosen);
  rmSync(standard);
  writeFileSync(standard, 'no database '.repeat(500));
  // The default file must prove usable before the chosen path is forgotten. Otherwise the next
  // start would meet the broken file.
  expect(() => resetDataPath()).toThrow('file is not a database');
  expect([getCurrentDbPath(), isDbPathConfigured()]).toEqual([chosen, true]);
});

test('the database of another program is refused and left as it is', () => {
  initDb();
  const foreign = join(store.home, 'photos.db');
  const db = new Database(foreign);
  // It has a table named settings too, but with other columns, so the table's name alone must not
  // be enough to accept a file.
  db.exec('create table settings (id integer primary key); create table photo (name text)');
  db.close();
  const before = readFileSync(foreign);
  expect(() => setDataPath(foreign)).toThrow('这是其他程序的数据库');
  // Comparing the bytes shows that not even a table was added before the refusal.
  expect(readFileSync(foreign)).toEqual(before);
  expect([getCurrentDbPath(), isDbPathConfigured()]).toEqual([standard, false]);
});

test('the file of a newer version is refused wherever it lies, and left as it is', async () => {
  const newer = join(store.home, 'newer.db');
  const db = new Database(newer);
  // Such a version may keep the persons in tables of other names.
  db.exec(`pragma application_id = ${0x566f6e64}; pragma user_version = 1000;
    create table birth (name text)`);
  db.close();
  const before = readFileSync(newer);
  const refusal = '请先更新本软件';

  initDb();
  addPerson({ name: '甲', gender: 1, bornDate: '1990-01-05 08:30' });
  await nextTurn();
  expect(() => setDataPath(newer)).toThrow(refusal);
  // After the refusal the previous database still answers, and no path was stored.
  expect([listPersons().length, isDbPathConfigured()]).toEqual([1, false]);
  // The import reports the refusal in its list of errors instead of throwing it.
  expect(migrateLegacy(newer).errors).toEqual([expect.stringContaining(refusal)]);
  await nextTurn();

  // The file is replaced while it is in use, and the next read must notice that.
  copyFileSync(newer, standard);
  expect(() => listPersons()).toThrow(refusal);
  closeDb();
  // The older program's file must not be opened instead.
  mkdirSync(join(store.home, 'Documents'));
  // Earlier tests open an empty file at this place, so it would be the obvious one to fall back
  // to.
  writeFileSync(join(store.home, 'Documents', 'tarnel.db'), '');
  const message = expect.stringContaining(refusal);
  // The error carries the path of the refused file along with the message.
  expect(() => initDb()).toThrow(expect.objectContaining({ message, path: standard }));
  expect([readFileSync(newer), readFileSync(standard)]).toEqual([before, before]);
});
