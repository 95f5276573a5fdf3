/*
 * Checks how a birth entry becomes the date on which a chart is arranged, and what is computed
 * from that date. Many tests build an InputInfo, call `createArrangeCharContext` and compare
 * branches and dates with known values; others exercise the input itself, such as stepping,
 * refused dates and the search by eight characters. The settings are shared state read while a
 * context is built, so a test that needs another rule calls `configure` before that.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { LunarYear, Solar } from '../calendar';
import { CharConfig } from '../core/charConfig';
import { GenderEnum } from '../core/enums';
import { present } from '../core/utils';
import { configure, lunarBirth, solarBirth } from './chart.fixture';
import { InputInfo, ZiZhanTypeEnum } from './inputInfo';

beforeAll(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
});
// Puts the default settings back, since a rule chosen in one test would otherwise stay in the
// shared CharConfig for the next.
beforeEach(() => configure());
afterAll(() => {
  vi.restoreAllMocks();
});

/**
 * A true-solar moment takes precedence over the clock time in the late-Zi rule, so the 23:10:40
 * below decides and not the entered 23:20.
 */
const onTrueSolarTime = (input: InputInfo, moment: Solar): InputInfo => {
  input.setLocalDate(moment);
  return input;
};

describe('晚子时: a birth from 23:00 to 23:59', () => {
  // 2024-02-09 is the last day of its lunar year, 2023-12-30.
  const births = {
    'by true solar time': () =>
      onTrueSolarTime(solarBirth([2024, 2, 9, 23, 20]), new Solar(2024, 2, 9, 23, 10, 40)),
    'by clock time': () => solarBirth([2024, 2, 9, 23, 10]),
    'by lunar date': () => lunarBirth([2023, 12, 30, 23, 10]),
  };
  // Each row gives the setting, the form of entry, `arrangeLunar` and `lunar`. With true solar
  // time both dates move to 00:10 and the 40 seconds are dropped; by clock time just the arranged
  // date moves; a lunar date under currentDay is not moved at all.
  const cases = [
    ['nextDay', 'by true solar time', '2024-01-01 00:10:00', '2024-01-01 00:10:00'],
    ['currentDay', 'by true solar time', '2023-12-30 00:10:00', '2023-12-30 00:10:00'],
    ['nextDay', 'by clock time', '2024-01-01 00:10:00', '2023-12-30 23:10:00'],
    ['currentDay', 'by clock time', '2023-12-30 00:10:00', '2023-12-30 23:10:00'],
    ['nextDay', 'by lunar date', '2024-01-01 00:10:00', '2023-12-30 23:10:00'],
    ['currentDay', 'by lunar date', '2023-12-30 23:10:00', '2023-12-30 23:10:00'],
  ] as const;

  test.each(cases)('%s, %s', (zishi, form, arranged, entered) => {
    configure(({ ziweiCharSet }) => {
      ziweiCharSet.commonSet.zishiSet = zishi;
    });
    const context = births[form]().createArrangeCharContext();
    expect(context.arrangeLunar.formatYYYMMDDHHMINSS()).toBe(arranged);
    expect(context.lunar.formatYYYMMDDHHMINSS()).toBe(entered);
    expect(context.arrangeCharParam.hourDizhi.name).toBe('子');
  });
});

describe('闰月: a birth in a leap month', () => {
  // 2017 has a leap sixth month of 30 days; its seventh month has 29.
  test.each([
    ['currentMonth', 1, '6-1'],
    ['currentMonth', 30, '6-30'],
    ['nextMonth', 1, '7-1'],
    ['nextMonth', 30, '7-29'],
    ['middleMonth', 15, '6-15'],
    ['middleMonth', 16, '7-16'],
    ['middleMonth', 30, '7-29'],
  ] as const)('%s, day %i is arranged on %s', (leapMonth, day, expected) => {
    configure(({ ziweiCharSet }) => {
      ziweiCharSet.commonSet.leapMonthSet = leapMonth;
    });
    // The negative month marks the leap month. Under middleMonth, day 15 stays in month 6 and day
    // 16 goes to month 7, where day 30 is cut to 29.
    const { arrangeCharParam: param } = lunarBirth([2017, -6, day, 8]).createArrangeCharContext();
    expect(`${param.month}-${param.day}`).toBe(expected);
  });

  test('every day 30 from 1900 to 2100 can be arranged, 17 of them on a day 29', () => {
    const shortened: string[] = [];
    for (let year = 1900; year <= 2100; year++) {
      const leap = new LunarYear(year).months.find((m) => m.year === year && m.month < 0);
      if (leap?.dayCount !== 30) continue;
      const input = lunarBirth([year, leap.month, 30, 8]);
      const { day } = input.createArrangeCharContext().arrangeCharParam;
      // The arranged day is 29, but the text collected is the birth date as entered: 2017-08-21 is
      // day 30 of the leap sixth month.
      if (day === 29) shortened.push(input.getSolarDateStr().slice(0, 10));
    }
    expect(shortened).toHaveLength(17);
    expect(shortened).toContain('2017-08-21');
  });

  test('after a leap twelfth month comes the next lunar year', () => {
    configure(({ ziweiCharSet }) => {
      ziweiCharSet.commonSet.leapMonthSet = 'nextMonth';
    });
    // Month 12 has no following number, so the arrangement goes to month 1 of 3359 and keeps day
    // 5.
    const { arrangeCharParam: param } = lunarBirth([3358, -12, 5, 8]).createArrangeCharContext();
    expect([param.year, param.month, param.day]).toEqual([3359, 1, 5]);
  });
});

