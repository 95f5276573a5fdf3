import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closeDb, getCurrentDbPath, getDb, isDbReady } from './connection';
import { listCaseCategories } from './dao/caseCategories';
import { deleteGroup, listGroups } from './dao/groups';
import { listNotes } from './dao/notes';
import { getPerson, listPersons } from './dao/persons';
import { initDbAt } from './opening';
import { planColumnAdds } from './schemaColumns';
import { tempStore } from './tempStore';

let store: ReturnType<typeof tempStore>;
let file: string;
let printed: string[];

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  file = join(store.userData, 'a.db');
  printed = [];
  for (const level of ['info', 'warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation((...args) => void printed.push(args.join(' ')));
  }
});

afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

function older(sql: string): void {
  const db = new Database(file);
  db.exec(sql);
  db.close();
}

function dump(): string {
  const names = getDb().prepare<[], string>("select name from sqlite_master where type = 'table'");
  return JSON.stringify(
    names
      .pluck()
      .all()
      .map((name) => getDb().prepare(`select * from ${name}`).all()),
  );
}

test('a new file has its tables, groups and categories, and a restart changes nothing', () => {
  initDbAt(file);
  const count = (type: string) =>
    getDb()
      .prepare("select count(*) from sqlite_master where type = ? and name not like 'sqlite_%'")
      .pluck()
      .get(type);
  expect(count('table')).toBe(21);
  expect(listGroups().map((group) => [group.groupName, group.sortOrder])).toEqual(
    ['家人', '朋友', '客户', '案例', '名人'].map((name) => [name, 0]),
  );
  expect(
    listCaseCategories().map(({ name, sortOrder, fallback }) => `${name}${sortOrder}${fallback}`),
  ).toEqual([
    '感情100',
    '事业200',
    '财运300',
    '婚姻家庭400',
    '学业考试500',
    '健康疾病600',
    '出行平安700',
    '官非诉讼800',
    '寻人失物900',
    '其他1001',
  ]);
  expect(listGroups()[0]?.createTime).toMatch(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/);

  const before = dump();
  closeDb();
  expect(isDbReady()).toBe(false);
  expect(() => getDb()).toThrow('数据库未初始化');
  printed = [];
  initDbAt(file);
  expect(dump()).toBe(before);
  expect(printed).toEqual([]);
});

