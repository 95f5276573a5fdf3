/*
 * Checks how the layers of time are laid over a natal chart and taken off again. A test sets the
 * clock and the configuration, arranges a chart, lays layers from the decade down to the hour and
 * reads the result back from the palaces as short strings. Clock and configuration are shared
 * state that arranging a chart reads, so both must be set before the chart is made. The last group
 * runs the whole sequence under many options and in all three styles.
 */
import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { CharType } from '../core/charConfig';
import { GenderEnum } from '../core/enums';
import { present } from '../core/utils';
import type { UserConfig } from '../core/userConfig';
import type { ArrangeChartFactory } from './arrangeChartFactory';
import { arrange, around, branch, configure, lunarBirth, palaceOf } from './chart.fixture';
import type { Palace } from './palace';
import { PalaceLayerEnum } from './palaceLayer';

const { DA_XIAN, LIU_NIAN, LIU_RI, LIU_SHI } = PalaceLayerEnum;

beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  // Months count from 0, so this is the first of June. By then the lunar new year has passed, and
  // the lunar year equals the calendar year.
  vi.setSystemTime(new Date(2010, 5, 1));
  configure();
});
// The mocked date would otherwise outlive these tests.
afterAll(() => {
  vi.useRealTimers();
});

/** Lunar 1984-1-1, hour 子: the Ming palace is 寅, decades run forward from it at age 6. */
const man = (charType = CharType.SANHE): ArrangeChartFactory =>
  arrange(lunarBirth([1984, 1, 1, 0, 30]), charType);

/**
 * With decadeChosen false, arrangeLiunian may lay the first decade itself; with true it leaves the
 * decade as it is, except in the child limit.
 */
const layYear = (chart: ArrangeChartFactory, year: number, decadeChosen = true): void =>
  chart.arrangeLiunian(present(chart.findPalaceByYear(year)), year, decadeChosen);

/** Lays 1990-3-5 at hour 寅 in the first decade, from the decade down. */
function layAll(chart: ArrangeChartFactory): void {
  // The order is needed: each layer leaves on the palaces what the next one builds on. The year
  // gives the months, the month the days, and the day the hour numbers that arrangeLiushi reads.
  chart.arrangeDaxian(branch('寅'));
  layYear(chart, 1990);
  chart.arrangeLiuyue(present(chart.findPalaceByMonth(3)), 3);
  chart.arrangeLiuri(present(chart.findPalaceByDay(5)), 1990, 3, 5);
  chart.arrangeLiushi(present(chart.findPalaceByHour(3)), 1990, 3, 5);
}

/**
 * Lists the flowing stars of one layer with their branches, such as 年禄申. Sorting makes the text
 * independent of the order in which they were laid.
 */
const flowing = (chart: ArrangeChartFactory, layer: PalaceLayerEnum): string =>
  [...chart.getPalaceMap().values()]
    .flatMap((palace) =>
      (palace.liuYaoMap.get(layer) ?? []).map((star) => star.desc(layer) + palace.dizhi.name),
    )
    .sort()
    .join(' ');

/**
 * Lists the transformed stars of one layer, such as 天同禄. Stars without a transformation have an
 * empty name there and are left out.
 */
const marks = (
  chart: ArrangeChartFactory,
  field: 'daXianStarDecorate' | 'yearStarDecorate' | 'dayStarDecorate' | 'hourStarDecorate',
): string =>
  [...chart.getPalaceMap().values()]
    .flatMap(({ starInfoList }) => starInfoList)
    .flatMap((info) => (info[field].name ? [info.star.name + info[field].name] : []))
    .sort()
    .join(' ');

// The decades begin at age 6 on 寅 and last ten years. 1986 is age 3, before all of them, and falls
// back to the natal 命宫. 2010 is age 27, in the third decade, on 辰.
describe('the current decade follows the clock', () => {
  test.each([
    [1986, '寅'],
    [1991, '寅'],
    [2010, '辰'],
    // More than 110 years after the birth, the chart shows the decade with the age 121.
    [2100, '丑'],
  ])('in %i it is %s', (year, expected) => {
    // Must come before man(), because the current decade is chosen while the chart is arranged.
    vi.setSystemTime(new Date(year, 5, 1));
    const chart = man();
    // The other palaces give empty text, so trim leaves a single name. A second marked palace
    // would make this fail.
    expect(around(chart, (palace) => (palace.currentDaXian ? palace.dizhi.name : '')).trim()).toBe(
      expected,
    );
    expect(palaceOf(chart, expected).daxianPalaceName.daXianName?.()).toBe('大命');
  });
});

