/*
 * Checks the eight characters of a birth and the luck periods built on them against fixed values.
 * The path runs from `Solar` through `getLunar()` and `getEightChar(sect)` to `getYun(gender,
 * sect)`, then down to periods, flowing years and flowing months. The two sects are separate
 * choices: the first settles the day of a moment from 23:00 on, the second how the distance to a 节
 * becomes the start of luck. A `Lunar` keeps its first `EightChar`, so comparing sects takes a
 * fresh `getLunar()` each time.
 */
import { describe, expect, it } from 'vitest';
import { G_JIA, TianGanCollection } from '../core/tiangan';
import { Lunar, LunarYear, Solar, TenGodRouter, Yun } from './index';

const pillars = (solar: Solar, sect: number) => {
  const eightChar = solar.getLunar().getEightChar(sect);
  return [eightChar.getYear(), eightChar.getMonth(), eightChar.getDay(), eightChar.getTime()];
};

describe('EightChar', () => {
  it('reads everything of a birth', () => {
    // The ten gods are read from the day stem 戊: 己 is the same element with the other polarity, so
    // 劫财, and 丙 is fire, which feeds earth with the same polarity, so 偏印.
    const eightChar = new Solar(2000, 1, 1, 12).getLunar().getEightChar(2);
    expect([
      [eightChar.getYear(), eightChar.getMonth(), eightChar.getDay(), eightChar.getTime()],
      [eightChar.getYearWuXing(), eightChar.getMonthWuXing(), eightChar.getTimeWuXing()],
      [eightChar.getYearNaYin(), eightChar.getMonthNaYin(), eightChar.getDayNaYin()],
      [eightChar.getYearGanTenGod(), eightChar.getMonthGanTenGod(), eightChar.getDayGanTenGod()],
      [eightChar.getYearZhiTenGods(), eightChar.getMonthZhiTenGods(), eightChar.getDayZhiTenGods()],
      [eightChar.getYearDiShi(), eightChar.getMonthDiShi(), eightChar.getDayDiShi()],
      [eightChar.getYearXunKong(), eightChar.getMonthXunKong(), eightChar.getDayXunKong()],
      eightChar.getTimeHiddenGan(),
    ]).toEqual([
      ['己卯', '丙子', '戊午', '戊午'],
      ['土木', '火水', '土火'],
      ['城头土', '涧下水', '天上火'],
      ['劫财', '偏印', '比肩'],
      [['正官'], ['正财'], ['正印', '劫财']],
      ['病', '胎', '帝旺'],
      ['申酉', '申酉', '子丑'],
      ['丁', '己'],
    ]);
  });

  it('keeps or moves the day from 23:00 by the sect', () => {
    const late = new Solar(2000, 1, 1, 23, 30);
    // Only the day differs between the sects. The hour is 甲子 in both, because it is counted from
    // the stem of the next day, 己.
    expect(pillars(late, 1)).toEqual(['己卯', '丙子', '己未', '甲子']);
    expect(pillars(late, 2)).toEqual(['己卯', '丙子', '戊午', '甲子']);
    // From 23:00 on `getTimeGan` follows the stem of this day, `getTime` that of the next day.
    const eightChar = new Solar(2000, 1, 7, 23, 30).getLunar().getEightChar(2);
    expect([eightChar.getDay(), eightChar.getTimeGan(), eightChar.getTime()]).toEqual([
      '甲子',
      '甲',
      '丙子',
    ]);
    // Follows `getTime`, thus 丙子, and not the stem that `getTimeGan` gives.
    expect(eightChar.getTimeNaYin()).toBe('涧下水');
  });

  it('keeps the first eight characters of a date, whatever sect is asked later', () => {
    const lunar = new Solar(2000, 1, 1, 23, 30).getLunar();
    const first = lunar.getEightChar(1);
    // `toBe` compares identity: the second call returns the same object and its sect 2 has no
    // effect.
    expect(lunar.getEightChar(2)).toBe(first);
    expect(first.getDay()).toBe('己未');
  });

  it('takes the void of the year from the lunar year', () => {
    // This day lies after the lunar new year but before 立春. The year pillar is still 癸亥, while the
    // void is that of 甲子, the new lunar year; 癸亥 itself would give 子丑.
    const eightChar = new Solar(1984, 2, 3, 12).getLunar().getEightChar();
    expect([eightChar.getYear(), eightChar.getYearXunKong()]).toEqual(['癸亥', '戌亥']);
  });

  it('names the ten gods of a 甲 day', () => {
    const router = new TenGodRouter(G_JIA);
    const names = TianGanCollection.tianGanList.map((gan) => router.getGanTenGod(gan).name?.());
    expect(names.join(' ')).toBe('比肩 劫财 食神 伤官 偏财 正财 七杀 正官 偏印 正印');
    // 巳 hides 丙, 戊 and 庚, read here against 甲.
    expect(router.getHiddenGenTenGodNams('巳')).toEqual(['食神', '偏财', '七杀']);
  });
});

