/*
 * Checks the board of the eight characters in one application that the tests of the file share:
 * relation lines, luck columns, settings, the archive and the passing of time. The helpers read
 * table rows by their header and luck cells by their pressed state, so the tests compare what is
 * on screen. Settings and the clock outlast a test, which is why tests put them back and the one
 * that replaces the clock runs last.
 */
import { expect, test } from 'vitest';
import type { PersonInput } from '../../renderer/src/birth/types';
import { appOf } from '../harness/appState';
import { page, startForFile } from '../harness/forFile';
import { openChart, setSetting } from '../harness/openChart';

startForFile();

const born = { year: 2000, month: 1, day: 7 };
const open = (more: Partial<PersonInput>) =>
  openChart(page, { shushu: 'char8', born: { ...born, ...more } });

const rowOf = (title: string) =>
  page.getByRole('row').filter({ has: page.getByRole('rowheader', { name: title }) });
/**
 * The cells come in column order: 0 to 3 are year, month, day and hour of the birth, and from 4 on
 * decade, year and month of the luck.
 */
const cellsOf = (title: string) => rowOf(title).getByRole('cell').allTextContents();
/**
 * One cell is pressed in each of the three rows of luck, in the order decade, year, month.
 */
const picked = () => page.locator('.luck-cell[aria-pressed="true"]').allTextContents();

test('pointing at a stem fades the lines that do not touch it', async () => {
  // 乙巳 丙戌 辛亥 丙申
  await open({ year: 1965, month: 10, day: 24, hour: 16, minute: 0 });
  await page.locator('.rel-line').first().waitFor();
  // Several lines can bear the same title, so duplicates are dropped and the order of the first
  // occurrence is kept.
  const titlesOf = (lines: string) =>
    page
      .locator(`${lines} title`)
      .evaluateAll((titles) => [...new Set(titles.map((title) => title.textContent))]);
  expect(await titlesOf('.rel-line')).toEqual(
    expect.arrayContaining(['巳申六合', '巳申相刑', '巳申相破']),
  );
  expect(await titlesOf('.rel-faded')).toEqual([]);

  // The day stem is 辛. It meets 乙 of the year, 丙 of the month and of the hour, and its own branch
  // 亥; 丙 on both sides gives the two titles 丙辛 and 辛丙. A relation between branches such as 巳申六合
  // has to fade.
  await page.locator('.rel-node', { hasText: '日柱天干' }).hover();
  await expect
    .poll(() => titlesOf('.rel-line:not(.rel-faded)'))
    .toEqual([
      '金克木（辛克乙）',
      '丙辛天干五合',
      '火克金（丙克辛）',
      '辛丙天干五合',
      '辛亥：干生支（金生水）',
    ]);
  await page.mouse.move(0, 0);
  await page.waitForFunction(() => !document.querySelector('.rel-faded'));
});

test('picks fill the luck columns, and one click leads back to today', async () => {
  await open({});
  const today = await picked();
  expect(today).toHaveLength(3);

  // Picking a decade also selects its first year and the first month of that year, so 2030 appears
  // twice, followed by 立春.
  await page.getByRole('button', { name: '32岁 2030' }).click();
  expect(await picked()).toEqual([
    expect.stringContaining('32岁 2030'),
    expect.stringContaining('32岁 2030'),
    expect.stringContaining('立春'),
  ]);
  // Four steps back from 丁丑 are 丙子, 乙亥, 甲戌 and 癸酉, with the ages 2, 12, 22 and 32, so the decade
  // from 32 on is 癸酉.
  await page.getByRole('button', { name: '清明' }).click();
  // 大运 from 丁丑 backwards, 2030 庚戌, its third month 庚辰
  expect((await cellsOf('天干')).slice(4)).toEqual(['癸', '庚', '庚']);
  expect((await cellsOf('地支')).slice(4)).toEqual(['酉', '戌', '辰']);
  const state = await appOf(page);
  // Leaving the chart page and coming back must not lose the picks.
  await state.evaluate(({ actions }) => actions.setPage('home'));
  await page.getByRole('heading', { name: '首页' }).waitFor();
  await state.evaluate(({ actions }) => actions.setPage('chart'));
  await rowOf('地支').waitFor();
  expect((await cellsOf('地支')).slice(4)).toEqual(['酉', '戌', '辰']);

  await page.getByRole('button', { name: '回到今天' }).click();
  expect(await picked()).toEqual(today);
  // 回到今天 means the current date, not the one on which the chart was opened.
  await page.clock.setFixedTime('2030-04-10T12:00');
  await page.getByRole('button', { name: '回到今天' }).click();
  expect(await picked()).toEqual([
    expect.stringContaining('32岁 2030'),
    expect.stringContaining('32岁 2030'),
    expect.stringContaining('清明'),
  ]);
  // The later tests use the same page, so its date returns to the real one.
  await page.clock.setSystemTime(Date.now());
});

