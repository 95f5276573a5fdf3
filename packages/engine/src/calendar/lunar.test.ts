/*
 * Checks the lunar calendar in three ways: by converting dates there and back, by comparison with
 * the Chinese calendar of `Intl`, and against fixed dates, pillars and table entries. `intlDate`
 * and `ymd` bring both calendars to the same year/month/day text, with a leap month negative, so
 * that plain strings can be compared. The long loops collect the days that fail and expect an
 * empty list, so a failure names the dates concerned.
 */
import { describe, expect, it } from 'vitest';
import { JieQi, Lunar, LunarUtil, LunarYear, Solar } from './index';

/**
 * The zone has to be UTC because `intlDate` passes midnight UTC; in a zone west of it the
 * formatter would show the day before.
 */
const intl = new Intl.DateTimeFormat('en-u-ca-chinese', {
  timeZone: 'UTC',
  year: 'numeric',
  month: 'numeric',
  day: 'numeric',
});

/** New moons within minutes of midnight that `Intl` puts on the wrong day. */
const INTL_NEW_MOON_FAULTS = [
  '1914-11-18',
  '1916-02-04',
  '1920-11-11',
  '1954-02-03',
  '1955-02-22',
  '1999-01-17',
  '2012-08-17',
  '2018-11-08',
  '2027-02-06',
  '2030-02-03',
  '2070-03-12',
];
/**
 * The comparison leaves these years out whole; the fixed dates below check their leap months
 * instead.
 */
const INTL_LEAP_FAULTS = [1917, 1922, 1987];

/** Year/month/day, a leap month negative. */
function intlDate({ year, month, day }: Solar): string {
  // `Date.UTC` counts months from 0. It also reads the years 0 to 99 as 1900 to 1999, so this
  // helper suits only later years, such as those from 1901 that are compared here.
  const parts = intl.formatToParts(Date.UTC(year, month - 1, day));
  // The Chinese calendar reports its year as `relatedYear`, not `year`. Widening the type to a
  // string allows that name even where the declared part types lack it.
  const part = (type: string) => parts.find((p) => (p.type as string) === type)?.value ?? '';
  // A leap month comes as a number with the suffix "bis". `parseInt` drops the suffix, so "2bis"
  // in 2023 becomes 2023/-2.
  const sign = part('month').endsWith('bis') ? '-' : '';
  return `${part('relatedYear')}/${sign}${Number.parseInt(part('month'), 10)}/${part('day')}`;
}

const ymd = (lunar: Lunar) => `${lunar.year}/${lunar.month}/${lunar.day}`;

/** Days whose lunar date, entered again, gives another day. */
function lostDays(firstYear: number, endYear: number, step = 1): string[] {
  const lost: string[] = [];
  const end = new Solar(endYear, 1, 1);
  // The end is exclusive: an `endYear` of 2101 stops after 2100-12-31. The step must be positive,
  // or the loop never ends.
  for (let day = new Solar(firstYear, 1, 1); day.isBefore(end); day = day.next(step)) {
    const lunar = day.getLunar();
    const back = new Lunar(lunar.year, lunar.month, lunar.day).solar;
    if (back.subtract(day) !== 0) lost.push(day.toYmd());
  }
  return lost;
}

