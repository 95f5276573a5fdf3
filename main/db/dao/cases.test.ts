/*
 * Runs the functions for cases, categories and notes against a real database file, which is
 * created anew in a temporary folder for each test. The tests rely on the default categories that
 * exist once the file is opened, and on a clock that stands still unless a test moves it. Results
 * are mostly checked by reading them back through the same functions; plain SQL is used to make
 * rows such as older archives may hold.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closeDb, getDb } from '../connection';
import { initDbAt } from '../opening';
import { tempStore } from '../tempStore';
import {
  addCaseCategory,
  bulkSetCaseCategory,
  countCasesByCategory,
  deleteCaseCategory,
  listCaseCategories,
  renameCaseCategory,
  reorderCaseCategories,
} from './caseCategories';
import {
  deleteQimenCase,
  getLiuYaoCase,
  getQimenCase,
  listLiuYaoCases,
  listQimenCases,
  saveLiuYaoCase,
  saveQimenCase,
  setLiuYaoCaseCategory,
  updateLiuYaoFeedback,
} from './cases';
import { deleteNote, listNoteCounts, saveNote } from './notes';

let store: ReturnType<typeof tempStore>;

beforeEach(() => {
  // Only `Date` is replaced, so timers and `setImmediate`, which the connection uses, still run.
  // Months count from 0, so 9 is October.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 9, 8, 4, 5, 6) });
  // `console.error` is not silenced, so unexpected failures still show up in the output.
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  store = tempStore();
  initDbAt(join(store.temp, 'a.db'));
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  store.remove();
});

/**
 * Looks up the present name: after a rename the new one must be given, or this throws.
 */
const idOf = (name: string) => listCaseCategories().find((category) => category.name === name)!.id;

test('a case is saved once and then changed in place', () => {
  const first = saveLiuYaoCase({
    title: '问行',
    askTime: '2026-10-08 12:00',
    chartJson: '{"a":1}',
    category: '感情',
  });
  expect(first).toMatchObject({
    id: 1,
    uid: expect.stringMatching(/^ly_[0-9a-z]+_[0-9a-z]{6}$/),
    question: '',
    guaZhu: '',
  });
  expect(getLiuYaoCase(first.uid)).toEqual(first);
  // One second later, `updateTime` has to differ while everything that wasn't passed stays as it
  // was. A category of null also means "leave it".
  vi.setSystemTime(Date.now() + 1000);
  const second = saveLiuYaoCase({ uid: first.uid, title: '问行期', category: null });
  expect(second).toEqual({ ...first, title: '问行期', updateTime: '2026-10-08 04:05:07' });
  expect(getLiuYaoCase(first.uid)).toEqual(second);
  updateLiuYaoFeedback(first.uid, '应验');
  expect(listLiuYaoCases()).toMatchObject([{ feedback: '应验' }]);
  expect(listLiuYaoCases()[0]).not.toHaveProperty('chartJson');

  // A uid that no case has yet creates a case with just that uid.
  expect(saveQimenCase({ uid: 'qm_mine' })).toMatchObject({
    uid: 'qm_mine',
    juNumber: 0,
    askTime: '2026-10-08 04:05:07',
  });
  deleteQimenCase('qm_mine');
  expect(getQimenCase('qm_mine')).toBeUndefined();
  expect(() => updateLiuYaoFeedback('ly_gone', '应验')).toThrow('案例不存在');
});

// In turn: another category is replaced, a lacking one is appended, and text that already has the
// right one keeps even its blanks. What isn't a JSON object is stored as it came.
test.each([
  ['{"category":"感情","n":1}', '{"category":"财运","n":1}'],
  ['{"n":1}', '{"n":1,"category":"财运"}'],
  ['{ "category": "财运" }', '{ "category": "财运" }'],
  ['not json', 'not json'],
  ['[1]', '[1]'],
  ['', ''],
])('a saved qimen board %s bears the category of its case', (chartJson, stored) => {
  expect(saveQimenCase({ chartJson, category: '财运' }).chartJson).toBe(stored);
  // Saving a 六爻 case leaves its chart untouched.
  expect(saveLiuYaoCase({ chartJson, category: '财运' }).chartJson).toBe(chartJson);
});

