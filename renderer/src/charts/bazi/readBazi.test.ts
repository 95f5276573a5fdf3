/*
 * Reads charts of invented births with `readBazi` and compares pillars, luck and ages with
 * expected values. The luck tests pass the chart's `ec` and `yun` on to `luckOf`, with the chart's
 * own `current` or with fixed picks. Indexes mean something only within the lists of the `yun`
 * they were made for, so a pick crosses to another birth through `monthOfPicks` and
 * `picksOfMonth`. Where a result depends on today, the day is passed in as `now`.
 */
import { describe, expect, test } from 'vitest';
import type { PersonInput } from '../../birth/types';
import { luckOf, monthOfPicks, picksOfMonth } from './luck';
import { readBazi } from './readBazi';

/**
 * Splits at every character that is not a digit, so '2000-01-07 23:30' gives 2000, 1, 7, 23, 30,
 * and an absent part becomes 0. `more` is spread last and can replace the solar default.
 */
const born = (text: string, more: Partial<PersonInput> = {}): PersonInput => {
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = text.split(/\D/).map(Number);
  return { name: '', gender: 'male', year, month, day, hour, minute, dateType: 'solar', ...more };
};
const pillars = (columns: readonly { gan: string; zhi: string }[]) =>
  columns.map(({ gan, zhi }) => gan + zhi).join(' ');

// 2000-01-07 is a day 甲子, a day and a half after 小寒.
const LATE_ZI = born('2000-01-07 23:30');

// Luck runs backward for a man born in a yin year such as 己卯, so it counts from the birth back to
// 小寒. Three days stand for a year: a day and a half gives about half a year, hence a start in
// July. The setting moves the day and hour pillars and also this start.
test.each([
  ['false', '己卯 丁丑 甲子 甲子', '2000-07-20'],
  ['true', '己卯 丁丑 乙丑 丙子', '2000-07-07'],
])('a birth at 23:30 with splitzi "%s"', (splitzi, expected, startDate) => {
  const chart = readBazi(LATE_ZI, { 'mingpan.bazi.splitzi': splitzi });
  expect(pillars(chart.pillarCols)).toBe(expected);
  expect([chart.startSolar.toYmd(), chart.yun.isForward()]).toEqual([startDate, false]);
});

test.each([
  // The day keeps its own 子 hour; the next day's would be 丙子, 涧下水 and 申酉.
  ['at 23:30', LATE_ZI, 3, '甲子 海中金 戌亥'],
  // The year 甲午 has begun by the lunar calendar, but 立春 is three days off.
  ['before 立春', born('2014-02-01 12:00'), 0, '癸巳 长流水 午未'],
])('纳音 and 空亡 belong to the pillar shown, %s', (_, person, at, expected) => {
  // Empty settings give the same hour pillar, 甲子, as splitzi "false" above.
  const column = readBazi(person, {}).pillarCols[at];
  expect(`${column?.gan}${column?.zhi} ${column?.naYin} ${column?.xunKong}`).toBe(expected);
});

test('a column lists colours and ten gods in the order of its hidden stems', () => {
  const [, month, day] = readBazi(LATE_ZI, {}).pillarCols;
  // The three lists run parallel: 己 is earth and 正财, 癸 water and 正印, 辛 metal and 正官, each seen
  // from the day stem 甲.
  expect(month).toEqual({
    key: 'month',
    header: '月柱',
    tenGod: '伤官',
    gan: '丁',
    zhi: '丑',
    ganColor: 'var(--wuxing-huo)',
    zhiColor: 'var(--wuxing-tu)',
    hidden: ['己', '癸', '辛'],
    hiddenColors: ['var(--wuxing-tu)', 'var(--wuxing-shui)', 'var(--wuxing-jin)'],
    zhiTenGods: ['正财', '正印', '正官'],
    xingYun: '冠带',
    ziZuo: '墓',
    xunKong: '申酉',
    naYin: '涧下水',
  });
  expect(day).toMatchObject({ tenGod: '比肩', hidden: ['癸'], xingYun: '沐浴', naYin: '海中金' });
});