describe('Yun', () => {
  const yun = (solar: Solar, gender: number, sect: number) =>
    solar.getLunar().getEightChar(2).getYun(gender, sect);

  // The 节 that follow: 立春 2024-02-04 16:27, 惊蛰 03-05 10:22, 大雪 12-06 23:17.
  it.each([
    ['three days to the minute', new Solar(2024, 2, 1, 16, 27), 0, 2, '1年0月0日0时'],
    ['a minute less', new Solar(2024, 2, 1, 16, 28), 0, 2, '0年11月29日22时'],
    ['a day and eleven blocks', new Solar(2024, 3, 3, 11, 30), 1, 1, '0年7月20日0时'],
    ['23:17 as the block of 亥', new Solar(2024, 12, 6, 21, 30), 1, 1, '0年0月0日0时'],
  ])('starts luck after %s', (_, birth, gender, sect, expected) => {
    // Three days make a year. Sect 2 counts minutes: 4320 to a year, 360 to a month, 12 to a day,
    // so 4319 give 11 months, 29 days and 22 hours. Sect 1 counts days as four months and two-hour
    // blocks as ten days: one day and eleven blocks give 4 months and 110 days, or 7 months and 20
    // days.
    expect(yun(birth, gender, sect).getYunStartDesc()).toBe(`出生后${expected}起运`);
  });

  it('runs forward for men of yang years and women of yin years', () => {
    // 2023 is a 癸 year and so yin, 2024 a 甲 year and so yang. Each inner pair holds gender 1, the
    // man, before gender 0.
    const [yin, yang] = [new Solar(2023, 6, 1), new Solar(2024, 6, 1)];
    expect([yin, yang].map((s) => [yun(s, 1, 2).isForward(), yun(s, 0, 2).isForward()])).toEqual([
      [false, true],
      [true, false],
    ]);
  });

  it('lays out the periods of a life', () => {
    // 大雪 1999-12-07 21:47 to the birth: 24 days and 7 blocks, so 8 years, 2 months, 10 days.
    const luck = yun(new Solar(2000, 1, 1, 12), 1, 1);
    expect(luck.getStartSolar().toYmd()).toBe('2008-03-11');
    const shown = luck
      .getDaYunList()
      .slice(0, 3)
      .map((d) => [
        d.getGan().name + d.getDizhi().name,
        d.getStartYear(),
        d.getEndYear(),
        d.getStartAge(),
        d.getEndAge(),
        d.getLiuNianList().length,
        d.getMissing(),
      ]);
    // A man of the yin year 己卯 runs backward, so the pillars step down from the month pillar 丙子.
    // The first row covers the nine years before luck starts in 2008. Ages are nominal, with 1999
    // as 1.
    expect(shown).toEqual([
      ['丙子', 1999, 2007, 1, 9, 9, '申酉'],
      ['乙亥', 2008, 2017, 10, 19, 10, '申酉'],
      ['甲戌', 2018, 2027, 20, 29, 10, '申酉'],
    ]);
    const current = luck.computeCurDaYun(new Lunar(2024, 1, 1));
    const year = current.getCurLiuNian(new Lunar(2024, 1, 1));
    expect([current.getIndex(), year?.getYear(), year?.fetchStartAgeDesc()]).toEqual([
      2,
      2024,
      '26岁',
    ]);
    // A date past the last period gives the last one, and one past a period's end gives its last
    // year, but a date before the period gives nothing.
    expect(luck.computeCurDaYun(new Lunar(2300, 1, 1)).getIndex()).toBe(9);
    expect(current.getCurLiuNian(new Lunar(2300, 1, 1))?.getYear()).toBe(2027);
    expect(current.getCurLiuNian(new Lunar(2000, 1, 1))).toBeUndefined();
  });

  it('opens each flowing month with its own 节, the twelfth with that of the next January', () => {
    const luck = yun(new Solar(2000, 1, 1, 12), 1, 1);
    // Period 2 starts in 2018, so its entry 6 is 2024.
    const year = luck.getDaYunList()[2]?.getLiuNianList()[6];
    const months = year?.getLiuYueList() ?? [];
    const shown = months.map((m) => `${m.getGan().name}${m.getDizhi().name} ${m.getJieDateStr()}`);
    expect(shown).toEqual([
      '丙寅 2/4',
      '丁卯 3/5',
      '戊辰 4/4',
      '己巳 5/5',
      '庚午 6/5',
      '辛未 7/6',
      '壬申 8/7',
      '癸酉 9/7',
      '甲戌 10/8',
      '乙亥 11/7',
      '丙子 12/6',
      '丁丑 1/5',
    ]);
    // Month −2 is the leap second month, which must lead to flowing month 2 without the sign.
    expect(year?.getCurLiuYue(new Lunar(2023, -2, 1)).getMonth()).toBe(2);
  });

  it('reaches the flowing years of the forty-second century', () => {
    // The periods add about ninety years to the birth, so the tables must work well past 4099.
    const luck = yun(new Solar(4099, 12, 31, 23, 30), 1, 2);
    const last = luck.getDaYunList().at(-1)?.getLiuNianList().at(-1);
    expect(last?.getYear()).toBeGreaterThan(4180);
    expect(last?.getLiuYueList()).toHaveLength(12);
    for (let year = 4000; year <= 4200; year++) {
      // A lunar month has 29 or 30 days; a year without a month 12 gives `undefined` and fails as
      // well.
      expect(new LunarYear(year).getMonth(12)?.dayCount).toBeGreaterThan(28);
    }
  });

  it('knows the voids of the sixty-cycle', () => {
    const [jia, gui] = [G_JIA, TianGanCollection.fetchTianGanByIndex(10)];
    // June lies far from both 立春 and the lunar new year, so 1984 is plainly 甲子 and 1983 癸亥.
    const [zi, hai] = [new Solar(1984, 6, 1), new Solar(1983, 6, 1)].map((s) =>
      s.getLunar().getEightChar().getYearZhiEnum(),
    );
    // Ten stems leave two of the twelve branches over: the run from 甲子 to 癸酉 lacks 戌亥, the one
    // from 甲寅 to 癸亥 lacks 子丑.
    expect(zi && hai && [Yun.computeMissing(jia, zi), Yun.computeMissing(gui, hai)]).toEqual([
      '戌亥',
      '子丑',
    ]);
  });
});
