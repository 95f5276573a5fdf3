/*
 * Runs real births through `buildChart` and `applyChartLayer` and compares the plain chart data
 * with known values. The first tests cover the natal chart and the flowing layers, the next ones
 * the settings for transformations and brightness. The last group covers the centre: lunar date,
 * pillars, true solar time and the reasons for a difference. Most tests share the birth `jia`, so
 * their ages and years can be counted from 1984.
 */
import { CharType } from '@vondrel/engine';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { applyChartLayer, buildChart } from './arrange';
import type { PersonInput } from '../../birth/types';
import { type ChartData, DEFAULT_LAYER, type MiaoWangMap } from './types';
import type { Settings } from '../../settings/types';

/**
 * A man born at noon on 2000-01-01 by the solar calendar, without a longitude; each test overrides
 * only what matters to it.
 */
const born = (birth: Partial<PersonInput>): PersonInput => ({
  name: '',
  gender: 'male',
  dateType: 'solar',
  year: 2000,
  month: 1,
  day: 1,
  hour: 12,
  minute: 0,
  ...birth,
});

// 甲子 year, 命宫 丙寅, 火六局.
const jia = born({ dateType: 'lunar', year: 1984, month: 1, day: 10, hour: 0 });

// Keeps `console.log` output out of the test report.
beforeAll(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
});
afterAll(() => {
  vi.restoreAllMocks();
});

const palaceAt = (chart: ChartData, dizhi: string) =>
  chart.palaces.find((palace) => palace.dizhi === dizhi)!;

/**
 * Searches every star, not just the fourteen main ones, because `mainStars` holds them all; 文曲 is
 * found this way.
 */
const starOf = (chart: ChartData, name: string) =>
  chart.palaces.flatMap((palace) => palace.mainStars).find((star) => star.name === name);

test('a natal chart', () => {
  const chart = buildChart(jia, CharType.SANHE, {});
  expect(chart.palaces.map((palace) => palace.dizhi).join('')).toBe('子丑寅卯辰巳午未申酉戌亥');
  // In a 甲 year the stems start with 丙 at 寅 and run on to 乙 at 亥, then 丙 at 子 and 丁 at 丑. Listed
  // from 子, 丙丁 therefore comes twice.
  expect(chart.palaces.map((palace) => palace.ganzhi.charAt(0)).join('')).toBe(
    '丙丁丙丁戊己庚辛壬癸甲乙',
  );
  // 火六局 starts the first decade at 6. Age 1 is 1984, a 子 year, so 寅 comes at 3 and then every 12
  // years.
  expect(palaceAt(chart, '寅')).toMatchObject({
    name: '命宫',
    ming: true,
    gridCol: 1,
    gridRow: 4,
    ageRange: '6-15',
    liunianAges: [3, 15, 27, 39, 51],
  });
  expect(chart.daxian).toHaveLength(12);
  // `idx` counts from 1, so the entry at index 1 has 2. Age 16 falls in 1984 + 15 = 1999, the
  // first of its ten years.
  expect(chart.daxian[1]).toEqual({
    idx: 2,
    age: '16-25',
    ganzhi: '丁卯',
    name: '父母',
    dizhi: '卯',
    years: [1999, 2000, 2001, 2002, 2003, 2004, 2005, 2006, 2007, 2008],
  });
  // Ages 1 to 5, before the first decade begins at 6.
  expect(chart.tongXianYears).toEqual([1984, 1985, 1986, 1987, 1988]);
  expect(chart.center).toMatchObject({ name: '未命名', typeDesc: '阳男', localTimeDate: '' });
  // 甲: 廉贞禄 破军权 武曲科 太阳忌
  expect(['廉贞', '破军', '武曲', '太阳'].map((name) => starOf(chart, name)?.hua)).toEqual([
    'lu',
    'quan',
    'ke',
    'ji',
  ]);
  // `structuredClone` throws on functions, so this fails if a method of the engine slips into the
  // data.
  expect(() => structuredClone(chart)).not.toThrow();
});