test('a decade shows its ten years on the palaces of their branches', () => {
  const chart = man();
  chart.arrangeDaxian(branch('寅'));
  // The list runs from 子 to 亥. Age 6 falls in 1989, a 巳 year, so the count starts at the sixth
  // place. Ten years do not fill twelve palaces, and 卯 and 辰 keep 0.
  expect(around(chart, (palace) => palace.palaceShowYear)).toBe(
    '1996 1997 1998 0 0 1989 1990 1991 1992 1993 1994 1995',
  );
  expect(around(chart, (palace) => palace.palaceShowAge)).toBe('13 14 15 0 0 6 7 8 9 10 11 12');
  // A year of 0 is shown as empty text.
  expect(palaceOf(chart, '卯').getPalaceShowYearDesc()).toBe('');
  // 丙 of 丙寅
  expect(marks(chart, 'daXianStarDecorate')).toBe('天同禄 天机权 廉贞忌 文昌科');
  // The third entry is 寅: the ring starts at the palace of the decade.
  expect(around(chart, ({ liunianStar }) => liunianStar.name).split(' ')[2]).toBe('岁建');
});

test('a year of a decade', () => {
  const chart = man();
  chart.arrangeDaxian(branch('寅'));
  layYear(chart, 1990);
  // 1990 is a 庚午 year, so its 命宫 lies on 午.
  const palace = palaceOf(chart, '午');
  expect(palace.liunianPalaceName.liuNianName?.()).toBe('年命');
  // Month 1 goes to the palace whose year name equals the natal name of 寅. Here that name is 命宫,
  // hence 午 again.
  expect(palace.palaceShowLiuyue.lunarMonth).toBe(1);
  expect(palace.palaceShowLiuyue.getGanZhiDesc?.()).toBe('戊寅');
  expect(palaceOf(chart, '未').palaceShowLiuyue.getGanZhiDesc?.()).toBe('己卯');
  // 庚 puts 年禄 on 申, with 年羊 one branch after it and 年陀 one before.
  expect(flowing(chart, LIU_NIAN)).toBe(
    '年喜卯 年昌亥 年曲卯 年禄申 年羊酉 年钺未 年陀未 年马申 年魁丑 年鸾酉',
  );
  // 庚
  expect(marks(chart, 'yearStarDecorate')).toBe('天同忌 太阳禄 太阴科 武曲权');
  // Age 7 of a man counted from 戌
  const smallLimit = palaceOf(chart, '辰');
  // Counting forward from 戌 as age 1, age 7 lands on 辰.
  expect([smallLimit.isXiaoXianFlag, smallLimit.xiaoXianPalaceName.name]).toEqual([true, '命宫']);
  // The years of the decade stay visible under the year layer.
  expect(palace.palaceShowYear).toBe(1990);
});

test.each([CharType.SANHE, CharType.FEIXING, CharType.SIHUA])(
  'a year of the child limit takes its own palace as decade and year, style %i',
  (charType) => {
    // 1986 is age 3, whose palace is the third of the child limit. Counted back from 命宫 on 寅, that
    // is 酉, although 1986 is a 寅 year.
    const chart = man(charType);
    layYear(chart, 1986, false);
    const palace = palaceOf(chart, '酉');
    expect([palace.daxianPalaceName.name, palace.liunianPalaceName.name]).toEqual(['命宫', '命宫']);
    expect(palace.palaceShowLiuyue.lunarMonth).toBe(1);
    expect(palace.palaceShowLiuyue.getGanZhiDesc?.()).toBe('庚寅');
    // Age and year are numbers and are added here, so 0 means that neither is shown.
    expect(around(chart, (each) => each.palaceShowAge + each.palaceShowYear)).toBe(
      '0 0 0 0 0 0 0 0 0 0 0 0',
    );
    // 癸 of 癸酉
    expect(marks(chart, 'daXianStarDecorate')).toBe('太阴科 巨门权 破军禄 贪狼忌');
    // The flowing stars of the decade that was shown before are gone.
    expect(flowing(chart, DA_XIAN)).toBe('');
  },
);