describe('luck', () => {
  // 节 by the almanac: 立春 2026-02-04, 惊蛰 03-05, 小暑 07-07, 大雪 12-07, 小寒 2027-01-05; 立秋
  // 2025-08-07. The lunar new year of 2026 fell on 17 February.
  test.each([
    ['the day before 立春', '2026-02-03', '甲戌 乙巳 己丑', '27岁'],
    ['立春, before the lunar new year', '2026-02-04', '甲戌 丙午 庚寅', '28岁'],
    ['the day before 惊蛰, in the first lunar month', '2026-03-04', '甲戌 丙午 庚寅', '28岁'],
    ['惊蛰', '2026-03-05', '甲戌 丙午 辛卯', '28岁'],
    ['the fifth lunar month, after 小暑', '2026-07-10', '甲戌 丙午 乙未', '28岁'],
    ['a leap month', '2025-08-06', '甲戌 乙巳 癸未', '27岁'],
    ['the same leap month, after 立秋', '2025-08-07', '甲戌 乙巳 甲申', '27岁'],
    ['the day before 小寒', '2027-01-04', '甲戌 丙午 庚子', '28岁'],
    ['小寒', '2027-01-05', '甲戌 丙午 辛丑', '28岁'],
    ['the last year of the last decade', '2089-07-15', '戊辰 己酉 辛未', '91岁'],
  ])('is the current one on %s', (_, today, expected, age) => {
    // A date and time without an offset is read as local time, so the day is the same in every
    // time zone.
    const chart = readBazi(LATE_ZI, {}, new Date(`${today}T09:00:00`));
    const { columns, years } = luckOf(chart.ec, chart.yun, chart.current);
    expect(pillars(columns)).toBe(expected);
    // The age is reached in two ways, by `ageOn` and by the strip of years, and both must agree.
    // The birth belongs to the lunar year 1999, so 2026 gives 2026 − 1999 + 1 = 28, and the day
    // before 立春 still gives 27.
    expect([chart.age, years[chart.current.lnIdx]?.texts[0]]).toEqual([age, age]);
  });

  // 小运 holds 1999 and nine decades follow from 2000, so the list ends in 2089. The age does not
  // depend on that list: 2150 − 1999 + 1 = 152.
  test('after the last decade its last year stays, while the age goes on', () => {
    const { yun, current, age } = readBazi(LATE_ZI, {}, new Date('2150-07-15T09:00:00'));
    const year = yun.getDaYunList()[current.dyIdx]?.getLiuNianList()[current.lnIdx];
    expect([year?.getYear(), age]).toEqual([2089, '152岁']);
  });

  test.each([
    ['in another year', '2084-05-20 10:00', '2084', '立夏'],
    ['later this year', '2026-12-20 10:00', '2026', '大雪'],
    // Lunar new year on 31 January, 立春 on 3 February.
    ['after the lunar new year and before 立春', '2033-02-01 10:00', '2033', '立春'],
  ])('a future birth, %s, starts with its own year', (_, birth, year, jie) => {
    // Today lies before each of these births, so `readBazi` looks up the birth itself and shows a
    // dash for the age. In the last row no 流年 has begun yet, and both indexes fall back to 0.
    const { ec, yun, current, age } = readBazi(born(birth), {}, new Date('2026-01-10T12:00:00'));
    const { years, months } = luckOf(ec, yun, current);
    expect([years[current.lnIdx]?.texts, months[current.lyIdx]?.texts[0], age]).toEqual([
      ['1岁', year],
      jie,
      '—',
    ]);
  });

  test('the strips show ages, years and the terms that open the months', () => {
    const { ec, yun, decades } = readBazi(LATE_ZI, {});
    expect(decades.slice(0, 2).map((cell) => cell.texts)).toEqual([
      ['小运', '1999'],
      ['2岁', '2000'],
    ]);
    // Decade 1 starts in 2000, so decade 3 starts in 2020 and its entry 6 is 2026.
    const { years, months } = luckOf(ec, yun, { dyIdx: 3, lnIdx: 6, lyIdx: 0 });
    expect(years[6]).toEqual({
      texts: ['28岁', '2026'],
      signs: [
        { name: '丙', color: 'var(--wuxing-huo)', god: '食' },
        { name: '午', color: 'var(--wuxing-huo)', god: '伤' },
      ],
    });
    // The twelfth month opens with 小寒 of the following January, though it belongs to the flowing
    // year 2026.
    expect([months[0], months[11]].map((cell) => cell?.texts)).toEqual([
      ['立春', '2/4'],
      ['小寒', '1/5'],
    ]);
  });

  test.each([
    ['another decade', '1998-12-02 10:00', 2023],
    ['小运', '2020-01-02 10:00', 2023],
    ['no decade at all', '2024-06-02 10:00', undefined],
  ])('a picked year stays when the birth is corrected, in %s', (_, corrected, year) => {
    const { yun } = readBazi(LATE_ZI, {});
    // Entry 3 of the decade from 2020 is 2023. Only the year and month are kept, since the same
    // indexes would mean other years for another birth.
    const picked = monthOfPicks(yun, { dyIdx: 3, lnIdx: 3, lyIdx: 5 });
    expect(picked).toEqual({ year: 2023, month: 5 });
    const other = readBazi(born(corrected), {}).yun;
    const picks = picksOfMonth(other, picked);
    const found = picks && other.getDaYunList()[picks.dyIdx]?.getLiuNianList()[picks.lnIdx];
    // `year && 5` expects the month only where the year was found; otherwise both values are
    // undefined.
    expect([found?.getYear(), picks?.lyIdx]).toEqual([year, year && 5]);
  });

  test('a pick beyond its list shows the first entry', () => {
    const { ec, yun } = readBazi(LATE_ZI, {});
    // 小运 has just the year 1999 here, so index 7 falls back to 己卯, and the months are those of
    // that year.
    const { columns } = luckOf(ec, yun, { dyIdx: 0, lnIdx: 7, lyIdx: 0 });
    expect(pillars(columns)).toBe('丁丑 己卯 丙寅');
  });

  test('where luck starts in the year of birth, no year comes before it', () => {
    // Three hours before 立秋
    const { ec, yun } = readBazi(born('2000-08-07 10:00'), {});
    // Luck starts within the year of birth, so 小运 has no years: the columns of year and month stay
    // empty, and the pick turns into a null year that must lead back to the same indexes.
    const first = { dyIdx: 0, lnIdx: 0, lyIdx: 0 };
    const { columns } = luckOf(ec, yun, first);
    expect(columns.map((column) => column.gan !== '')).toEqual([true, false, false]);
    expect(picksOfMonth(yun, monthOfPicks(yun, first))).toEqual(first);
  });

  test('a year in which a reform left out a lunar month has all its flowing months', () => {
    const { ec, yun } = readBazi(born('0200-05-05 10:00'), {});
    // Entry 7 of a decade that starts in 230 is the year 237.
    const { years, months } = luckOf(ec, yun, { dyIdx: 4, lnIdx: 7, lyIdx: 0 });
    expect([years[7]?.texts[1], months.length]).toEqual(['237', 12]);
  });
});

// The first two births are lunar dates, the others solar. A plain `Date` would roll 30 February
// 1984 over to 1 March, so the refusal has to come from the calendar.
test.each([
  [
    'a leap month that the year lacks',
    born('1990-06-01 10:00', { dateType: 'lunar', isLeap: true }),
  ],
  ['a thirtieth day of a short month', born('1990-01-31 10:00', { dateType: 'lunar' })],
  ['30 February', born('1984-02-30 10:00')],
  ['a day lost in the reform of 1582', born('1582-10-10 10:00')],
])('%s is refused', (_, person) => {
  expect(() => readBazi(person, {})).toThrow();
});
