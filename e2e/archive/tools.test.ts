/*
 * Runs the three tools of the chart page, 反推, 紫占 and 干支反推, through their dialogs, and checks the
 * charts or years that come out. The tests share one page and run in order: the reload test
 * expects the conditions that the first test entered. The helpers look for controls inside the
 * dialog, while the tab that a tool opens is read from the app's store or from the page.
 */
import type { Locator } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { page, startForFile } from '../harness/forFile';

/**
 * A locator is looked up anew at each use, so this one serves for every dialog opened later, also
 * after a reload.
 */
let dialog: Locator;

startForFile({
  async open() {
    dialog = page.getByRole('dialog');
    await (await appOf(page)).evaluate(({ actions }) => actions.setPage('chart'));
  },
});
// Closes a dialog that a test has left open, so that the next test can reach the buttons of the
// page.
afterEach(() => page.keyboard.press('Escape'));

const openTool = (name: string) => page.getByRole('button', { name, exact: true }).click();
const press = (name: string) => dialog.getByRole('button', { name, exact: true }).click();
const field = (name: string) => dialog.getByRole('combobox', { name, exact: true });
const number = () => dialog.getByRole('textbox');
const values = (...labels: string[]) =>
  Promise.all(labels.map((label) => field(label).inputValue()));
const sihua = () => values('化禄', '化权', '化科', '化忌');
const candidates = () => dialog.getByRole('button', { name: /^农历/ });
const activeTab = async () => (await appOf(page)).evaluate(({ store }) => store.get().activeTab);

test('反推 finds the births of a chart, and opens each with the stars that were entered', async () => {
  await openTool('反推');
  await field('化禄').selectOption('廉贞');
  // Choosing the star of 化禄 fills in the other three, because the four belong to one stem; 廉贞 is
  // that of 甲.
  expect(await sihua()).toEqual(['廉贞', '破军', '武曲', '太阳']);
  const conditions = { 紫微: '午', 左辅: '辰', 文曲: '辰', 命宫天干: '丙', 命宫地支: '寅' };
  for (const [label, value] of Object.entries(conditions)) await field(label).selectOption(value);
  await press('开始反推');
  // The other conditions say nothing of the year's branch, so the search doesn't start without one
  // of these two.
  expect(await dialog.getByRole('alert').textContent()).toBe('红鸾与年支至少填写一个');

  const year = '年支(出生年份对应地支)';
  await field(year).selectOption('午');
  await field('红鸾').selectOption('卯');
  expect(await values(year)).toEqual(['']);
  await press('开始反推');
  // 红鸾 in 卯 means a year of 子, and 廉贞 with 化禄 means 甲, which gives 甲子, the year 1984.
  expect(await candidates().allTextContents()).toEqual([
    '农历 1984年1月2日 子时（0 时）',
    '农历 1984年1月16日 子时（0 时）',
    '农历 1984年1月30日 子时（0 时）',
  ]);

  for (const day of [2, 16, 30]) {
    // Opening a candidate closes the dialog, so it is opened again for days 16 and 30. Just 化禄 has
    // to be chosen again, as the other conditions are remembered.
    if (day > 2) {
      await openTool('反推');
      await field('化禄').selectOption('廉贞');
      await press('开始反推');
    }
    await dialog.getByRole('button', { name: `1月${day}日` }).click();
    await page.getByRole('tab', { name: `反推·1984-1-${day} ` }).waitFor();
    const palaces = { 午: ['紫微'], 辰: ['左辅', '文曲'], 卯: ['红鸾'], 寅: ['命宫'] };
    for (const [dizhi, names] of Object.entries(palaces)) {
      const shown = () => page.locator(`[data-dizhi=${dizhi}]`).textContent();
      // Polled, because the tab can be there before its board is drawn.
      for (const name of names) await expect.poll(shown).toContain(name);
    }
  }
});

test('after a reload 反推 has the conditions of the last run, but the first 四化', async () => {
  await page.reload();
  await openTool('反推');
  expect(await sihua()).toEqual(['天同', '天机', '文昌', '廉贞']);
  expect(await values('紫微', '左辅', '文曲', '红鸾', '命宫天干')).toEqual([...'午辰辰卯丙']);
  // 太阴 has 化科 for both 庚 and 癸; the dialog takes 庚, which comes first.
  await field('化科').selectOption('太阴');
  expect(await sihua()).toEqual(['太阳', '武曲', '太阴', '天同']);

  // No year is called 庚丑.
  await field('红鸾').selectOption('寅');
  await press('开始反推');
  await dialog.getByText('（未匹配到年份）').first().waitFor();
  expect(await candidates().first().isDisabled()).toBe(true);
});

test('紫占 casts for now, for a number or for a random time, and the charts are kept', async () => {
  // Rounded down because a chart knows its time to the minute: one cast at 10:05:40 says 10:05,
  // which would be earlier than an exact start of 10:05:39.
  const before = Math.floor(Date.now() / 60_000);
  await openTool('紫占');
  await press('当前时间 · 女');
  await dialog.waitFor({ state: 'detached' });
  const now = (await activeTab())!;
  expect([now.name, now.person.gender]).toEqual(['紫占·女', 'female']);
  const { year, month, day, hour, minute } = now.person;
  // The person's month counts from 1, that of Date from 0.
  const cast = new Date(year, month - 1, day, hour, minute).getTime() / 60_000;
  expect(cast).toBeGreaterThanOrEqual(before);
  expect(cast).toBeLessThanOrEqual(Date.now() / 60_000);

  await openTool('紫占');
  await press('输入随机数排盘');
  // Typed key by key, so that the field handles each character as it does for a user. Zeros alone
  // are not accepted as a number.
  await number().pressSequentially('0x00');
  expect(await dialog.getByRole('button', { name: '确认' }).isDisabled()).toBe(true);
  await number().fill('');
  await number().pressSequentially('9a876');
  // The letter is dropped, and so is the 6, which would be a fourth digit.
  expect(await number().inputValue()).toBe('987');
  await page.keyboard.press('Enter');
  await dialog.waitFor({ state: 'detached' });
  await openTool('紫占');
  await press('随机时间排盘');
  await dialog.waitFor({ state: 'detached' });

  const chance = (await activeTab())!;
  await page.reload();
  await page.locator('.mp-board').waitFor();
  // The random chart was cast last, so it is the active one. After the reload it must have the
  // same time and not a newly drawn one.
  expect(await activeTab()).toEqual(chance);
  for (const name of ['紫占·女', '紫占·报数', '紫占·随机']) {
    await page.getByRole('tab', { name }).waitFor();
  }
});

test('干支反推 lists the years of a stem and its branches', async () => {
  await openTool('干支反推');
  const rows = () => dialog.getByRole('listitem').allTextContents();
  // The rows depend on the current year. In 2030 this is 46, so they read 106 and 46 years old,
  // and 14 years ahead.
  const age = new Date().getFullYear() - 1984;
  expect(await rows()).toEqual(
    expect.arrayContaining([
      `1924 年甲子年 · 属鼠${age + 60} 周岁`,
      `1984 年甲子年 · 属鼠${age} 周岁`,
      `2044 年甲子年 · 属鼠未到（${60 - age} 年后）`,
    ]),
  );
  await field('天干').selectOption('乙');
  // 乙子 doesn't exist, so the branch moves on from 子 to 丑 by itself.
  expect(await values('地支')).toEqual(['丑']);
  expect((await rows()).every((row) => row.includes('乙丑年 · 属牛'))).toBe(true);
  await field('天干').selectOption('不限');
  await field('地支').selectOption('不限');
  await dialog.getByText('请至少选择天干或地支').waitFor();
});
