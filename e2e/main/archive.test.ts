/*
 * Checks that windows, tabs and persons still agree after a person is edited or deleted, after the
 * application ends, and after its database is missing or replaced. `fileWith` prepares an archive
 * in the process of the test and closes it before the application opens it. While the application
 * runs, the tests act through its buttons, through `desk` and through the state of a page, and
 * some exchange the file on the disk meanwhile. What reaches another window or a file later is
 * polled or waited for.
 */
import { copyFileSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { FloatOptions } from '@vondrel/bridge';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { closeDb, getDb } from '../../main/db/connection';
import { addGroup, listGroups } from '../../main/db/dao/groups';
import { addPerson } from '../../main/db/dao/persons';
import { initDbAt } from '../../main/db/opening';
import { type RunningApp, startForTest } from '../harness';
import { appOf } from '../harness/appState';
import { folderOfTest } from '../harness/folders';
import { openChart } from '../harness/openChart';

const BORN = '1984-02-04 23:30';
const add = (page: Page, name: string) =>
  page.evaluate(([who, bornDate]) => desk.db.addPerson({ name: who, gender: 1, bornDate }), [
    name,
    BORN,
  ] as const);
/**
 * Sorted by character code, so expected lists must be in that order, too: 张 (5F20) comes before 王
 * (738B).
 */
const names = (page: Page) =>
  page.evaluate(async () => (await desk.db.listPersons()).map(({ name }) => name).sort());
const strip = (page: Page) => page.locator('.tab-name').allTextContents();

/** The next request finds another file, and the window loads anew. */
const findsOther = (page: Page) =>
  Promise.all([
    page.waitForEvent('load'),
    page.evaluate(() => void desk.db.listPersons().catch(() => {})),
  ]);

/** Creates an archive whose sixth group has these persons. */
function fileWith(file: string, groupName: string, persons: string[]): void {
  initDbAt(file);
  addGroup(groupName);
  // The group just added is the last of the list, and its id puts the persons into it.
  const { id: groupId } = listGroups().at(-1)!;
  for (const name of persons) addPerson({ name, gender: 1, bornDate: BORN, groupId });
  // The connection belongs to the module, so it must be closed before another archive is opened or
  // the file is handed to the application.
  closeDb();
}

/** Moves a chart into a window of its own, by the menu of its tab. */
async function tearOut(app: RunningApp, main: Page, name: string): Promise<Page> {
  await main.getByRole('tab', { name }).click({ button: 'right' });
  const float = await app.newWindow(() =>
    main.getByRole('menuitem', { name: '弹出为独立窗口' }).click(),
  );
  await float.locator('.mp-board').waitFor();
  // Only now has the tab left the main window, so callers can rely on the chart being in one
  // window.
  await main.getByRole('tab', { name }).waitFor({ state: 'detached' });
  return float;
}

test('a floating chart follows its person, and is unsaved once the person is deleted', async () => {
  const app = await startForTest();
  const main = await app.page();
  const { uid } = await add(main, '张三');
  await openChart(main, { name: '张三', uid });
  const float = await tearOut(app, main, '张三');
  const state = await appOf(float);
  const shown = () =>
    state.evaluate(({ store }) => {
      const { name, uid: saved, person } = store.get().tabs[0]!;
      return [name, saved, person.hour];
    });

  await main.evaluate((id) => desk.db.updatePerson(id, { bornDate: '1984-02-04 08:10' }), uid);
  // The birth time went from 23:30 to 08:10, so the hour of the open chart must become 8. The edit
  // is made in the main window and arrives in the other one later, hence the poll.
  await expect.poll(shown).toEqual(['张三', uid, 8]);
  // Stepping the hour doesn't change the person, and an edit of the person doesn't undo it.
  await state.evaluate(({ actions }) => actions.adjustActiveHour(1));
  await main.evaluate((id) => desk.db.updatePerson(id, { remark: '记' }), uid);
  await main.evaluate((id) => desk.db.updatePerson(id, { name: '李四' }), uid);
  await expect.poll(() => strip(float)).toEqual(['李四']);
  await expect.poll(() => float.title()).toBe('命盘 · 李四');

  await main.evaluate((id) => desk.db.deletePerson(id), uid);
  await float.getByRole('button', { name: '存' }).click();
  // The archive was empty after the deletion, so 李四 can only be there because the floating chart
  // was saved as a new person.
  await expect.poll(() => names(main)).toEqual(['李四']);
  // The list in the main window is updated, too.
  await main.locator('.workspace-empty').getByText('李四').waitFor();
  await app.quit();
});

test.each(['quit', 'kill'] as const)(
  'tabs in floating windows are in the main window after a %s',
  async (ending) => {
    const userData = folderOfTest();
    const first = await startForTest({ userData });
    let main = await first.page();
    const { uid } = await main.evaluate(() =>
      desk.db.addPerson({ name: '甲一', gender: 1, bornDate: '1984-02-04 23:30' }),
    );
    await openChart(main, { name: '甲一', uid });
    await openChart(main, { name: '乙二' });
    const closed = await tearOut(first, main, '甲一');
    await tearOut(first, main, '乙二');
    await closed.close();
    // The user closed 甲一, who is saved, so it must not come back; 乙二 was open to the end and must.
    const kept = () => readFileSync(path.join(userData, 'float-tabs.json'), 'utf8');
    // The file is written some time after the window has closed. Waiting for it also matters for
    // the kill below, which could otherwise come before the write.
    await expect.poll(kept).not.toContain('甲一');
    expect(kept()).toContain('乙二');
    const state = await appOf(main);
    // The tabs must be kept even if their pages are not drawn yet.
    await state.evaluate(async ({ store, actions }) => {
      const askTime = '2024-03-01 10:00';
      const chart = { benGua: { name: '水雷屯' }, yaoList: [] };
      const id = actions.addQimenTab({ askTime, question: '能否成交' });
      // The floating window gets the complete tab as the store holds it, not just its id.
      const tab = store.get().qimenTabs.find((each) => each.id === id);
      const floats: FloatOptions[] = [
        { floatId: 'q', payload: { type: 'chart', group: 'qimen', uid: id, title: '', tab } },
        {
          floatId: 'l',
          payload: {
            type: 'chart',
            group: 'liuyao',
            uid: 'ly-1',
            title: '',
            tab: { id: 'ly-1', name: '六爻 · 水雷屯', askTime, chart },
          },
        },
      ];
      for (const float of floats) await desk.window.createFloat(float);
      // The main window gives up its own copy, so after the restart this tab can only come from
      // the floating window.
      actions.closeQimenTab(id);
    });
    await first[ending]();

    const second = await startForTest({ userData });
    main = await second.page();
    const kinds = await (
      await appOf(main)
    ).evaluate(({ store }) => {
      const { tabs, qimenTabs, liuyaoTabs } = store.get();
      return [tabs, qimenTabs, liuyaoTabs].map((list) => list.map(({ name }) => name));
    });
    // The lists are charts, qimen and liuyao, in this order. 甲一 is missing from the first because
    // its window was closed before the end.
    expect(kinds).toEqual([['乙二'], [expect.stringContaining('能否成交')], ['六爻 · 水雷屯']]);
    await second.quit();
  },
);

// Windows doesn't allow renaming an open file.
test.skipIf(process.platform === 'win32')(
  'a missing database works again once it is put back, also after a restart',
  async () => {
    const userData = folderOfTest();
    const file = path.join(userData, '命盘.db');
    const moved = path.join(userData, '移走.db');
    // Written before the first start, this makes the application use a database at a path that the
    // test chooses.
    writeFileSync(path.join(userData, 'vdl-db.json'), JSON.stringify({ path: file }));
    const first = await startForTest({ userData });
    const { uid } = await add(await first.page(), '张三');
    await openChart(await first.page(), { name: '张三', uid });
    await first.quit();
    // The file is moved only after the quit, so the second start finds the configured path empty.
    renameSync(file, moved);

    const second = await startForTest({ userData });
    let main = await second.page();
    expect(second.boxes.asked.at(-1)?.args).toMatchObject([{ title: '数据库文件缺失' }]);
    expect(await names(main)).toEqual([]);
    // While the archive is empty, the chart counts as unsaved; afterwards it is the person's again.
    const save = main.getByRole('button', { name: '存', exact: true });
    await save.waitFor();
    renameSync(moved, file);
    await findsOther(main);
    expect(await names(main)).toEqual(['张三']);
    await save.waitFor({ state: 'detached' });
    await second.kill();

    const third = await startForTest({ userData });
    main = await third.page();
    expect(await names(main)).toEqual(['张三']);
    // A backup is copied over the open file; the next write must go into the restored file.
    copyFileSync(file, moved);
    await add(main, '李四');
    // SQLite writes new rows into the `-wal` file first. Once that is empty, 李四 is in the main
    // file, and no old log is left beside the copy that replaces it.
    await expect.poll(() => statSync(`${file}-wal`).size).toBe(0);
    copyFileSync(moved, file);
    await findsOther(main);
    await add(main, '王五');
    await third.kill();
    const fourth = await startForTest({ userData });
    // The backup held 张三 alone. 李四 was added after it was made and is gone with the replaced
    // contents; 王五 was written after the restoring and must have reached the restored file.
    expect(await names(await fourth.page())).toEqual(['张三', '王五']);
    await fourth.quit();
  },
);

// Windows doesn't allow replacing an open file.
test.skipIf(process.platform === 'win32').each([
  ['档案库', renameSync],
  ['设置', copyFileSync],
])(
  'after a backup was put in place, the question in %s deletes none of its persons',
  async (place, replace) => {
    const userData = folderOfTest();
    const [file, backup] = ['tarnel.db', '备份.db'].map((name) => path.join(userData, name));
    fileWith(file!, '测试', ['试一', '试二']);
    // Both archives are made in the same way, so the group here may have the same id as 测试 in the
    // other. A deletion that went by the id alone could then hit these persons.
    fileWith(backup!, '重要客户', ['客一', '客二']);
    const app = await startForTest({ userData });
    const main = await app.page();
    await main.getByTitle(place, { exact: true }).click();
    if (place === '设置') {
      await main.getByRole('button', { name: '管理分组 ›' }).click();
      // 测试 was added last, so its button is the last one. The question is checked for that name
      // below.
      await main.getByRole('button', { name: '删除' }).last().click();
    } else await main.getByRole('button', { name: '删除分组：测试' }).dispatchEvent('click');
    const question = main.getByRole('dialog').filter({ hasText: '不可恢复' }).last();
    await question.getByText('测试').waitFor();
    // A rename puts a different file under the name, while a copy writes new contents into the
    // file that is already open. Each of the two places is tried with one of these ways.
    replace(backup!, file!);
    // The wait begins before the click, because the window may load before a later wait could
    // notice it.
    await Promise.all([
      main.waitForEvent('load'),
      question.getByRole('button', { name: /删除|确定/ }).click(),
    ]);
    expect(await names(main)).toEqual(['客一', '客二']);
    await app.quit();
  },
);

test.skipIf(process.platform === 'win32')(
  'windows load anew for another archive and keep what was typed, but not for changed rows',
  async () => {
    const userData = folderOfTest();
    const [file, backup] = ['tarnel.db', '备份.db'].map((name) => path.join(userData, name));
    fileWith(file!, '测试', ['甲一', '乙二']);
    // The copy is made before the start, so it has the same persons with the same uids, and the
    // open charts still belong to someone after the exchange.
    copyFileSync(file!, backup!);
    const app = await startForTest({ userData });
    const main = await app.page();
    const persons = await main.evaluate(() => desk.db.listPersons());
    for (const { name, uid } of persons.toReversed()) await openChart(main, { name: name!, uid });
    const float = await tearOut(app, main, '甲一');
    /** The field of a panel, which is opened if it isn't open. */
    const fieldIn = async (page: Page, panel: '批注' | 'AI 研习') => {
      const name = panel === '批注' ? panel : '问题';
      const field = page.getByRole('textbox', { name, exact: true });
      // `isVisible` answers at once without waiting, so the chart must be drawn before the field
      // is looked for.
      await page.locator('.mp-board').waitFor();
      if (!(await field.isVisible()))
        await page.getByRole('button', { name: panel, exact: true }).click();
      return field;
    };
    // Another program writes into the open file.
    const pages = [main, float];
    // A page gets a new `timeOrigin` with every load, so equal values before and after prove that
    // neither window was loaded again.
    const started = () =>
      Promise.all(pages.map((page) => page.evaluate(() => performance.timeOrigin)));
    const before = await started();
    // The test opens the same file with a connection of its own, and closes it as soon as the row
    // is changed.
    initDbAt(file!);
    getDb().exec("update person_group set groupName = '改名' where groupName = '测试'");
    closeDb();
    await main.getByTitle('档案库', { exact: true }).click();
    await main.getByText('改名').waitFor();
    expect(await started()).toEqual(before);

    await (await appOf(main)).evaluate(({ actions }) => actions.setPage('chart'));
    await (await fieldIn(main, '批注')).fill('批注写到一半');
    // The panel is opened before the file is exchanged, so that only the typing remains to be done
    // afterwards.
    const question = await fieldIn(float, 'AI 研习');
    await question.waitFor();
    // Both waits begin before the exchange, so no load is missed, whichever window is first. They
    // are awaited only after the click that opens the archive page.
    const loaded = Promise.all(pages.map((page) => page.waitForEvent('load')));
    copyFileSync(backup!, file!);
    await question.fill('问题写到一半');
    await main.getByTitle('档案库', { exact: true }).click();
    await loaded;
    await (await appOf(main)).evaluate(({ actions }) => actions.setPage('chart'));
    const groups = await main.evaluate(() => desk.db.listGroups());
    // The name 改名 was written only into the old contents, so finding 测试 again shows that the
    // groups come from the backup.
    expect(groups.at(-1)).toMatchObject({ groupName: '测试' });
    expect(await (await fieldIn(main, '批注')).inputValue()).toBe('批注写到一半');
    expect(await (await fieldIn(float, 'AI 研习')).inputValue()).toBe('问题写到一半');
    // Loading anew must neither move a tab to the other window nor show it twice.
    expect([await strip(main), await strip(float)]).toEqual([['乙二'], ['甲一']]);
    await app.quit();
  },
);