test('cases are found by keyword and by category, the latest asked first', () => {
  saveLiuYaoCase({ title: '甲', benGua: '乾为天', category: '感情', askTime: '2026-01-01 10:00' });
  saveLiuYaoCase({
    title: '乙',
    question: 'Job offer',
    bianGua: '天风姤',
    askTime: '2026-03-01 10:00',
  });
  saveLiuYaoCase({ title: '丙', category: '感情', askTime: '2026-02-01 10:00' });
  // Inserted without a category, so it must be found among the uncategorised cases.
  getDb().exec(
    "insert into user_liuyao_info (uid, title, askTime) values ('old', '丁', '2025-01-01')",
  );
  saveQimenCase({ title: '戊', siZhu: '甲辰 丙子', category: '感情' });
  const titles = (...filter: Parameters<typeof listLiuYaoCases>) =>
    listLiuYaoCases(...filter)
      .map(({ title }) => title)
      .join('');
  expect(titles()).toBe('乙丙甲丁');
  // Null and a blank keyword don't filter, while the empty category in the next check selects the
  // cases without one.
  expect(titles(' ', null)).toBe('乙丙甲丁');
  expect(titles(undefined, '')).toBe('乙丁');
  expect(titles('', '感情')).toBe('丙甲');
  expect(titles(' 乾为 ', '感情')).toBe('甲');
  expect(titles('job')).toBe('乙');
  expect(titles('风姤')).toBe('乙');
  expect(titles('風姤')).toBe('乙');
  // Quotes and `%` are searched for literally; as a wildcard, `%` would find every case.
  expect(titles("' or 1=1 --")).toBe('');
  expect(titles('%')).toBe('');
  expect(titles(null, null, 2)).toBe('乙丙');
  expect(listQimenCases('丙子')).toHaveLength(1);
  // 感情 counts 甲 and 丙 together with 戊 from the other table; 乙 and 丁 have no category.
  expect(countCasesByCategory()).toEqual({ 感情: 3, '': 2 });
});

test('renaming a category also renames it in its cases and their charts', () => {
  const chartJson = '{"category":"感情"}';
  const six = saveLiuYaoCase({ chartJson, category: '感情' });
  const board = saveQimenCase({ chartJson, category: '感情' });
  const other = saveQimenCase({ chartJson: '{"category":"事业"}', category: '事业' });
  expect(() => renameCaseCategory(idOf('感情'), ' 事业 ')).toThrow('已存在同名分类「事业」');
  renameCaseCategory(idOf('感情'), '情感');
  // Unlike saving, renaming changes the category inside the charts of both kinds.
  const moved = { category: '情感', chartJson: '{"category":"情感"}' };
  expect(getLiuYaoCase(six.uid)).toMatchObject(moved);
  expect(getQimenCase(board.uid)).toMatchObject(moved);
  expect(getQimenCase(other.uid)).toEqual(other);
  expect(() => renameCaseCategory(999, '新')).toThrow('分类不存在（可能已被删除）');
  expect(() => renameCaseCategory(idOf('情感'), ' ')).toThrow('分类名不能为空');
});

test('the cases of a deleted category get another one or none; the fallback cannot be deleted', () => {
  const [a, b] = [saveLiuYaoCase({ category: '财运' }), saveQimenCase({ category: '感情' })];
  // Both refusals come before any change, so 财运 is still there for the deletion that follows.
  expect(() => deleteCaseCategory(idOf('财运'), '财运')).toThrow('目标分类与待删除的分类相同');
  expect(() => deleteCaseCategory(idOf('财运'), '没有')).toThrow('目标分类「没有」不存在');
  deleteCaseCategory(idOf('财运'), '事业');
  deleteCaseCategory(idOf('感情'));
  expect([getLiuYaoCase(a.uid)?.category, getQimenCase(b.uid)?.category]).toEqual(['事业', '']);
  // The fallback stays protected under its new name, because the row is marked and not the name.
  renameCaseCategory(idOf('其他'), '杂项');
  expect(() => deleteCaseCategory(idOf('杂项'))).toThrow(
    '「杂项」是兜底分类，不能删除（可以改名或排序）',
  );
  // Ten defaults less the two deleted ones.
  expect(listCaseCategories()).toHaveLength(8);
});

