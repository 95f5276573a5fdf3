/*
 * Covers finding an older database on the disk and copying it into the current one. Each test gets
 * its own home and user data folders, so the search sees only files that the test has put there.
 * The copying tests run `migrateLegacy` on a small hand-made database and on files that can't be
 * opened, and compare both the report and the persons stored afterwards.
 */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { deleteGroup, listGroups } from '../db/dao/groups';
import { addPerson, listPersons } from '../db/dao/persons';
import { initDb } from '../db/dataPath';
import { findLegacyDbPath } from '../db/findLegacy';
import { tempStore } from '../db/tempStore';
import { migrateLegacy } from './migrateLegacy';

let store: ReturnType<typeof tempStore>;
/**
 * Where `initDb` is expected to put a new database; the last test offers this path as the older
 * one.
 */
let standard: string;

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  mkdirSync(store.home);
  standard = join(store.userData, 'tarnel.db');
  // Silences the log, since several tests provoke failures on purpose.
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

// The key may have escaped dots, and the line may have spaces around the equals sign and a Windows
// line end. The commented line must be skipped, `{HOME}` must become the home folder, and the
// trailing space must go while the one inside `old data` stays.
test.each([
  ['mingpan\\.other\\.dataPath={HOME}/old data'],
  ['# mingpan.other.dataPath=/nowhere\r\nmingpan.other.dataPath = {HOME}/old data \r\nother=1'],
])('the older database is found through its configuration: %s', (line) => {
  put(join(store.home, 'tarnel', 'config.properties'), `language=zh\n${line}\n`);
  // A configured folder without a database in it counts as nothing found.
  expect(findLegacyDbPath()).toBeUndefined();
  const old = join(store.home, 'old data', 'tarnel.db');
  put(old, '');
  expect(findLegacyDbPath()).toBe(old);
  expect(initDb()).toBe(old);

  // Once there is a file in the usual place, it wins over the configured one.
  const usual = join(store.home, 'Documents', 'tarnel', 'tarnel.db');
  put(usual, '');
  expect(findLegacyDbPath()).toBe(usual);
});

/**
 * The three persons differ in their links: one in group 12, one in a group 99 that does not exist,
 * and one without a group. Two of them have no usable uid, one null and one empty. Many columns
 * and the whole star table are absent.
 */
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
  // A missing table costs only its own step; the groups, persons and notes are still copied.
  expect(report.errors).toEqual([
    expect.stringMatching(/^庙旺表迁移失败: SqliteError: no such table/),
  ]);

  // Looked up by name, because the group need not keep its old id 12.
  const group = listGroups().find(({ groupName }) => groupName === '亲友');
  expect(listPersons(group?.id)).toMatchObject([
    { uid: 'old1', gender: 1, dateType: 'EN', monthType: 'CUR_MONTH', source: 'legacy' },
  ]);
  // The null and the empty uid have both been replaced by generated ones.
  expect(listPersons().map(({ uid }) => Boolean(uid))).toEqual([true, true, true]);
  // The counts are of rows gone through, not of rows added, so a second run reports the same
  // numbers.
  expect(migrateLegacy(path)).toMatchObject(counts);
  expect(listPersons().filter(({ uid }) => uid === 'old1')).toHaveLength(1);
});

test('a file that cannot be copied is reported, also if it is the open database', () => {
  initDb();
  addPerson({ name: '甲', gender: 1, bornDate: '1990-01-05 08:30' });
  for (const { id } of listGroups()) deleteGroup(id);
  const nothing = { personsMigrated: 0, groupsMigrated: 0, notesMigrated: 0, miaowangMigrated: 0 };
  const letter = join(store.home, 'letter.txt');
  // 12 × 500 = 6000 characters that are no database. An empty file would not do, since SQLite
  // opens it as an empty database.
  writeFileSync(letter, 'no database '.repeat(500));
  for (const path of [standard, letter, join(store.home, 'missing.db')]) {
    const report = migrateLegacy(path);
    expect(report).toMatchObject(nothing);
    expect(report.errors).toEqual([expect.stringMatching(/^打开旧库失败: /)]);
  }
  expect(listPersons()).toHaveLength(1);
  // SQLite creates a missing file by default, so a failed attempt could leave an empty one behind.
  expect(existsSync(join(store.home, 'missing.db'))).toBe(false);
});