test('a year of the first decade brings that decade when none is chosen', () => {
  const chart = man();
  // The clock stands at 2010, so arranging the chart has laid the decade on 辰.
  expect(palaceOf(chart, '寅').daxianPalaceName.name).not.toBe('命宫');
  layYear(chart, 1990, false);
  expect(palaceOf(chart, '寅').daxianPalaceName.name).toBe('命宫');
});

test('days and hours run on from the palace of their month and day', () => {
  const chart = man();
  chart.arrangeDaxian(branch('寅'));
  layYear(chart, 1990);
  chart.arrangeLiuyue(palaceOf(chart, '午'), 1);
  // Days go round the twelve palaces, so each palace gets every twelfth day: 1, 13 and 25 where
  // the month begins.
  expect(palaceOf(chart, '午').palaceShowLiurisLit).toEqual([1, 13, 25]);
  expect(palaceOf(chart, '巳').palaceShowLiurisLit).toEqual([12, 24]);
  // 亥 is five places after 午 and receives day 30, the last one laid.
  expect(palaceOf(chart, '亥').palaceShowLiurisLit).toEqual([6, 18, 30]);

  // Lunar 1999-11-25 is 2000-01-01, a 戊午 day; its 寅 hour is 甲寅.
  chart.arrangeLiuri(palaceOf(chart, '申'), 1999, 11, 25);
  // The marks of 戊. The day is computed from the arguments, not from the year 1990 that is laid on
  // the chart.
  expect(marks(chart, 'dayStarDecorate')).toBe('右弼科 天机忌 太阴权 贪狼禄');
  expect(flowing(chart, LIU_RI)).toContain('日马申');
  expect(palaceOf(chart, '申').palaceShowLiushiList).toEqual([1]);
  // Hour 1 is on 申, so hour 3 is two places on, on 戌. The palace of an hour need not have the
  // hour's own branch.
  const hour = present(chart.findPalaceByHour(3));
  expect(hour.dizhi.name).toBe('戌');
  chart.arrangeLiushi(hour, 1999, 11, 25);
  // The marks of 甲, the stem of the hour.
  expect(marks(chart, 'hourStarDecorate')).toBe('太阳忌 廉贞禄 武曲科 破军权');
  expect(flowing(chart, LIU_SHI)).toContain('时禄寅');
  expect(hour.liushiPalaceName.liuShiName?.()).toBe('时命');
});

test('a day that the month lacks fails before anything changes', () => {
  const chart = man();
  layAll(chart);
  const palace = palaceOf(chart, '子');
  // Both calls compute the day before they touch a palace; if a name were laid first, the
  // comparison below would fail.
  const before = snapshot(chart);
  // The third month of 1990 has 29 days.
  expect(() => chart.arrangeLiuri(palace, 1990, 3, 30)).toThrow('only 29 days');
  expect(() => chart.arrangeLiushi(palace, 1990, 3, 30)).toThrow('only 29 days');
  expect(snapshot(chart)).toEqual(before);
});

test('flowing stars stay away when they are switched off', () => {
  // Set before man(), since arranging the chart already lays a decade.
  configure(({ ziweiCharSet }) => {
    ziweiCharSet.sanheSet.showLiuYao = false;
  });
  const chart = man();
  layAll(chart);
  expect(around(chart, ({ liuYaoMap }) => liuYaoMap.size)).toBe('0 0 0 0 0 0 0 0 0 0 0 0');
});

test('转宫 labels', () => {
  const chart = man();
  chart.addZhuanGongInfo('XU', PalaceLayerEnum.BEN_MING);
  // 戌 is the natal 财 palace, so seen from itself it is the 命 of 财. The labels run backwards, which
  // makes 酉 the 兄.
  expect([palaceOf(chart, '戌').zhuanGong, palaceOf(chart, '酉').zhuanGong]).toEqual([
    '财之命',
    '财之兄',
  ]);
  chart.clearZhuanGongInfo();
  expect(palaceOf(chart, '戌').zhuanGong).toBe('');
});

/** Everything that a chart shows, as plain data. */
function snapshot(chart: ArrangeChartFactory): unknown {
  // JSON would write a Map as an empty object, so its entries are spread into an array. Functions
  // drop out.
  const text = JSON.stringify([...chart.getPalaceMap().values()], (_, value: unknown) =>
    value instanceof Map ? [...value] : value,
  );
  // The parsed copy shares nothing with the chart, so later layers cannot change a snapshot
  // already taken.
  return JSON.parse(text);
}