test('names that look the same on a traditional page are the same name', () => {
  expect(addCaseCategory('財運').name).toBe('财运');
  expect(() => renameCaseCategory(idOf('感情'), '財運')).toThrow('已存在同名分类「財運」');
  // An older archive may have both.
  getDb().exec("insert into case_category (scope, name) values ('zhanbu', '財運')");
  expect(addCaseCategory('財運').name).toBe('財運');
  // Although the names look the same, these are two rows; the one to be deleted is left out of the
  // search, so the other can take over its cases.
  deleteCaseCategory(idOf('財運'), '财运');
  expect(listCaseCategories().map(({ name }) => name)).toContain('财运');
});

test('names that differ only in letter case or blanks are the same name', () => {
  const added = addCaseCategory('  Feng \n Shui ');
  expect(added).toMatchObject({ name: 'Feng Shui', sortOrder: 110, builtin: 0, fallback: 0 });
  expect(addCaseCategory('feng shui')).toEqual(added);
  renameCaseCategory(added.id, 'FENG SHUI');
  // The two get the places 10 and 20. 事业 also still has 20, but 感情 comes before it because of its
  // lower id.
  reorderCaseCategories([added.id, idOf('感情')]);
  expect(
    listCaseCategories()
      .slice(0, 2)
      .map(({ name }) => name),
  ).toEqual(['FENG SHUI', '感情']);
});

test('many cases get a category at once', () => {
  const uids = ['1', '2'].map((uid) => saveLiuYaoCase({ uid, category: '感情' }).uid);
  expect(() => bulkSetCaseCategory(uids, '事业', '六爻')).toThrow('未知的案例系统：六爻');
  // A uid without a case is passed over and doesn't undo the others.
  bulkSetCaseCategory([...uids, 'missing'], ' 事业 ', 'liuyao');
  expect(countCasesByCategory()).toEqual({ 事业: 2 });
  setLiuYaoCaseCategory('1', '');
  expect(countCasesByCategory()).toEqual({ 事业: 1, '': 1 });
});

test('deleting a case deletes its notes, and their text is gone from the file', () => {
  const file = join(store.temp, 'a.db');
  const [gone, kept, former] = ['问行', '问病', '早先'].map(
    (title) => saveQimenCase({ title }).uid,
  );
  const words = Array.from({ length: 40 }, (_, n) => `应期在第${n}日`);
  for (const text of words) saveNote(gone!, text);
  saveNote(kept!, '留下');
  deleteNote(saveNote(kept!, '单独删去')!.id);
  deleteQimenCase(gone!);
  // Builds before 1.0.0 left a case's notes behind when the case was deleted.
  saveNote(former!, '无主');
  // Plain SQL goes round `deleteQimenCase`, so the note of this case stays behind.
  getDb().prepare('delete from user_qimen_info where uid = ?').run(former);
  saveNote('u_other', '还没有命盘');
  getDb().exec('alter table mingpan_note drop column syncedTime');

  initDbAt(file);
  // Opening the file again removes the note left behind, but not the one whose uid never had a
  // case here.
  expect(listNoteCounts().map(({ personUid }) => personUid)).toEqual([kept, 'u_other']);
  // Closing writes the log into the file. Read earlier, the file could lack the latest changes or
  // still hold old text.
  closeDb();
  const bytes = readFileSync(file);
  // Shows that the text of a note can be found in the raw bytes at all; otherwise the next check
  // would prove nothing.
  expect(bytes.includes('留下')).toBe(true);
  expect([...words, '单独删去', '无主'].filter((text) => bytes.includes(text))).toEqual([]);
});