describe('lunar dates', () => {
  it('convert and back on every day from 1901 to 2100, and in all centuries', () => {
    expect(lostDays(1901, 2101)).toEqual([]);
    // Sampled to save time. Neither 11 nor the 7 below shares a factor with 29 or 30, so the
    // samples drift through all the days of the lunar months.
    expect(lostDays(1, 1901, 11)).toEqual([]);
    expect(lostDays(4000, 4201, 7)).toEqual([]);
  });

  it('agree with Intl on every month from 1901 to 2100, except where Intl is wrong', () => {
    const differing: string[] = [];
    for (let year = 1901; year <= 2100; year++) {
      for (const { year: lunarYear, month, dayCount } of new LunarYear(year).months) {
        // The list can hold months of the neighbouring lunar years, which are passed over here.
        if (lunarYear !== year || INTL_LEAP_FAULTS.includes(year)) continue;
        const first = new Lunar(year, month, 1);
        const last = new Lunar(year, month, dayCount);
        // The month's own new moon and the next one. One wrong day in `Intl` spoils the two months
        // that meet there: 2027-02-06 excludes both the first month of 2027 and the month before
        // it.
        const newMoons = [first.solar.toYmd(), last.solar.next(1).toYmd()];
        if (newMoons.some((day) => INTL_NEW_MOON_FAULTS.includes(day))) continue;
        // The first and last day are enough, since a month that agrees at both ends agrees in
        // between.
        if ([first, last].some((lunar) => intlDate(lunar.solar) !== ymd(lunar))) {
          differing.push(ymd(first));
        }
      }
    }
    expect(differing).toEqual([]);
  });

  // Several rows stand in for months that the comparison with `Intl` skips: the new moon of
  // 2027-02-06 and the leap months of 1917, 1922 and 1987.
  it.each([
    ['the leap month of 2033', new Lunar(2033, -11, 1), '2033-12-22'],
    ['the leap month of 2023', new Lunar(2023, -2, 1), '2023-03-22'],
    ['a new moon that Intl misses', new Lunar(2027, 1, 1), '2027-02-06'],
    ['a new moon seconds after midnight', new Lunar(2057, 9, 1), '2057-09-29'],
    ['the leap month of 1917', new Lunar(1917, -2, 1), '1917-03-23'],
    ['the leap month of 1922', new Lunar(1922, -5, 1), '1922-06-25'],
    ['the leap month of 1987', new Lunar(1987, -6, 1), '1987-07-26'],
  ])('know %s', (_, lunar, expected) => {
    expect(lunar.solar.toYmd()).toBe(expected);
    expect(ymd(lunar.solar.getLunar())).toBe(ymd(lunar));
  });

  it('have the leap eleventh and twelfth months of the fixed years', () => {
    const lacking = (years: readonly number[], month: number) =>
      years.filter((year) => year < 2300 && !new LunarYear(year).getMonth(month));
    // Lists the years that lack their leap month, so a failure shows which ones.
    expect([lacking(LunarYear.LEAP_11, -11), lacking(LunarYear.LEAP_12, -12)]).toEqual([[], []]);
  });

  it.each([
    [[2024, -2, 1], 'wrong lunar year 2024 month -2'],
    [[2024, 13, 1], 'wrong lunar year 2024 month 13'],
    [[2024, 1, 0], 'lunar day must bigger than 0'],
    [[2024, 1, 30], 'only 29 days in lunar year 2024 month 1'],
    [[2024, 1, 1, 24], 'wrong hour 24'],
    [[99999999, 1, 1], 'year 99999999 is outside the calendar'],
    [[Number.NaN, 1, 1], 'year NaN is outside the calendar'],
  ])('refuse %j', (fields, message) => {
    // The defaults only satisfy the type checker, as each row has at least three fields. The hour
    // gets none: undefined lets the constructor use its own default.
    const [year = 0, month = 0, day = 0, hour] = fields;
    expect(() => new Lunar(year, month, day, hour)).toThrow(message);
  });

  it('reach back to the year −1', () => {
    const lengths = new LunarYear(-1).months.map((month) => month.dayCount);
    // A lunation lasts about 29.5 days, so another length would mean a misplaced new moon.
    expect(lengths.every((days) => days === 29 || days === 30)).toBe(true);
    expect(new Lunar(-1, 1, 1).solar.getLunar().toString()).toBe('-1年正月初一子时');
  });
});

