import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closeDb, getCurrentDbPath } from './connection';
import { deleteGroup, listGroups } from './dao/groups';
import { addPerson, listPersons } from './dao/persons';
import { getSetting, setSetting } from './dao/settings';
import {
  getDbInitNotice,
  initDb,
  isDbPathConfigured,
  resetDataPath,
  setDataPath,
} from './dataPath';
import { findLegacyDbPath } from './legacyPath';
import { migrateLegacy } from './migrateLegacy';
import { tempStore } from './tempStore';

let store: ReturnType<typeof tempStore>;
let config: string;
let standard: string;

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  mkdirSync(store.home);
  config = join(store.userData, 'vdl-db.json');
  standard = join(store.userData, 'tarnel.db');
  for (const level of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockReturnValue();
});

afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

function put(path: string, text: string): void {
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, text);
}

test('nothing is saved into a file that was moved away, until it is back', () => {
  initDb();
  setSetting('kept', '1');
  renameSync(standard, `${standard}.moved`);
  expect(() => setSetting('lost', '1')).toThrow('数据库文件已不在原处');
  renameSync(`${standard}.moved`, standard);
  expect([getSetting('kept'), getSetting('lost')]).toEqual(['1', undefined]);
});

test('data and settings change at once with the file, and the place is remembered', () => {
  expect(initDb()).toBe(standard);
  expect(isDbPathConfigured()).toBe(false);
  setSetting('app.skin', 'ink');
  addPerson({ name: '甲', gender: 1, bornDate: '1990-01-05 08:30' });

  const chosen = join(store.home, 'new folder', '命盘.db');
  expect(setDataPath(chosen)).toBe(chosen);
  expect([getSetting('app.skin'), listPersons().length]).toEqual([undefined, 0]);
  expect(readFileSync(config, 'utf8')).toBe(JSON.stringify({ path: chosen }, null, 2));
  closeDb();
  expect(initDb()).toBe(chosen);

  expect(resetDataPath()).toBe(standard);
  expect([getSetting('app.skin'), listPersons().length]).toEqual(['ink', 1]);
  expect(isDbPathConfigured()).toBe(false);
});

test('the next start says when the configured file was moved away or its name is lost', () => {
  initDb();
  expect(getDbInitNotice()).toBeUndefined();
  const chosen = join(store.home, 'a.db');
  setDataPath(chosen);
  closeDb();
  renameSync(chosen, join(store.home, 'b.db'));
  expect(initDb()).toBe(chosen);
  expect(getDbInitNotice()).toMatch(
    `配置的数据库文件不存在：\n${chosen}\n\n应用已在该位置新建了一个空数据库`,
  );

  for (const text of ['{"path": "   "}', 'not json', 'null']) {
    writeFileSync(config, text);
    expect(initDb()).toBe(standard);
    expect(getDbInitNotice()).toMatch(/^存储位置配置文件（vdl-db.json）已损坏/);
  }
  setDataPath(chosen);
  expect(getDbInitNotice()).toBeUndefined();
});

test('a switch that fails leaves everything as it was', () => {
  initDb();
  const letter = join(store.home, 'letter.txt');
  writeFileSync(letter, 'no database '.repeat(500));
  expect(() => setDataPath(letter)).toThrow('file is not a database');
  expect([getCurrentDbPath(), existsSync(config)]).toEqual([standard, false]);

  // The place cannot be remembered.
  mkdirSync(config);
  expect(() => setDataPath(join(store.home, 'b.db'))).toThrow('EISDIR');
  expect(getCurrentDbPath()).toBe(standard);
  // Nor forgotten.
  expect(() => resetDataPath()).toThrow();
  rmSync(config, { recursive: true });

  const chosen = join(store.home, 'c.db');
  setDataPath(chosen);
  rmSync(standard);
  writeFileSync(standard, 'no database '.repeat(500));
  expect(() => resetDataPath()).toThrow('file is not a database');
  expect([getCurrentDbPath(), isDbPathConfigured()]).toEqual([chosen, true]);
});

test.each([
  ['mingpan\\.other\\.dataPath={HOME}/old data'],
  ['# mingpan.other.dataPath=/nowhere\r\nmingpan.other.dataPath = {HOME}/old data \r\nother=1'],
])('the older database is found through its configuration: %s', (line) => {
  put(join(store.home, 'tarnel', 'config.properties'), `language=zh\n${line}\n`);
  expect(findLegacyDbPath()).toBeUndefined();
  const old = join(store.home, 'old data', 'tarnel.db');
  put(old, '');
  expect(findLegacyDbPath()).toBe(old);
  expect(initDb()).toBe(old);

  const usual = join(store.home, 'Documents', 'tarnel', 'tarnel.db');
  put(usual, '');
  expect(findLegacyDbPath()).toBe(usual);
});

function oldDatabase(): string {
  const path = join(store.home, 'older.db');
  const db = new Database(path);
  db.exec(`
    create table person_group (id integer primary key, groupName text);
    insert into person_group values (12, '亲友');
    create table person_info (id integer primary key, groupId integer, uid text, name text, bornDate text);
    insert into person_info values (1, 12, 'old1', '甲', '1990-01-05 08:30'),
      (2, 99, null, '乙', '1991-01-05 08:30'), (3, null, '', '丙', '1992-01-05 08:30');
    create table mingpan_note (id integer primary key, personUid text, note text, updateTime text);
    insert into mingpan_note values (1, 'old1', '批', '2020-01-01 00:00:00');`);
  db.close();
  return path;
}

test('an older database is copied, and copied again without doubling known persons', () => {
  initDb();
  const path = oldDatabase();
  const counts = { groupsMigrated: 1, personsMigrated: 3, notesMigrated: 1, miaowangMigrated: 0 };
  const report = migrateLegacy(path);
  expect(report).toMatchObject({ found: true, dbPath: path, ...counts });
  expect(report.errors).toEqual([
    expect.stringMatching(/^庙旺表迁移失败: SqliteError: no such table/),
  ]);

  const group = listGroups().find(({ groupName }) => groupName === '亲友');
  expect(listPersons(group?.id)).toMatchObject([
    { uid: 'old1', gender: 1, dateType: 'EN', monthType: 'CUR_MONTH', source: 'legacy' },
  ]);
  expect(listPersons().map(({ uid }) => Boolean(uid))).toEqual([true, true, true]);
  expect(migrateLegacy(path)).toMatchObject(counts);
  expect(listPersons().filter(({ uid }) => uid === 'old1')).toHaveLength(1);
});

test('what cannot be copied is reported, the open file among it', () => {
  initDb();
  addPerson({ name: '甲', gender: 1, bornDate: '1990-01-05 08:30' });
  for (const { id } of listGroups()) deleteGroup(id);
  const nothing = { personsMigrated: 0, groupsMigrated: 0, notesMigrated: 0, miaowangMigrated: 0 };
  const letter = join(store.home, 'letter.txt');
  writeFileSync(letter, 'no database '.repeat(500));
  for (const path of [standard, letter, join(store.home, 'missing.db')]) {
    const report = migrateLegacy(path);
    expect(report).toMatchObject(nothing);
    expect(report.errors).toEqual([expect.stringMatching(/^打开旧库失败: /)]);
  }
  expect(listPersons()).toHaveLength(1);
  expect(existsSync(join(store.home, 'missing.db'))).toBe(false);
});
