/*
 * Changes calculation rules in the settings and looks at their effect on charts and boards. The
 * helpers go back and forth: open and pick work in the settings, while placesOf, center and
 * starWith first switch to the chart page and then read the rendered cells. A test therefore has
 * to open the settings again after each look at a chart. The expected branches and stars follow
 * from the birth data, so changing a birth means working them out again.
 */
import { expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { page, restart, startForFile } from '../harness/forFile';
import { openChart } from '../harness/openChart';

startForFile();

const tab = (name: string) => page.getByRole('tab', { name, exact: true });
/** Opens a section of the settings and one of its tabs. */
async function open(section: string, part?: string) {
  await page.getByTitle('设置', { exact: true }).click();
  await tab(section).click();
  // The search is limited to the panel, since a tab outside it may have the same name.
  if (part) await page.getByRole('tabpanel').getByRole('tab', { name: part, exact: true }).click();
}
const pick = (row: string, value: string) =>
  page.getByRole('radiogroup', { name: row }).getByRole('radio', { name: value }).click();
const chart = async () => (await appOf(page)).evaluate(({ actions }) => actions.setPage('chart'));
/** The branches of the palaces that contain this text. */
async function placesOf(text: string): Promise<string> {
  await chart();
  // Reading all cells at once does not wait for them, so the twelfth palace has to be there first.
  // Otherwise a half-drawn board could give too few branches.
  await page.locator('[data-dizhi]').nth(11).waitFor();
  const places = page.locator('[data-dizhi]').filter({ hasText: text });
  const branches = await places.evaluateAll((cells) =>
    cells.map((cell) => (cell as HTMLElement).dataset['dizhi']),
  );
  // The branches come in document order, and the result is empty if no palace has the text.
  return branches.join('');
}
const center = async () => {
  await chart();
  return page.locator('.mp-center-data').textContent();
};
/** The star with this transformation of the birth year. */
async function starWith(hua: string): Promise<string | undefined> {
  await chart();
  const mark = page.locator('.mp-hua-year', { hasText: hua });
  return mark.evaluate((cell) => {
    const stars = cell.parentElement!.querySelectorAll<HTMLElement>('[data-star]');
    // Grid columns count from 1 and the list from 0, so a mark in column 2 belongs to stars[1]. A
    // mark without a column gives index -1 and thus undefined.
    return stars[Number((cell as HTMLElement).style.gridColumnStart) - 1]?.dataset['star'];
  });
}

test('changed rules for 子时 and leap months apply to open charts', async () => {
  const born = { year: 1990, month: 5, day: 10, hour: 23, minute: 30 };
  await openChart(page, { name: '晚子', born });
  expect(await placesOf('紫微')).toBe('卯');
  await open('紫微');
  await pick('晚子时(23-24点)', '视为当日');
  expect(await placesOf('紫微')).toBe('巳');
  // 10 May 1990 is itself the sixteenth of the fourth lunar month, so the late hour no longer
  // moves the birth to the seventeenth.
  expect(await center()).toContain('四月十六');

  await openChart(page, { name: '晚子', born, shushu: 'char8' });
  const hasDay = (pillar: string) =>
    page.locator('.bazi-panel').getByText(pillar).first().waitFor({ state: 'attached' });
  // The two systems start from opposite rules: 乙亥 is the pillar of 10 May itself, and 丙子 that of
  // the day after.
  await hasDay('乙亥');
  await open('八字');
  await pick('早晚子时', '视为次日');
  await chart();
  await hasDay('丙子');

  const leap = { year: 2020, month: 4, day: 20, hour: 0, minute: 0, isLeap: true };
  await openChart(page, { name: '闰月', born: { ...leap, dateType: 'lunar' } });
  // For a birth in the hour 子, 命宫 stands in 寅 for the first month and moves on by one each month.
  // 午 thus means that the leap month counted as the fifth, and 巳 below that it counts as the
  // fourth.
  expect(await placesOf('命宫')).toBe('午');
  await open('紫微');
  await pick('闰月', '视为当月');
  expect(await placesOf('命宫')).toBe('巳');
});

test('schools and 庙旺 change the open chart, and unsaved edits survive a restart', async () => {
  const born = { year: 1984, month: 1, day: 10, hour: 0, minute: 0, dateType: 'lunar' } as const;
  await openChart(page, { name: '甲子', born });
  // The third character of a school stands for the star that gets 科 in a 甲 year, which 1984 is.
  for (const [school, star] of [
    ['廉破曲阳', '文曲'],
    ['廉破武阳', '武曲'],
  ] as const) {
    await open('紫微', '四化星');
    await pick('甲干', school);
    expect(await starWith('科')).toBe(star);
  }
  await open('紫微', '星曜');
  await pick('天马星', '全部');
  // The year branch 子 puts 天马 in 寅, and the first month, itself 寅, puts it in 申.
  expect(await placesOf('天马')).toBe('申寅');

  const cell = () => page.getByLabel('紫微巳');
  const status = () => page.getByRole('tabpanel').getByRole('status');
  await open('紫微', '庙旺');
  expect(await cell().inputValue()).toBe('旺');
  await cell().selectOption('陷');
  // The app may be restarted only once the edit has been noticed, or there might be nothing to
  // restore.
  await status().getByText('有未保存的修改').waitFor();
  await restart();
  await tab('紫微').click();
  await tab('庙旺').click();
  await status().getByText('已恢复上次未保存的修改').waitFor();

  const shown = async () => {
    await chart();
    // The settings have a tab with the same name.
    await page.locator('.mp-board').waitFor();
    await tab('三合').click();
    const column = page.locator('[data-dizhi=巳] .mp-star-column', { hasText: '紫微' });
    // What is left beside the star's name is its brightness: 紫微陷 gives 陷, and a star without
    // brightness gives an empty string.
    return (await column.textContent())?.replace('紫微', '');
  };
  for (const brightness of ['陷', '']) {
    await open('紫微', '庙旺');
    await cell().selectOption(brightness);
    await page.getByRole('button', { name: '保存修改' }).click();
    await expect.poll(() => status().textContent()).toBe('保存成功，已实时生效');
    expect(await shown()).toBe(brightness);
  }
  await open('紫微', '庙旺');
  await page.getByRole('button', { name: '恢复默认' }).click();
  await expect.poll(() => status().textContent()).toBe('已恢复默认庙旺表');
  // 旺 is back without a click on 保存修改, so the reset takes effect by itself.
  expect(await shown()).toBe('旺');
});

test('茅山法 shows a warning and applies to new boards, but not to open ones', async () => {
  const state = await appOf(page);
  const cast = () =>
    state.evaluate(({ actions, store }) => {
      const id = actions.addQimenTab({ askTime: '2024-03-01 10:00' });
      return store.get().qimenTabs.find((qimen) => qimen.id === id)?.config.juMethod;
    });
  expect(await cast()).toBe('CHAIBU');
  await open('奇门');
  await page.getByLabel('时家预设取局').selectOption('茅山');
  await page.getByText('茅山法按「距交节的日历日数」').waitFor();
  expect(await cast()).toBe('MAOSHAN');
  const methods = () =>
    state.evaluate(({ store }) => store.get().qimenTabs.map(({ config }) => config.juMethod));
  // The first board keeps the method it was cast with. The list is compared as a whole, so no
  // other qimen board may be open when the test starts.
  expect(await methods()).toEqual(['CHAIBU', 'MAOSHAN']);
});