test('a flowing year', () => {
  const layer = { ...DEFAULT_LAYER, layer: 'liunian', daxianIdx: 0, liunianYear: 1990 } as const;
  const chart = applyChartLayer(buildChart(jia, CharType.SANHE, {}), layer);
  // Decade 0 covers ages 6 to 15, or 1989 to 1998. 1989 is a 巳 year and takes age 6.
  expect(palaceAt(chart, '巳')).toMatchObject({ palaceShowYear: 1989, palaceShowAge: 6 });
  // Ten years fill ten of the twelve branches. 卯 would be 1999, which is past the decade, so it
  // shows neither year nor age.
  expect(palaceAt(chart, '卯')).toMatchObject({ palaceShowYear: null, palaceShowAge: null });
  // 1990 is 庚午, so the year's 命宫 lies in 午. The first month of a 庚 year is 戊寅.
  expect(palaceAt(chart, '午')).toMatchObject({ liunianPalaceName: '年命', liuyueGanZhi: '戊寅' });
  // 庚午: 流昌 in 亥, 流禄 and 流马 in 申.
  const yearStars = (dizhi: string) =>
    palaceAt(chart, dizhi)
      .liuYao.filter((star) => star.layer === 2)
      .map((star) => star.name);
  expect(yearStars('亥')).toEqual(['年昌']);
  // Sorted on both sides, because the order of the flowing stars does not matter here.
  expect(yearStars('申').toSorted()).toEqual(['年禄', '年马'].toSorted());
  // 庚: 太阳禄
  const sun = chart.palaces.find((palace) =>
    palace.mainStars.some((star) => star.name === '太阳'),
  )!;
  // `hua.liunian` runs parallel to `mainStars`, so the star's index finds its transformation.
  expect(sun.hua.liunian[sun.mainStars.findIndex((star) => star.name === '太阳')]).toBe('lu');
});

test('the 30th of a month of 29 days shows the 29th', () => {
  // 腊月 of 2024 has 29 days.
  const hour = { daxianIdx: 3, liunianYear: 2024, liuyue: 12, liushi: 2 };
  // Decade 3 covers ages 36 to 45, or 2019 to 2028, and so contains 2024.
  for (const layer of ['liuri', 'liushi'] as const) {
    const chart = buildChart(jia, CharType.SANHE, {});
    const [last, missing] = [29, 30].map((liuri) =>
      applyChartLayer(chart, { ...hour, layer, liuri }),
    );
    // Compares the whole chart data, including its `layer`, so the day kept there has to be the
    // same as well.
    expect(missing).toEqual(last);
    // Two charts without the layer would also be equal; this makes sure that it was laid.
    expect(last?.palaces.some((palace) => palace.layerName[layer])).toBe(true);
  }
});

describe('settings', () => {
  test('a transformation variant comes and goes', () => {
    const keOf = (jiaStars: string) => {
      const chart = buildChart(jia, CharType.SIHUA, { 'mingpan.sihuaStar.jia': jiaStars });
      return ['武曲', '文曲'].filter((name) => starOf(chart, name)?.hua === 'ke');
    };
    // The first variant is built again at the end to show that the second leaves nothing behind
    // for later charts.
    expect([keOf('LPWY'), keOf('LPQY'), keOf('LPWY')]).toEqual([['武曲'], ['文曲'], ['武曲']]);
  });

  test('the user’s brightness beats the engine’s, an empty one hides it', () => {
    const statusOf = (status?: string) => {
      // Gives all twelve branches the same status, so the entry applies wherever 紫微 stands.
      const entries = Object.fromEntries(
        'ZI CHOU YIN MAO CHEN SI WU WEI SHEN YOU XU HAI'.split(' ').map((code) => [code, status]),
      ) as Record<string, string>;
      // No argument means no entry at all, which is different from an empty entry: only then does
      // the engine's brightness show.
      const map: MiaoWangMap = status === undefined ? {} : { S_ZI_WEI: entries };
      return starOf(buildChart(jia, CharType.SANHE, {}, map), '紫微')?.status;
    };
    // 火六局, 初十: 紫微 in 巳, where it is 旺.
    expect([statusOf(), statusOf('不'), statusOf('')]).toEqual(['旺', '不', '']);
  });
});