/** The natal part of a palace, which no layer may change. */
const natal = (palace: Palace): unknown => [
  palace.getGanZhiDesc(),
  palace.benmingPalaceName.name,
  palace.zhangSheng.name,
  palace.boshiStar.name,
  palace.getAgeRangeDesc(),
  palace.daxian.yearGanZhiList,
  palace.starInfoList.map((info) => [
    info.star.code,
    info.starStatus,
    info.shengNianStarDecorate.code,
    info.mingStarDecorate.code,
    info.outterStarDecorate.code,
    info.innerStarDecorate.code,
  ]),
];

describe('six layers laid and taken off leave the natal chart as arranged', () => {
  const options: Record<string, (userConfig: UserConfig) => void> = {
    'default options': () => {},
    'fewer stars': ({ ziweiCharSet }) => {
      ziweiCharSet.sanheSet.showSmallStar = false;
      ziweiCharSet.feixingSet.showSmallStar = false;
      ziweiCharSet.feixingSet.showGod = false;
      ziweiCharSet.sihuaSet.showGod = false;
    },
    'no flowing stars': ({ ziweiCharSet }) => {
      ziweiCharSet.sanheSet.showLiuYao = false;
    },
    'both 天马': ({ ziweiCharSet }) => {
      ziweiCharSet.starCharSet.tianMaSet = 'all';
    },
    '天马 by month': ({ ziweiCharSet }) => {
      ziweiCharSet.starCharSet.tianMaSet = 'month';
    },
    'other late-Zi and leap-month rules': ({ ziweiCharSet, eightCharSet }) => {
      ziweiCharSet.commonSet.zishiSet = 'currentDay';
      ziweiCharSet.commonSet.leapMonthSet = 'nextMonth';
      eightCharSet.zishiSet = 'nextDay';
    },
    'other 四化 rows': ({ ziweiCharSet }) => {
      const { sihuaStarSet } = ziweiCharSet;
      for (const stem of Object.keys(sihuaStarSet)) {
        Object.assign(sihuaStarSet, { [stem]: 'other' });
      }
    },
  };
  const styles = [CharType.SANHE, CharType.FEIXING, CharType.SIHUA];

  test.each(Object.keys(options))('%s', (name) => {
    configure(options[name]);
    for (const charType of styles) {
      // A negative month is a leap month, and 23:30 lies in the late 子 hour, so the options for
      // both rules have something to act on.
      const chart = arrange(lunarBirth([1984, -10, 20, 23, 30], GenderEnum.FEMAIL), charType);
      const arranged = [...chart.getPalaceMap().values()].map(natal);
      const ming = present(chart.getBenmingPalace()).dizhi;
      // The state to return to is the one after a reset, so a first reset comes before the
      // snapshot.
      chart.resetBenming(ming);
      const reset = snapshot(chart);

      const decade = [...chart.getPalaceSortMap().values()][2];
      chart.arrangeDaxian(present(decade).dizhi);
      // The fifth year of the chosen decade, so year and decade belong together.
      const year = present(decade).startYear + 4;
      layYear(chart, year);
      chart.arrangeLiuyue(present(chart.findPalaceByMonth(3)), 3);
      chart.arrangeLiuri(present(chart.findPalaceByDay(5)), year, 3, 5);
      chart.arrangeLiushi(present(chart.findPalaceByHour(3)), year, 3, 5);
      expect([...chart.getPalaceMap().values()].map(natal)).toEqual(arranged);
      // Kept for the styles other than SANHE, where a reset does not lay the ring again.
      const hourRing = around(chart, ({ liunianStar }) => liunianStar.name);

      chart.resetBenming(ming);
      expect([...chart.getPalaceMap().values()].map(natal)).toEqual(arranged);
      if (charType === CharType.SANHE) {
        // In this style a reset brings back everything shown, not just the natal part.
        expect(snapshot(chart)).toEqual(reset);
      } else {
        // In the other styles the ring and the flowing stars of the hour remain after a reset. The
        // decade layer has no flowing stars there, as arrangeDaxian lays them only for SANHE.
        expect(around(chart, ({ liunianStar }) => liunianStar.name)).toBe(hourRing);
        expect(flowing(chart, LIU_SHI) !== '').toBe(name !== 'no flowing stars');
        expect(flowing(chart, DA_XIAN)).toBe('');
      }
    }
  });
});
