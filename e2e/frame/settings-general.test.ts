/*
 * Tests the general settings, the looks, the groups and the choice of a database file, often
 * across a restart. Each test gets its own data folder, and start launches an app on it. Calling
 * start again after app.quit therefore gives a new process with the same stored data. The helpers
 * read the shared page variable when they are called, so they work on the new window after a
 * restart without being made again.
 */
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { closeDb } from '../../main/db/connection';
import { addPerson } from '../../main/db/dao/persons';
import { setSetting } from '../../main/db/dao/settings';
import { initDbAt } from '../../main/db/opening';
import { type RunningApp, startForTest } from '../harness';
import { appOf } from '../harness/appState';
import { folderOfTest } from '../harness/folders';
import { openChart } from '../harness/openChart';

const BORN = '1984-02-04 23:30';
let userData: string;
let app: RunningApp;
let page: Page;

/**
 * Replaces app and page but leaves userData alone, which is what lets a test see what was kept.
 * The running app must have quit before a second call.
 */
async function start() {
  app = await startForTest({ userData });
  page = await app.page();
}
beforeEach(async () => {
  userData = folderOfTest();
  await start();
});

const openSettings = () => page.getByTitle('设置', { exact: true }).click();
const rowOf = (label: string) =>
  page.locator('.form-row').filter({ has: page.getByText(label, { exact: true }) });
/**
 * Waits until the option is checked, and fails by timeout if that does not happen. The result
 * needs no expect, but it must be awaited.
 */
const isPicked = (label: string, option: string) =>
  rowOf(label).getByRole('radio', { name: option, exact: true, checked: true }).waitFor();
const skinOf = (where: Page) => where.evaluate(() => document.documentElement.dataset['skin']);
const names = () =>
  page.evaluate(async () => (await desk.db.listPersons()).map(({ name }) => name));

test('another database file loads with its persons and skin, and 恢复默认 goes back', async () => {
  const file = path.join(userData, 'other.db');
  // The second database is filled by the test process itself, through the app's own data
  // functions. These take no file or connection, but work on the one opened last, so it has to be
  // closed before the app gets the file.
  initDbAt(file);
  addPerson({ name: '李四', gender: 1, bornDate: BORN });
  setSetting('app.skin', 'ink');
  closeDb();
  const letter = path.join(userData, 'letter.txt');
  writeFileSync(letter, '不是数据库');

  const add = (name: string) =>
    page.evaluate(([who, bornDate]) => desk.db.addPerson({ name: who, gender: 1, bornDate }), [
      name,
      BORN,
    ] as const);
  // Both charts are opened with the uid of a stored person, which ties their tabs to the first
  // database.
  for (const name of ['张三', '王五']) await openChart(page, { name, uid: (await add(name)).uid });
  await page.getByRole('tab', { name: '张三' }).click({ button: 'right' });
  const float = await app.newWindow(() =>
    page.getByRole('menuitem', { name: '弹出为独立窗口' }).click(),
  );
  const savedUids = async (where: Page) =>
    (await appOf(where)).evaluate(({ store }) => store.get().tabs.map(({ uid }) => typeof uid));
  // One of the two tabs has moved to the floating window, so one is left here.
  await expect.poll(() => savedUids(page)).toEqual(['string']);

  await openSettings();
  const choose = rowOf('命盘存储库').getByRole('button', { name: '选择库文件…' });
  // The answer for the file box must be in place before the click that opens it.
  app.boxes.answer('openFile', letter);
  await choose.click();
  await page.getByText('切换存储路径失败：该文件不是数据库，或已损坏').waitFor();
  await page.getByRole('button', { name: '确定' }).click();
  // A refused file leaves the former database in use, with its two persons.
  expect(await names()).toHaveLength(2);

  app.boxes.answer('openFile', file);
  // The wait for the reload starts before the click, since a load event that came earlier would be
  // missed.
  await Promise.all([page.waitForEvent('load'), choose.click()]);
  await page.getByText(file).waitFor();
  expect(await names()).toEqual(['李四']);
  for (const where of [page, float]) {
    // The charts stay open in both windows but lose their uid, because their persons are not in
    // the new file.
    await expect.poll(() => savedUids(where)).toEqual(['undefined']);
    await expect.poll(() => skinOf(where)).toBe('ink');
  }

  await app.quit();
  await start();
  expect([await names(), await skinOf(page)]).toEqual([['李四'], 'ink']);
  await rowOf('命盘存储库').getByRole('button', { name: '恢复默认' }).click();
  await Promise.all([
    page.waitForEvent('load'),
    page.getByRole('button', { name: '确定' }).click(),
  ]);
  await page.getByText(path.join(userData, 'tarnel.db')).waitFor();
  // The first database was only set aside, so both persons are there again.
  expect(await names()).toHaveLength(2);
});