test('命宫, 身宫, 子斗 and the seven-star point by month, day and hour', () => {
  const cases = [
    // 1984-1-1, hour 子
    [[1984, 1, 1, 0], '寅寅子寅', '禄存', '火星'],
    [[1984, 3, 10, 5], '丑未丑巳', '巨门', '火星'],
    [[1984, 11, 30, 21], '丑亥丑酉', '巨门', '火星'],
    // A Ming palace in 午 of a 午 year
    [[1990, 5, 1, 0], '午午申寅', '破军', '火星'],
  ] as const;
  // For 1984-3-10 at 5 o'clock, month 3 counted from 寅 is 辰, and the 卯 hour is 3 steps from 子.
  // Ming is 辰 back 3, 丑; Shen is 辰 forward 3, 未; 子斗 is 子 plus 3 minus 2, 丑; the seven-star point
  // is 丑 plus 9 minus 2 minus 3, 巳.
  for (const [birth, branches, mingMaster, shenMaster] of cases) {
    const context = lunarBirth(birth).createArrangeCharContext();
    const { mingPalaceDizhi, shenPalaceDizhi, ziDou, sevenStarFixed } = context;
    expect(
      mingPalaceDizhi.name + shenPalaceDizhi.name + ziDou + sevenStarFixed.name,
      birth.join('-'),
    ).toBe(branches);
    expect([context.mingMaster.name, context.shenMaster.name]).toEqual([mingMaster, shenMaster]);
  }
});

test('阳男阴女 run forward', () => {
  const { MAIL, FEMAIL } = GenderEnum;
  const cases = [
    [1984, MAIL, true],
    [1984, FEMAIL, false],
    [1985, MAIL, false],
    [1985, FEMAIL, true],
  ] as const;
  for (const [year, gender, expected] of cases) {
    const { arrangeCharParam } = lunarBirth([year, 5, 5, 9], gender).createArrangeCharContext();
    expect(arrangeCharParam.isAescArrange(), `${year} ${gender}`).toBe(expected);
  }
});

test('dates as texts, by the form of entry', () => {
  expect(solarBirth([2001, 3, 15, 8]).getDateDesc()).toBe('2001年3月15日8时0分');
  expect(lunarBirth([1988, 12, 3, 0, 30]).getDateDesc()).toBe('1988年12月3日子时30分');
  // The lunar texts drop the leap mark, so 2023-02-01 reads like a day of the ordinary second
  // month; the solar date tells the two apart.
  const leap = lunarBirth([2023, -2, 1, 9, 5]);
  expect(leap.getDateDesc()).toBe('2023年2月1日巳时5分');
  expect(leap.getLunarDateStr()).toBe('2023-02-01 09:05:00');
  expect(leap.getSolarDateStr()).toBe('2023-03-22 09:05:00');
});

test('a new date removes the true-solar moment, stepping carries it on', () => {
  const input = onTrueSolarTime(solarBirth([2024, 3, 1, 0, 30]), new Solar(2024, 3, 1, 0, 16, 5));
  input.name = '某';
  // An hour before 00:16:05 lies on the previous day, 29 February in 2024, and the seconds survive
  // the step.
  const earlier = input.preHour(1, present(input.localDateSolar));
  expect(earlier.getLocalDateStr()).toBe('2024-02-29 23:16:05');
  expect(earlier.name).toBe('某');
  input.setSolarDate(2024, 3, 1, 0, 30);
  expect(input.getLocalDateStr()).toBe('');
  expect(input.nextDay(1, present(input.solar)).getLocalDateStr()).toBe('');
});

