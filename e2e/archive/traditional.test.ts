/*
 * Checks an app whose page is shown in traditional characters while its archive also holds
 * simplified ones. Names that look alike must count as the same, a search must find either form,
 * and text that leaves the page, such as an export or a copy, must look as it does on the page.
 * The archive is filled straight through the database code before the app starts, and the setting
 * is switched on afterwards. The tests share one page, so they choose the tab they need.
 */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { addPerson } from '../../main/db/dao/persons';
import { closeDb, getDb } from '../../main/db/connection';
import { initDbAt } from '../../main/db/opening';
import { appOf } from '../harness/appState';
import { letReadClipboard } from '../harness/clipboard';
import { fillCases } from '../harness/caseData';
import { folderOfFile } from '../harness/folders';
import { app, page, startForFile } from '../harness/forFile';
import { setSetting } from '../harness/openChart';
import { tells } from '../harness/shortLived';

startForFile({
  fill(userData) {
    fillCases(userData, 5);
    // Opens the connection that getDb and addPerson use in this process. It is closed again below,
    // before the app works with the same file.
    initDbAt(path.join(userData, 'tarnel.db'));
    // An older archive may have a second category that looks the same.
    getDb().exec(
      "insert into case_category (scope, name, sortOrder) values ('zhanbu', '事業', 200)",
    );
    const born = { gender: 1, bornDate: '1990-01-05 08:30' };
    // The remark is in simplified characters, so that the export test can see it converted.
    for (const name of ['于台生', '乾洗店主']) addPerson({ ...born, name, remark: '发财' });
    closeDb();
  },
  begin: () => setSetting(page, 'app.complex', '1'),
});

const button = (name: string) => page.getByRole('button', { name, exact: true });
const dialog = () => page.getByRole('dialog');
const enter = async (name: string) => {
  await dialog().getByRole('textbox').fill(name);
  await page.keyboard.press('Enter');
};
const openLibrary = () => page.getByTitle('檔案庫', { exact: true }).click();
const chips = () => page.getByRole('group').locator('.chip').allTextContents();

test('a group or category cannot get a name that looks like that of another one', async () => {
  await openLibrary();
  await button('＋ 新建分組').click();
  await enter('客戶');
  // A group with a name already in use is refused, and the dialog stays open for another try. For
  // a category, below, the existing one is taken instead.
  await dialog().getByText('分組「客戶」已存在').waitFor();
  await enter('老客戶');
  await dialog().waitFor({ state: 'detached' });

  await page.getByRole('tab', { name: '測卦' }).click();
  await button('＋ 新建分類').click();
  await enter('財運');
  await dialog().getByText('已存在同名分類「財運」，直接複用它').waitFor();
  await button('確定').click();
  // The chip that was there is reused, so there is still one and not two that look the same.
  expect((await chips()).filter((text) => text.includes('財運'))).toHaveLength(1);
});

test('a search finds what was typed in the characters of Taiwan, and the other way round', async () => {
  await openLibrary();
  // The test before this one left the library at 測卦.
  await page.getByRole('tab', { name: '命理' }).click();
  for (const [typed, name] of [
    ['臺生', '于台生'],
    ['乾洗', '乾洗店主'],
    ['干洗', '乾洗店主'],
  ] as const) {
    await page.getByRole('searchbox').fill(typed);
    // Waits until the list has shrunk to one row; the next line then checks that it is the right
    // one.
    await expect.poll(() => page.locator('tbody > tr').count()).toBe(1);
    await page.locator('tbody > tr').getByText(name).waitFor();
  }
});

test('a question that is filled in has the characters of the page', async () => {
  await page.getByTitle('排盤（紫微斗數 / 八字命理 / 六爻 / 奇門遁甲）', { exact: true }).click();
  await button('六爻').click();
  await button('＋ 添加六爻卦盤').click();
  await button('求財財運').click();
  // The button has a short label, but the dialog gets a whole question, which must be converted as
  // well.
  expect(await dialog().getByLabel('所測何事').inputValue()).toBe('近期的財運如何？');
  await button('取消').click();

  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('study'));
  await button('⊕星曜').click();
  await page.getByRole('menuitem', { name: '天機' }).click();
  // The star's name goes into a text field, so its value has to be converted and not just the text
  // of the page.
  expect(await page.locator('.study-input').inputValue()).toBe('天機');
});

test('boxes, files and the clipboard have the characters of the page', async () => {
  // The file name is in simplified characters on purpose: the dialog must show a path as it is,
  // since a converted one would name another file.
  const file = path.join(folderOfFile(), '导出.csv');
  // Answers the save box in advance, so that no window of the system has to be operated. The box's
  // arguments are recorded and compared below.
  app.boxes.answer('saveFile', file);
  await openLibrary();
  await button('導出').click();
  await dialog().getByText(file).waitFor();
  await button('確定').click();
  expect(app.boxes.asked.at(-1)?.args).toMatchObject([
    { title: '導出全部命盤（文本格式）', filters: [{ name: 'CSV 文本' }, { name: '文本文件' }] },
  ]);
  // The heading and the remark are converted, but 于台生 keeps the characters in which the name was
  // entered. [^]* also runs across line breaks.
  expect(readFileSync(file, 'utf8')).toMatch(/姓名,性別,[^]*\n于台生,.*發財/);

  await page.getByRole('tab', { name: '測卦' }).click();
  await page.locator('tbody > tr', { hasText: '六爻' }).first().dblclick();
  await letReadClipboard(page);
  await tells(page, 'button', '已複製', () => button('複製').click());
  const copied = await page.evaluate(() => navigator.clipboard.readText());
  expect(copied).toContain('占問：這筆生意能不能成\n時間：');
});