test('a system that is switched off is no longer the default, and one stays on', async () => {
  await openSettings();
  const box = (name: string) => rowOf('排盘列表').getByRole('checkbox', { name });
  await isPicked('命理档案打开默认', '紫微盘');
  await box('紫微斗数').uncheck();
  // With 紫微 switched off, the default passes to 八字, which is still on.
  await isPicked('命理档案打开默认', '八字盘');
  await page.getByTitle('排盘（八字命理 / 六爻 / 奇门遁甲）').waitFor();
  await box('六爻').uncheck();
  await box('奇门遁甲').uncheck();
  // The last system left cannot be unchecked, so the list does not become empty.
  expect(await box('八字命理').isDisabled()).toBe(true);
  expect(await box('八字命理').isChecked()).toBe(true);
});

test('general settings apply at once and are kept after a restart', async () => {
  await openSettings();
  await rowOf('简体/繁体').getByRole('radio', { name: '繁体' }).click();
  // From here on the labels are in traditional characters, so the switches below must be looked up
  // by those names, also after the restart.
  await page.getByText('命盤存儲庫').waitFor();
  await page.getByRole('switch', { name: '日誌' }).check();
  await page.getByRole('switch', { name: '關閉二維碼' }).check();
  await app.quit();
  await start();
  await page.getByText('命盤存儲庫').waitFor();
  for (const name of ['日誌', '關閉二維碼']) {
    expect(await page.getByRole('switch', { name }).isChecked()).toBe(true);
  }
});

test('skin, font and text size reach floating windows and are kept after a restart', async () => {
  await openChart(page, { name: '张三' });
  await page.getByRole('tab', { name: '张三' }).click({ button: 'right' });
  const float = await app.newWindow(() =>
    page.getByRole('menuitem', { name: '弹出为独立窗口' }).click(),
  );
  await float.locator('.mp-board').waitFor();
  await openSettings();
  await page.getByRole('tab', { name: '外观' }).click();
  await page.getByRole('button', { name: '水墨 · 丹青' }).click();
  await page.getByRole('switch', { name: '柔和模式' }).check();
  await page.getByRole('radio', { name: '超大' }).click();
  // The fonts offered can differ from one computer to another, so the test takes the second option
  // and learns its family from the title.
  const font = page.getByRole('option').nth(1);
  await font.click();
  const family = await font.getAttribute('title');
  const look = (where: Page) =>
    where.evaluate(() => {
      const { dataset, style } = document.documentElement;
      // The property holds a list of families, and the chosen one must come first. Its quotes are
      // part of the text, hence the quotes in the expected value.
      const font = style.getPropertyValue('--font-cn').split(',')[0];
      return [dataset['skin'], dataset['soft'], style.getPropertyValue('--fs-ui'), font];
    });
  const chosen = ['ink', '1', '1.5', `"${family}"`];
  for (const where of [page, float]) await expect.poll(() => look(where)).toEqual(chosen);
  await app.quit();
  await start();
  await expect.poll(() => look(page)).toEqual(chosen);
});