test('an input that the calendar refuses keeps its former moment', () => {
  const input = solarBirth([2024, 3, 1, 8]);
  // 2024 has no leap second month, which is what the final `true` asks for.
  expect(() => input.setLunarDate(2024, 2, 1, 8, 0, true)).toThrow(
    'wrong lunar year 2024 month -2',
  );
  expect(input.getSolarDateStr()).toBe('2024-03-01 08:00:00');
});

describe('八字反推', () => {
  const pillars = (text: string, starYear: number, endYear: number) => {
    const [yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, hourGan, hourZhi] = text;
    return {
      yearGan: present(yearGan),
      yearZhi: present(yearZhi),
      monthGan: present(monthGan),
      monthZhi: present(monthZhi),
      dayGan: present(dayGan),
      dayZhi: present(dayZhi),
      hourGan: present(hourGan),
      hourZhi: present(hourZhi),
      starYear,
      endYear,
    };
  };

  test('finds a moment with the pillars of a date', () => {
    // The day pillar of 2000-01-01 is 戊午.
    const input = new InputInfo();
    // The year pillar is still 己卯 on 1 January 2000, because it turns at 立春 in February.
    input.setEightChar(pillars('己卯丙子戊午戊午', 1960, 2020));
    expect(input.getSolarDateStr()).toBe('2000-01-01 12:00:00');
    expect(input.getFullEightCharStr()).toBe('己卯丙子戊午戊午');
  });

  // 晚子时 as it is written on boards: with its own day's 子 hour, and as the next day's.
  test.each([
    // 立夏 came at 03:35 on that day, so its early 子 hour still belongs to the month before.
    ['庚午辛巳辛未戊子', 1984, '1990-05-06 23:00:00'],
    // 立春 came at 23:19 on that night.
    ['癸亥乙丑己巳甲子', 1924, '1984-02-04 23:00:00'],
    ['甲子丙寅戊辰壬子', 1984, '1984-02-04 23:59:00'],
    // The hour after midnight comes first.
    ['己卯丙子戊午壬子', 1984, '2000-01-01 00:00:00'],
  ])('finds the late 子 hour of %s', (text, starYear, expected) => {
    const input = new InputInfo();
    // A year pillar returns every 60 years, so a range this wide reaches the wanted year from
    // either start.
    input.setEightChar(pillars(text, starYear, starYear + 60));
    expect(input.getSolarDateStr()).toBe(expected);
  });

  test('fails, changing nothing, when the years hold none', () => {
    const input = solarBirth([2024, 3, 1, 8]);
    // 己卯 is 1999 and then 2059, so no year from 2010 to 2020 fits.
    expect(() => input.setEightChar(pillars('己卯丙子戊午戊午', 2010, 2020))).toThrow(
      '八字日期不在指定范围内',
    );
    expect(input.getSolarDateStr()).toBe('2024-03-01 08:00:00');
  });
});

test('instant inputs', () => {
  vi.setSystemTime(new Date(2026, 0, 10, 23, 5, 30));
  const now = InputInfo.genInputInfo(ZiZhanTypeEnum.CUR_FEMAIL);
  expect([now.gender, now.getSolarDateStr()]).toEqual([GenderEnum.FEMAIL, '2026-01-10 23:05:00']);
  const moments = Array.from({ length: 500 }, (_, i) =>
    InputInfo.genInputInfo(ZiZhanTypeEnum.RANDOM_NUM, i).getSolarDateStr(),
  );
  expect(moments.every((moment) => /^40\d\d-/.test(moment))).toBe(true);
  // At most 9 of the 500 numbers may repeat a moment, yet the same number has to give the same
  // moment again.
  expect(new Set(moments).size).toBeGreaterThan(490);
  expect(InputInfo.genInputInfo(ZiZhanTypeEnum.RANDOM_NUM, 7).getSolarDateStr()).toBe(moments[7]);
  vi.useRealTimers();
});

test('the eight characters follow the late-Zi rule of their own', () => {
  const day = (zishi: string): string => {
    configure(({ eightCharSet }) => {
      eightCharSet.zishiSet = zishi;
    });
    // This setting is separate from the one for the chart: nextDay gives 23:30 the day pillar of 2
    // January, currentDay that of 1 January.
    expect(CharConfig.getInstance().eightCharConfig.sect).toBe(zishi === 'nextDay' ? 1 : 2);
    return solarBirth([2000, 1, 1, 23, 30]).getFullEightCharStr().slice(4, 6);
  };
  expect(day('currentDay')).toBe('戊午');
  expect(day('nextDay')).toBe('己未');
});
