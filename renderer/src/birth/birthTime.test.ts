/*
 * Checks how the entered state of a birth becomes a valid birth or an error message, for solar
 * dates, lunar dates and four pillars. It also covers the lengths of months, the state made from a
 * clock reading and the change between calendars. `entered` lays the given fields over the default
 * state, so each case names only what it is about.
 */
import { expect, test } from 'vitest';
import {
  type BirthTimeState,
  defaultBirthTime,
  formatBornDate,
  lunarDayCount,
  lunarMonthsOf,
  type Pillars,
  resolveBirthTime,
  solarDayCount,
  stateFromDate,
  withMode,
} from './birthTime';

/**
 * Cases without a `mode` rely on the default state being a solar one.
 */
const entered = (state: Partial<BirthTimeState>) =>
  resolveBirthTime({ ...defaultBirthTime(), ...state });

const pillars = (text: string) =>
  text.split(' ').map(([gan = '', zhi = '']) => ({ gan, zhi })) as unknown as Pillars;

const BAD_LUNAR = '农历日期无效，请检查该年是否闰月/该月天数';
const BAD_SOLAR = '公历日期无效，请检查月份天数';
const BAD_PILLARS = '八字反推失败，请检查干支组合';

// A negative number is a leap month and stands right after the month it repeats: 2020 has 闰四月, so
// -4 comes between 4 and 5.
test.each([
  [1984, '1 2 3 4 5 6 7 8 9 10 -10 11 12'],
  [2000, '1 2 3 4 5 6 7 8 9 10 11 12'],
  [2020, '1 2 3 4 -4 5 6 7 8 9 10 11 12'],
  [2033, '1 2 3 4 5 6 7 8 9 10 11 -11 12'],
  // Outside the years for which lunar births can be entered.
  [1900, '1 2 3 4 5 6 7 8 9 10 11 12'],
])('the months of the lunar year %i', (year, months) => {
  expect(lunarMonthsOf(year).join(' ')).toBe(months);
});

test('lunar months have their length', () => {
  // 闰四月 and 五月 of 2020, and a year that cannot be entered.
  const lengths = [lunarDayCount(2020, -4), lunarDayCount(2020, 5), lunarDayCount(1900, 1)];
  // The last 30 is what a year without lunar data gets, not the measured length of a month.
  expect(lengths).toEqual([29, 30, 30]);
});

// The Gregorian reform went from 4 to 15 October 1582, so the 9th never existed. The pillars of
// the last case belong to 1984, and the sixty years from 2044 on do not contain them.
test.each<[string, Partial<BirthTimeState>, string]>([
  ['a leap month that the year lacks', { mode: 'lunar', year: '1990', lunarMonth: -4 }, BAD_LUNAR],
  ['day 30 of a short month', { mode: 'lunar', year: '2021', lunarMonth: 4, day: '30' }, BAD_LUNAR],
  ['a solar day 31 in lunar mode', { mode: 'lunar', day: '31' }, BAD_LUNAR],
  ['a lunar year before 1903', { mode: 'lunar', year: '1902' }, BAD_LUNAR],
  ['29 February of a common year', { year: '1900', month: '2', day: '29' }, BAD_SOLAR],
  ['a day that the calendar reform left out', { year: '1582', month: '10', day: '9' }, BAD_SOLAR],
  ['no year', { year: '' }, BAD_SOLAR],
  [
    'a pillar without its branch',
    { mode: 'bazi', pillars: pillars('甲子 丙寅 戊 壬子') },
    '请完整选择四柱的天干地支',
  ],
  ['pillars of no moment', { mode: 'bazi', pillars: pillars('甲子 甲子 甲子 甲子') }, BAD_PILLARS],
  [
    'pillars outside their sixty years',
    { mode: 'bazi', pillars: pillars('甲子 丙寅 戊辰 壬子'), starYear: 2044 },
    BAD_PILLARS,
  ],
])('%s is refused', (_what, state, error) => {
  expect(entered(state)).toEqual({ ok: false, error });
});

test('a leap month is a month with a flag', () => {
  // The solar `month` of 9 is there to show that lunar mode ignores it and reads `lunarMonth`.
  const state = { year: '2020', lunarMonth: -4, month: '9', day: '29', hour: '8', minute: '7' };
  const result = entered({ mode: 'lunar', ...state });
  const value = { year: 2020, month: 4, day: 29, hour: 8, minute: 7, dateType: 'lunar' };
  expect(result).toEqual({ ok: true, value: { ...value, isLeap: true } });
  expect(result.ok && formatBornDate(result.value)).toBe('2020-04-29 08:07');
});

test('four pillars give their solar moment, whatever the clock fields hold', () => {
  // 立春 of 1984 fell on 4 February at 23:19; the 4th was a 戊辰 day.
  const result = entered({ mode: 'bazi', pillars: pillars('甲子 丙寅 己巳 甲子'), minute: '59' });
  // 甲子 is the 子 hour that opens the 己巳 day, so the moment is midnight of the 5th, after 立春. The
  // entered minute 59 leaves no trace.
  expect(result).toEqual({
    ok: true,
    value: {
      year: 1984,
      month: 2,
      day: 5,
      hour: 0,
      minute: 0,
      dateType: 'solar',
      isLeap: false,
      bazi: '甲子丙寅己巳甲子',
    },
  });
});

test('solar months have their length', () => {
  // 2000 is divisible by 400 and has a 29 February, 1900 is not and has none. The year 0 and the
  // month 13 get 31 days.
  const lengths = [
    [2000, 2],
    [1900, 2],
    [2001, 4],
    [0, 2],
    [2001, 13],
  ].map(([year = 0, month = 0]) => solarDayCount(year, month));
  expect(lengths).toEqual([29, 28, 30, 31, 31]);
});

test('a clock reading becomes a state and back', () => {
  // `Date` counts months from 0, so the 1 is February, and the state has to hold a 2.
  const result = resolveBirthTime(stateFromDate(new Date(2024, 1, 29, 23, 5)));
  expect(result.ok && formatBornDate(result.value)).toBe('2024-02-29 23:05');
});

test('the date of the clock stays the same day in another calendar, an entered one its figures', () => {
  // 8 April 2023 was the eighteenth of 闰二月.
  const now = stateFromDate(new Date(2023, 3, 8, 9, 30));
  // The detour through the pillars shows that the date of the clock is not lost in a mode that has
  // no date fields.
  const lunar = withMode(withMode(now, 'bazi'), 'lunar');
  expect(lunar).toMatchObject({ year: '2023', lunarMonth: -2, day: '18', hour: '9', minute: '30' });
  expect(withMode(lunar, 'solar')).toMatchObject({ year: '2023', month: '4', day: '8' });
  // Without `today` the figures count as entered: the 9 stays a 9 and is not converted, and the
  // solar month 4 does not become the lunar month.
  const entered = withMode({ ...now, day: '9', today: undefined }, 'lunar');
  expect(entered).toMatchObject({ year: '2023', lunarMonth: 1, day: '9' });
});