describe('the centre', () => {
  const at = (text: string, more: Partial<PersonInput> = {}) => {
    // Splits at every character that is not a digit: "1984-02-04 23:30" gives 1984, 2, 4, 23 and
    // 30.
    const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = text.split(/\D/).map(Number);
    return born({ year, month, day, hour, minute, ...more });
  };
  const keepsDay = { 'mingpan.zishi': 'currentDay' };
  // Eleven minutes after 立春, so year and month have already changed to 甲子 and 丙寅.
  const lichun = at('1984-02-04 23:30');
  const lixia = at('1990-05-06 23:30');
  const lateLunar = at('1999-11-25 23:50', { dateType: 'lunar' });
  // The sun of 116.4° E is 18 minutes behind the clock on that day, that of 110° E 47 minutes.
  const pastMidnight = at('2024-01-01 00:10', { longitude: 116.4 });
  // 23:20 less 47 minutes is 22:33, which is still 亥时, so the rule for 晚子时 does not apply.
  const beforeLateZi = at('2024-01-10 23:20', { longitude: 110 });

  // 立春 1984 came at 23:19, 立夏 1990 at 03:35. 2024-01-01 is a 甲子 day.
  test.each<[string, PersonInput, Settings, string, string]>([
    ['晚子时 is the next day’s', lichun, {}, '1984年正月初四子时', '甲子 丙寅 己巳 甲子'],
    ['unless the day is kept', lichun, keepsDay, '1984年正月初三子时', '甲子 丙寅 戊辰 壬子'],
    [
      '晚子时 before the 节 of that night',
      at('1984-02-04 23:05'),
      {},
      '1984年正月初四子时',
      '癸亥 乙丑 己巳 甲子',
    ],
    ['晚子时 of a day with a 节', lixia, keepsDay, '1990年四月十二子时', '庚午 辛巳 辛未 戊子'],
    ['a lunar birth', lateLunar, {}, '1999年冬月廿六子时', '己卯 丙子 己未 甲子'],
    [
      'past midnight by the sun',
      { ...lateLunar, longitude: 130 },
      {},
      '1999年冬月廿六子时',
      '己卯 丙子 己未 甲子',
    ],
    [
      'before midnight by the sun',
      pastMidnight,
      keepsDay,
      '2023年冬月十九子时',
      '癸卯 甲子 癸亥 壬子',
    ],
    ['and the next day’s there', pastMidnight, {}, '2023年冬月二十子时', '癸卯 甲子 甲子 甲子'],
    ['before 23:00 by the sun', beforeLateZi, {}, '2023年冬月廿九亥时', '癸卯 乙丑 癸酉 癸亥'],
  ])('%s', (_, person, settings, date, pillars) => {
    const { lunarDateCn, bazi } = buildChart(person, CharType.SIHUA, settings).center;
    expect([lunarDateCn, bazi.map(({ gz }) => gz).join(' ')]).toEqual([date, pillars]);
  });

  // This setting moves the day in the BaZi chart, while `mingpan.zishi` does so on this plate.
  // Combining them gives each case of agreement and difference.
  const bothMove = { 'mingpan.bazi.splitzi': 'true' };
  test.each<[string, PersonInput, Settings, string[]]>([
    ['the next day here only', lichun, {}, ['晚子时视为次日']],
    [
      'the next day here and in the BaZi chart, whose date is the clock’s',
      lichun,
      bothMove,
      ['晚子时视为次日'],
    ],
    ['the next day there only', lichun, { ...keepsDay, ...bothMove }, ['晚子时视为当日']],
    ['the same day in both', lichun, keepsDay, []],
    ['another hour by the sun', beforeLateZi, {}, ['按真太阳时']],
    ['another day by the sun', pastMidnight, keepsDay, ['按真太阳时']],
    ['a day lost by the sun and won by 晚子时', pastMidnight, {}, []],
    ['the same hour by the sun', at('2024-01-10 12:00', { longitude: 116.4 }), {}, []],
  ])('names why it differs from the archive: %s', (_, person, settings, reasons) => {
    // For `pastMidnight`, 00:10 less 18 minutes is 23:52 on the day before. 晚子时 then moves it on
    // to the 甲子 day again, so both steps differ but the result does not, and no reason is given.
    expect(buildChart(person, CharType.SIHUA, settings).center.reasons).toEqual(reasons);
  });

  test('a leap-month birth keeps its own eight characters', () => {
    // 2020-06-11, arranged as 五月二十.
    const person = born({ dateType: 'lunar', year: 2020, month: 4, isLeap: true, day: 20 });
    const { bazi, clockTime } = buildChart(person, CharType.SIHUA, {}).center;
    // The entered day stays, although the chart is arranged by a day of the fifth month.
    expect(clockTime).toBe('2020-06-11 12:00:00');
    expect(bazi.map((pillar) => pillar.gz).join(' ')).toBe('庚子 壬午 乙酉 壬午');
    // Index 1 is the month pillar 壬午, and 壬 is water.
    expect(bazi[1]?.wx).toBe('shui');
  });

  test('true solar time only with a longitude', () => {
    const person = born({ year: 2023, month: 2, day: 11, longitude: 116.4 });
    const { localTimeDate, clockTime } = buildChart(person, CharType.SIHUA, {}).center;
    // 3.6° west of 120° E is about 14 minutes, and the equation of time in mid-February adds about
    // as much, so noon becomes 11:31.
    expect([localTimeDate, clockTime]).toEqual(['2023-02-11 11:31:00', '2023-02-11 12:00:00']);
    // A longitude beyond 180 stops the build with an error.
    expect(() => buildChart({ ...person, longitude: 181 })).toThrow(/^经度越界：/);
  });
});