test('groups are made, ordered and deleted with their persons', async () => {
  await page.evaluate(async (bornDate) => {
    for (const name of ['甲', '乙', '丙'])
      await desk.db.addPerson({ name, gender: 1, bornDate, groupId: 2 });
    // Five groups exist already, so these four bring the number to nine and leave room for just
    // one more.
    for (const name of ['六', '七', '八', '九']) await desk.db.addGroup(name);
  }, BORN);
  await openSettings();
  await page.getByRole('button', { name: '管理分组 ›' }).click();
  const dialog = page.getByRole('dialog');
  const said = () => dialog.getByRole('status').textContent();
  await dialog.getByText('共 9 个分组').waitFor();
  const create = async (name: string) => {
    await dialog.getByLabel('新分组名').fill(name);
    await page.keyboard.press('Enter');
  };
  // 33 characters are one more than allowed. Each message expected below differs from the one
  // before it, so a poll cannot pass on an old message.
  await create('十'.repeat(33));
  await expect.poll(said).toBe('分组名称不能超过 32 字');
  await create('家人');
  await expect.poll(said).toBe('分组「家人」已存在');
  // The spaces are cut off before the group is stored, and this tenth group fills the list.
  await create(' 十 ');
  await expect.poll(said).toBe('已新建分组「十」');
  await create('十一');
  await expect.poll(said).toBe('最多创建 10 个分组（当前 10 个）');

  const listed = () => dialog.locator('.managed-name').allTextContents();
  await dialog.getByRole('button', { name: '上移：客户' }).press('Enter');
  // 客户 was third and is now second; the next press makes it first.
  await expect.poll(listed).toEqual('家人 客户 朋友 案例 名人 六 七 八 九 十'.split(' '));
  // The focus stays on the button, so that it can be pressed again.
  await dialog.locator('button:focus:enabled').press('Enter');
  await expect.poll(listed).toEqual('客户 家人 朋友 案例 名人 六 七 八 九 十'.split(' '));
  const line = dialog.getByRole('listitem').filter({ hasText: '朋友' });
  // The second click of the double click must not confirm the deletion.
  await line.getByRole('button', { name: '删除' }).dblclick();
  await page.getByText('分组「朋友」下有 3 个档案').waitFor();
  // If a person is added meanwhile, the question is asked again.
  await page.evaluate(async () => {
    const { id } = (await desk.db.listGroups()).find(({ groupName }) => groupName === '朋友')!;
    await desk.db.addPerson({ name: '新', gender: 1, bornDate: '1990-01-05 08:30', groupId: id });
  });
  // This confirms a deletion of three persons, but there are now four. Nothing is deleted until
  // the new number has been confirmed as well.
  await page.getByRole('button', { name: '确定', exact: true }).click();
  await page.getByText('分组「朋友」下有 4 个档案').waitFor();
  await page.getByRole('button', { name: '确定', exact: true }).click();
  await expect.poll(said).toBe('已删除分组「朋友」（含 4 个档案）');
  // No person is left under 未分组 either, so the persons went with their group instead of losing it.
  await dialog.getByText('共 9 个分组 · 未分组 0 个 · 档案合计 0 个').waitFor();

  // Escape closes the dialog, even while a name is being changed.
  await dialog.getByRole('button', { name: '改名' }).first().click();
  await dialog.getByLabel('分组名', { exact: true }).press('Escape');
  await dialog.waitFor({ state: 'detached' });
});

test('a link from another page opens its section of the settings only once', async () => {
  const state = await appOf(page);
  const ask = (section: number) =>
    state.evaluate(({ actions }, wanted) => {
      // The section is set before the page, so it is already known when the settings appear.
      actions.setSettingsSection(wanted);
      actions.setPage('settings');
    }, section);
  const shown = (name: string) => page.getByRole('tab', { name, exact: true, selected: true });
  for (const section of [11, 2]) {
    await ask(section);
    await shown(section === 2 ? '八字' : 'AI 通道').waitFor();
  }
  await page.getByTitle('首页').click();
  await openSettings();
  // The settings open at 通用 and not at 八字, so the section asked for last was used up by its first
  // visit.
  await shown('通用').waitFor();
});