describe('pillars', () => {
  // Joins the variants of a pillar so that one row shows where they part: the year by lunar new
  // year and by the moment of 立春, the month by the day and by the moment of its 节, the day by
  // midnight, sect 1 and sect 2. `byDay` adds 1 because a branch sits one place later in `ZHI`
  // than its index.
  const shown = (lunar: Lunar) => ({
    year: [lunar.getYearInGanZhi(), lunar.getYearInGanZhiExact()].join(),
    month: [lunar.getMonthInGanZhi(), lunar.getMonthInGanZhiExact()].join(),
    day: [lunar.getDayInGanZhi(), lunar.getDayInGanZhiExact(), lunar.getDayInGanZhiExact2()].join(),
    time: lunar.getTimeInGanZhi(),
    byDay: LunarUtil.ZHI[lunar.yearZhiIndexByLiChun + 1],
  });

  it.each([
    // A day at noon and late in its evening.
    [new Solar(2000, 1, 1, 12), '己卯,己卯', '丙子,丙子', '戊午,戊午,戊午', '戊午', '卯'],
    [new Solar(2000, 1, 1, 23, 30), '己卯,己卯', '丙子,丙子', '戊午,己未,戊午', '甲子', '卯'],
    // 立春 2024-02-04 16:27:08, before the lunar new year; 立春 2025-02-03 after it.
    [new Solar(2024, 2, 4, 10), '癸卯,癸卯', '丙寅,乙丑', '戊戌,戊戌,戊戌', '丁巳', '辰'],
    [new Solar(2024, 2, 4, 16, 28), '癸卯,甲辰', '丙寅,丙寅', '戊戌,戊戌,戊戌', '庚申', '辰'],
    [new Solar(2025, 1, 30, 10), '乙巳,甲辰', '丁丑,丁丑', '己亥,己亥,己亥', '己巳', '辰'],
    // 大雪 opens the 子 month of the year's end.
    [new Solar(2024, 12, 8, 0), '甲辰,甲辰', '丙子,丙子', '丙午,丙午,丙午', '戊子', '辰'],
  ])('of %s', (solar, year, month, day, time, byDay) => {
    expect(shown(solar.getLunar())).toEqual({ year, month, day, time, byDay });
  });

  it('write the date out', () => {
    const lunar = new Solar(2000, 1, 1, 12).getLunar();
    expect(lunar.toString()).toBe('1999年冬月廿五午时');
    expect(lunar.formatYYYMMDDHHMINSS()).toBe('1999-11-25 12:00:00');
    expect(new Lunar(2023, -2, 1).getMonthInChinese()).toBe('闰二');
  });

  it('come with the solar terms of the Gregorian year', () => {
    const lunar = new Solar(2024, 6, 1).getLunar();
    const terms = lunar.getJieqi();
    // Comparing arrays checks the order of the keys as well as their presence.
    expect([...terms.keys()]).toEqual(JieQi.JIE_QI_IN_USE);
    expect(terms.get('DA_XUE')?.toYmd()).toBe('2023-12-07');
    expect(terms.get('JING_ZHE')?.toYmd()).toBe('2025-03-05');
    const sorted = lunar.getJieSortList().map((entry) => [...entry].join());
    // The list runs from 立春, so the 小寒 of January 2024 comes last although its date is the
    // earliest. The 13 characters are a two-character name, a comma and a ten-character date.
    expect([sorted.length, sorted[0]?.slice(0, 13), sorted[11]?.slice(0, 13)]).toEqual([
      12,
      '立春,2024-02-04',
      '小寒,2024-01-06',
    ]);
  });
});

describe('LunarUtil', () => {
  it('places clock times in their two hours', () => {
    const clocks = ['00:59', '01:00', '02:59:59', '22:59', '23:00', '24:10', ''];
    // The method is passed unbound, so it must not use `this`. Blocks begin on odd hours: 02:59:59
    // is still in block 1, and 23:00 is already in block 0.
    expect(clocks.map(LunarUtil.getTimeZhiIndex)).toEqual([0, 1, 1, 11, 0, 0, 0]);
  });

  it('knows the sixty-cycle', () => {
    // 甲丑 is no pair of the cycle: stem and branch advance together, so an even position never
    // meets an odd one.
    expect(['甲子', '癸亥', '甲丑'].map(LunarUtil.getJiaZiIndex)).toEqual([0, 59, -1]);
    // Ten stems leave two of twelve branches over. The ten pairs from 甲子 end at 癸酉, which leaves
    // 戌亥; 戊午 and 癸亥 both belong to the ten from 甲寅, which leave 子丑.
    expect(['甲子', '癸亥', '戊午'].map((pair) => LunarUtil.getXunKong(pair))).toEqual([
      '戌亥',
      '子丑',
      '子丑',
    ]);
    expect(['庚午', '辛未', '癸亥'].map((pair) => LunarUtil.NA_YIN.get(pair))).toEqual([
      '路旁土',
      '路旁土',
      '大海水',
    ]);
    expect(LunarUtil.lunarMonthNameMap.get('-11')).toBe('闰十一');
    expect([LunarUtil.lunarDayMap.get('20'), LunarUtil.lunarDayMap.get('21')]).toEqual([
      '二十',
      '廿一',
    ]);
  });
});