test('a file of the older program opens repaired, with every person and note', () => {
  older(`
    pragma user_version = 7;
    create table person_group (id integer primary key autoincrement, groupName varchar(128));
    insert into person_group (id, groupName) values (4, '旧组'), (7, '');
    create table person_info (id integer primary key, groupId integer, uid varchar(128), name varchar(256),
      gender integer, bornDate varchar(32), dateType varchar(4));
    insert into person_info values
      (3, 4, 'same', '甲', 1, '1990-01-05 08:30', 'EN'), (7, 4, 'same', '乙', 0, '1991-02-03 10:00', 'CN'),
      (8, 4, '', '丙', 1, '1992-01-01 00:00', 'EN'), (9, 4, '', '丁', 1, '1992-01-01 00:00', 'EN'),
      (10, 4, null, '戊', 1, '1992-01-01 00:00', 'EN'), (11, 5, null, '己', 1, '1992-01-01 00:00', 'EN');
    create table mingpan_note (id integer primary key, personUid varchar(128), note text, updateTime varchar(32));
    insert into mingpan_note values (1, 'same', '旧批注', '2020-03-04 05:06:07'), (2, 'case', '无主', null);
    create table star_miaowang_table (id integer primary key, starCode varchar(128), zi varchar(4));
    insert into star_miaowang_table values (1, 'S_ZI_WEI', '平'), (2, 'S_ZI_WEI', '庙');
    create table study_chat_msg (id integer primary key, content text);
    create table case_category (id integer primary key, name varchar(32), builtin integer);
    insert into case_category values (1, '其他', 1), (2, '旧类', 0);
    create table user_qimen_info (id integer primary key, uid varchar(128));
  `);
  initDbAt(file);

  expect(listGroups()).toMatchObject([
    { id: 4, sortOrder: 4, groupName: '旧组' },
    { id: 7, sortOrder: 7, groupName: '未命名分组' },
  ]);
  const uids = getDb().prepare('select id, uid from person_info order by id').raw().all();
  expect(uids).toEqual([
    [3, 'u_dup_3'],
    [7, 'same'],
    [8, 'u_dup_8'],
    [9, 'u_dup_9'],
    [10, 'u_dup_10'],
    [11, 'u_dup_11'],
  ]);
  expect(listPersons(4)).toHaveLength(5);
  expect(getPerson('u_dup_11')?.groupId).toBeNull();
  const [note] = listNotes('same');
  expect(note).toMatchObject({
    note: '旧批注',
    updateTime: '2020-03-04 05:06:07',
    noteTime: Date.UTC(2020, 2, 4, 5, 6, 7),
    noteUid: expect.stringMatching(
      /^[0-9a-f]{8}-[0-9a-f]{4}-5[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/,
    ),
    chartKey: expect.stringMatching(/^[0-9a-f]{40}$/),
  });
  expect(listNotes('case')).toMatchObject([{ note: '无主', chartKey: '' }]);
  expect(getDb().prepare('select id, zi from star_miaowang_table').raw().all()).toEqual([
    [2, '庙'],
  ]);
  expect(listCaseCategories()).toMatchObject([
    { name: '其他', scope: 'zhanbu', fallback: 1 },
    { name: '旧类', fallback: 0 },
  ]);
  expect(printed).toContain(
    '[db] 跳过补列 study_chat_msg.chatId：not null 且无常量默认值，SQLite 不允许 alter table 追加',
  );
  expect(printed.filter((line) => line.includes('跳过索引'))).toHaveLength(1);

  const before = dump();
  initDbAt(file);
  expect(dump()).toBe(before);
});

test('a file opens without the indexes that only save time while it is in use', () => {
  initDbAt(file);
  const find = 'select name from sqlite_master where name = ?';
  const hasIndex = () => getDb().prepare(find).get('idx_user_qimen_uid') !== undefined;
  expect(hasIndex()).toBe(true);
  getDb().exec('drop index idx_user_qimen_uid');
  closeDb();
  const other = new Database(file);
  other.exec('begin immediate');
  initDbAt(file);
  expect([hasIndex(), listGroups().length]).toEqual([false, 5]);
  other.close();
  initDbAt(file);
  expect(hasIndex()).toBe(true);
});

test('a file that is no database is refused and the present one stays in use', () => {
  initDbAt(file);
  const other = join(store.userData, 'letter.db');
  writeFileSync(other, 'Dear reader, this is a letter and no database. '.repeat(200));
  expect(() => initDbAt(other)).toThrow('file is not a database');
  expect(getCurrentDbPath()).toBe(file);
  expect(listGroups()).toHaveLength(5);
});

test('default groups come back only when all are gone', () => {
  initDbAt(file);
  const [first, ...others] = listGroups();
  for (const { id } of others) deleteGroup(id);
  initDbAt(file);
  expect(listGroups()).toHaveLength(1);
  deleteGroup(first!.id);
  initDbAt(file);
  expect(listGroups()).toHaveLength(5);
});

test('columns are read past comments, quotes and constraints', () => {
  const plan = planColumnAdds(
    `create table if not exists t (
       id integer primary key, -- the key, of course (a row's number
       a text default 'x,--y(', /* b text, */ c varchar(4) not null,
       "d" integer not null default 0,
       unique (a, c), key text
     );
     create table if not exists absent (e text);`,
    (table) => (table === 't' ? ['a'] : undefined),
  );
  expect(plan.adds).toEqual(['alter table t add column "d" integer not null default 0']);
  expect(plan.skipped.map(({ column }) => column)).toEqual(['id', 'c']);
});