test('the day pillar of a birth at 23:30 follows its setting at once', async () => {
  await open({});
  // The cells are read right after the setting changes, without polling, because the test demands
  // an immediate effect.
  const dayAfter = async (value: string) => {
    await setSetting(page, 'mingpan.bazi.splitzi', value);
    return [(await cellsOf('天干'))[2], (await cellsOf('地支'))[2]].join('');
  };
  // 7 January 2000 is a 甲子 day. If 23:30 counts as the next day, the pillar is 乙丑. Ending with
  // false also leaves the rule on which the next test relies for its 戊辰.
  expect([await dayAfter('true'), await dayAfter('false')]).toEqual(['乙丑', '甲子']);
});

test('the archive stores the eight characters that the chart shows, by clock time', async () => {
  const uid = await page.evaluate(async () => {
    const person = await desk.db.addPerson({
      groupId: null,
      name: '王五',
      gender: 1,
      bornDate: '1984-02-04 23:30',
      city: '新疆乌鲁木齐',
      longitude: 87.617,
    });
    return person.uid;
  });
  // Solar time at this longitude is about 130 minutes behind the clock, (120 − 87.617) × 4, which
  // would turn 23:30 into the hour 亥. The expected 壬子 therefore proves that clock time is used.
  const place = { cityName: '新疆乌鲁木齐', longitude: 87.617 };
  await openChart(page, { name: '王五', uid, shushu: 'char8', born: place });
  await page.getByText('按钟表时间').waitFor();
  const [stems, branches] = [await cellsOf('天干'), await cellsOf('地支')];
  const shown = stems.slice(0, 4).map((stem, i) => `${stem}${branches[i]}`);
  expect(shown.join('')).toBe('甲子丙寅戊辰壬子');
  const stored = () => page.evaluate(async (id) => (await desk.db.getPerson(id))?.bazi, uid);
  await expect.poll(stored).toBe(shown.join(''));

  // The current year stays selected when the direction of the luck changes.
  const [, thisYear] = await picked();
  // 甲 is a yang year, so the luck runs forwards for gender 1 and backwards for 0. The decades
  // change with it, hence only the year is compared.
  await page.evaluate((id) => desk.db.updatePerson(id, { gender: 0 }), uid);
  await page.getByText('逆排').waitFor();
  expect((await picked())[1]).toBe(thisYear);

  // A new rule changes the stored characters at once, although the chart is not on screen.
  await page.getByRole('button', { name: '设置', exact: true }).click();
  await page.getByRole('tab', { name: '八字', exact: true }).click();
  await page.getByText('视为次日').click();
  // With the next day, 戊辰 becomes 己巳, and the stem of the hour follows the stem of the day: 壬子
  // becomes 甲子.
  await expect.poll(stored).toBe('甲子丙寅己巳甲子');
  await page.getByText('视为当日').click();
  await expect.poll(stored).toBe(shown.join(''));
});

test('a birth date that does not exist is explained, and other tabs still work', async () => {
  // The leap month of 1990 was the fifth, so a leap sixth month doesn't exist.
  await open({ year: 1990, month: 6, day: 1, dateType: 'lunar', isLeap: true });
  await page.getByText('历法中没有这个出生时间').waitFor();
  await open({});
  expect(await cellsOf('主星')).toContain('比肩');
});

// This test comes last, because the page keeps the replaced clock.
test('open boards follow the calendar, and a luck that was picked stays selected', async () => {
  const day = 24 * 3_600_000;
  await page.clock.install({ time: '2027-02-03T22:00' });
  // Timers that were started before would still follow the real clock.
  await page.reload();
  await open({});
  await rowOf('地支').waitFor();
  expect((await picked()).slice(1)).toEqual([
    expect.stringContaining('28岁 2026'),
    expect.stringContaining('小寒'),
  ]);
  // Six hours after 22:00 it is 04:00 on 4 February, so both the year and the month have to move
  // on without a click.
  await page.clock.fastForward(day / 4);
  await expect
    .poll(async () => (await picked()).slice(1))
    .toEqual([expect.stringContaining('29岁 2027'), expect.stringContaining('立春')]);
  await page.getByRole('button', { name: '32岁 2030' }).click();
  const chosen = await picked();
  // This leads into February 2028, where the age is 2028 − 1999 + 1 = 30. Waiting for that text
  // proves that the board has followed the clock before the picks are compared.
  await page.clock.fastForward(366 * day);
  await page.getByText('年龄 30岁').waitFor();
  expect(await picked()).toEqual(chosen);

  await openChart(page);
  const decade = () => page.locator('.mp-age-now').textContent();
  const before = await decade();
  // Ten years have at most 3,653 days, so 3,660 reach another decade from wherever in the current
  // one the clock stands.
  await page.clock.fastForward(3660 * day);
  await expect.poll(decade).not.toBe(before);
});
