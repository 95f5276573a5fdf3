import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { asAuthor, changeHandlers, onArchiveChange } from './changes';
import { getCurrentDbPath, getDb } from './connection';
import {
  addCaseCategory,
  deleteCaseCategory,
  renameCaseCategory,
  reorderCaseCategories,
} from './dao/caseCategories';
import { deleteQimenCase, saveLiuYaoCase, saveQimenCase, updateLiuYaoFeedback } from './dao/cases';
import { deleteGroup, listGroups } from './dao/groups';
import { addPerson, updatePerson, updatePersonBazi } from './dao/persons';
import { initDb, setDataPath } from './dataPath';
import { tempStore } from './tempStore';

let store: ReturnType<typeof tempStore>;
let news: [author: unknown, subjects: string[], uids: string[] | undefined][];
let moved: [from: string, to: string][];

beforeEach(async () => {
  store = tempStore();
  mkdirSync(store.userData);
  vi.spyOn(console, 'info').mockReturnValue();
  onArchiveChange((changes) => {
    for (const [author, { subjects, uids, categories }] of changes) {
      news.push([author, [...subjects].sort(), uids && [...uids]]);
      moved.push(...categories);
    }
  });
  await told(initDb);
});

afterEach(() => {
  vi.restoreAllMocks();
  store.remove();
});

async function told(work: () => unknown) {
  news = [];
  moved = [];
  work();
  await vi.waitFor(() => expect(news).not.toEqual([]));
  return news;
}

test('each change is reported with its subject, its author and the rows whose tabs must change', async () => {
  const groupId = listGroups()[0]!.id;
  const born = { name: '甲', gender: 1, bornDate: '1990-01-05 08:30', groupId };
  const [one, other] = [{}, {}];
  let uid = '';
  expect(await told(() => ({ uid } = asAuthor(one, () => addPerson(born))))).toEqual([
    [one, ['persons'], []],
  ]);
  // Tabs show neither 八字 nor remarks.
  const unseen = () => {
    asAuthor(one, () => updatePersonBazi(uid, '己巳丁丑壬寅甲辰'));
    asAuthor(other, () => updatePerson(uid, { remark: '记' }));
  };
  expect(await told(unseen)).toEqual([
    [one, ['persons'], []],
    [other, ['persons'], []],
  ]);
  expect(await told(() => updatePerson(uid, { name: '乙' }))).toEqual([
    [undefined, ['persons'], [uid]],
  ]);
  expect(await told(() => deleteGroup(groupId))).toEqual([
    [undefined, ['groups', 'persons'], [uid]],
  ]);
  const { uid: caseUid } = saveQimenCase({ title: '测' });
  for (const change of [{ category: '财运' }, { chartJson: '{"dish":"FEIPAN"}' }])
    expect(await told(() => saveQimenCase({ uid: caseUid, ...change }))).toEqual([
      [undefined, ['cases'], [caseUid]],
    ]);
  expect(await told(() => deleteQimenCase(caseUid))).toEqual([[undefined, ['cases'], [caseUid]]]);
  const cast = saveLiuYaoCase({ title: '卦' }).uid;
  expect(await told(() => updateLiuYaoFeedback(cast, '应了'))).toEqual([
    [undefined, ['cases'], [cast]],
  ]);
});

test('renamed and deleted categories are reported with their names', async () => {
  const { id } = addCaseCategory('货款');
  await told(() => {
    renameCaseCategory(id, '收款');
    reorderCaseCategories([id]);
    deleteCaseCategory(id);
  });
  expect(moved).toEqual([
    ['货款', '收款'],
    ['收款', ''],
  ]);
});

test('after a write by another program every subject is reported as changed', async () => {
  await nextTurn();
  const [[, subjects, uids] = []] = await told(() => {
    const other = new Database(getCurrentDbPath());
    other.exec('delete from person_group');
    other.close();
    getDb();
  });
  expect(subjects).toHaveLength(12);
  expect(uids).toBeUndefined();
  await told(() => void setDataPath(join(store.home, '命盘.db')));
  expect(await told(() => getDb().exec('delete from case_category'))).toMatchObject([
    [undefined, ['caseCategories'], []],
  ]);
});

test('a revision changes at once with every change of its subject, whoever makes it', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const file = getCurrentDbPath();
  const add = () => addPerson({ name: '甲', gender: 1, bornDate: '1990-01-05 08:30' });
  const other = (sql: string) => {
    const db = new Database(file);
    db.exec(sql);
    db.close();
  };
  add();
  const revisions = [changeHandlers.revisionOf('persons')];
  const changes: (() => unknown)[] = [
    add,
    () => other("update person_info set name = '乙'"),
    // While our own change is still in the log, the file isn't opened again.
    () => {
      addCaseCategory('货款');
      other("update person_info set name = '丙'");
    },
    () => setDataPath(file),
  ];
  for (const change of changes) {
    await nextTurn();
    change();
    revisions.push(changeHandlers.revisionOf('persons'));
  }
  expect(new Set(revisions).size).toBe(changes.length + 1);

  addCaseCategory('寻物');
  await nextTurn();
  expect(changeHandlers.revisionOf('persons')).toBe(revisions.at(-1));
});
