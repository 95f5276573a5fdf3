/*
 * Checks the arithmetic of stems and branches, the tables that rest on it (bureaus, the place of
 * 紫微, growth stages) and the general helpers. Sequences are compared as one string of joined
 * names, so a wrong direction or offset shows up as a shifted string. The tests share only
 * constant records and the small joining helper, so they need no setup and no particular order.
 */
import { describe, expect, test } from 'vitest';
import { CHEN, DizhiCollection, HAI, MAO, SI, WEI, WU, YIN, ZI } from './dizhi';
import { G_GUI, G_JI, G_JIA, G_REN, G_WU, G_XIN, G_YI, TianGanCollection } from './tiangan';
import { NumberUtil, ObjectUtil, SeededRandom, StringUtil } from './utils';
import { WuXingJuCollection } from './wuxingju';
import { ZhangShengUtil } from './zhangSheng';

const names = (records: readonly { readonly name: string }[]): string =>
  records.map(({ name }) => name).join('');

describe('branches', () => {
  test('steps wrap both ways', () => {
    // Large and negative steps need a modulo that never goes below zero: 子 is position 0, and 0 -
    // 29 wraps to 7, which is 未. The plain remainder operator would give -5.
    const cases = [
      [ZI, -1, '亥'],
      [YIN, 25, '卯'],
      [CHEN, 12, '辰'],
      [CHEN, -12, '辰'],
      [CHEN, 0, '辰'],
      [ZI, -29, '未'],
    ] as const;
    for (const [start, steps, expected] of cases) {
      expect(DizhiCollection.add(start, steps).name, `${start.name} ${steps}`).toBe(expected);
    }
    expect(names(DizhiCollection.sortDesc(YIN))).toBe('寅丑子亥戌酉申未午巳辰卯');
    expect(names(DizhiCollection.sortAesc(HAI))).toBe('亥子丑寅卯辰巳午未申酉戌');
  });

  test('years, months and hours', () => {
    // Zero is a special case that gives 子; the general formula would give position 1, 丑. Count 11
    // reaches 子 by the formula, as 11 + 1 wraps to 0.
    expect([0, 1, 11, 12].map((n) => DizhiCollection.calFromYinAsOne(n).name).join('')).toBe(
      '子寅子丑',
    );
    expect([1, 10, 11, 12].map((m) => DizhiCollection.calDizhiByMonth(m).name).join('')).toBe(
      '寅亥子丑',
    );
    // Year 4 stands at 子, so 2024 gives 2020 modulo 12 = 4, 辰, and year 0 gives -4, which wraps to
    // 8, 申.
    expect([1984, 2024, 0].map((y) => DizhiCollection.calDizhiByYear(y).name).join('')).toBe(
      '子辰申',
    );
    expect(ObjectUtil.isNull(DizhiCollection.calDizhiByYear(-1))).toBe(true);
    // Blocks begin on odd hours and the minute has no effect. Hour 23 gives 24 / 2 = 12, which
    // wraps to 0, the same block as hour 0.
    const hours = [
      [0, 59, 0],
      [1, 0, 1],
      [2, 59, 1],
      [3, 0, 2],
      [21, 0, 11],
      [22, 59, 11],
      [23, 10, 0],
    ] as const;
    for (const [hour, minute, expected] of hours) {
      expect(DizhiCollection.getTimeZhiIndex(hour, minute), `${hour}:${minute}`).toBe(expected);
    }
  });

  test('a look-up without a match gives the empty record by name, and undefined by position', () => {
    // Compared by identity: a look-up returns the shared constant, not a copy.
    expect(DizhiCollection.fetchDizhiByName('午')).toBe(WU);
    expect(ObjectUtil.isNull(DizhiCollection.fetchDizhiByName('甲'))).toBe(true);
    // One look-up counts from 1 and the other from 0, so 13 and 12 are the first values past the
    // end.
    expect(DizhiCollection.fetchDizhiByIndex(13)).toBeUndefined();
    expect(DizhiCollection.fetchDizhiByCollectionIndex(12)).toBeUndefined();
  });
});

describe('stems', () => {
  test('癸 counts as 0 and as 10', () => {
    expect(TianGanCollection.fetchTianGanByIndex(0)).toBe(G_GUI);
    expect(TianGanCollection.fetchTianGanByIndex(10)).toBe(G_GUI);
    expect([G_GUI.index, G_GUI.sortNumber, TianGanCollection.calTianGanNum(G_GUI)]).toEqual([
      0, 10, 10,
    ]);
    expect(() => TianGanCollection.fetchTianGanByIndex(11)).toThrow('没有数值=11对应的天干');
    expect(names(TianGanCollection.srotAesc(G_REN))).toBe('壬癸甲乙丙丁戊己庚辛');
  });

  test('years, months and hours', () => {
    expect([1984, 1993, 2024].map((y) => TianGanCollection.calTianByYear(y).name).join('')).toBe(
      '甲癸甲',
    );
    // 2024 gives 4 + 7 = 11, then 11 * 2 + 1 = 23, whose last digit 3 is 丙.
    expect(TianGanCollection.calMonthTianGan(2024, 1).name).toBe('丙');
    expect(TianGanCollection.calMonthTianGan(2023, 12).name).toBe('乙');
    // Each day uses up twelve hour stems. For 乙, day position 1, the 亥 hour is 12 + 11 = 23, and
    // stem position 3 is 丁.
    const hours = [
      [G_JIA, ZI, '甲'],
      [G_JIA, HAI, '乙'],
      [G_YI, HAI, '丁'],
      [G_WU, ZI, '壬'],
      [G_XIN, ZI, '戊'],
    ] as const;
    for (const [day, hour, expected] of hours) {
      expect(TianGanCollection.calTianGanByHourZhiAndDayTian(day, hour).name).toBe(expected);
    }
  });
});

test('五行局 by the stem and branch of the Ming palace', () => {
  // Neighbouring stems share a row and neighbouring branches share a bureau, so six characters
  // cover twelve branches; the expected string doubles each one.
  const rows = {
    甲乙: '金水火金水火',
    丙丁: '水火土水火土',
    戊己: '火土木火土木',
    庚辛: '土木金土木金',
    壬癸: '木金水木金水',
  };
  for (const [stems, bureaus] of Object.entries(rows)) {
    for (const stem of TianGanCollection.tianGanList.filter(({ name }) => stems.includes(name))) {
      const found = DizhiCollection.dizhiList.map(
        (dizhi) => WuXingJuCollection.calWuXingJu(stem, dizhi).name[0],
      );
      expect(found.join('')).toBe(Array.from(bureaus, (bureau) => bureau + bureau).join(''));
    }
  }
});

test('紫微 by bureau and lunar day', () => {
  // One character for each lunar day from 1 to 30; the first must also be the startDizhi of the
  // bureau.
  const rows = {
    水二局: '丑寅寅卯卯辰辰巳巳午午未未申申酉酉戌戌亥亥子子丑丑寅寅卯卯辰',
    木三局: '辰丑寅巳寅卯午卯辰未辰巳申巳午酉午未戌未申亥申酉子酉戌丑戌亥',
    金四局: '亥辰丑寅子巳寅卯丑午卯辰寅未辰巳卯申巳午辰酉午未巳戌未申午亥',
    土五局: '午亥辰丑寅未子巳寅卯申丑午卯辰酉寅未辰巳戌卯申巳午亥辰酉午未',
    火六局: '酉午亥辰丑寅戌未子巳寅卯亥申丑午卯辰子酉寅未辰巳丑戌卯申巳午',
  };
  for (const bureau of WuXingJuCollection.orderList) {
    const days = Array.from({ length: 30 }, (_, i) =>
      WuXingJuCollection.calZiWeiDizhi(bureau, i + 1),
    );
    expect(names(days)).toBe(rows[bureau.name as keyof typeof rows]);
    expect(days[0]).toBe(bureau.startDizhi);
  }
});

test('growth stages run forward for yang stems and backward for yin ones', () => {
  // Both 甲 and 乙 reach 死 seven steps after 长生: 甲 forward from 亥 to 午, 乙 backward from 午 to 亥.
  const cases = [
    [G_JIA, HAI, '长生'],
    [G_JIA, WU, '死'],
    [G_YI, WU, '长生'],
    [G_YI, HAI, '死'],
    [G_GUI, MAO, '长生'],
    [G_GUI, YIN, '沐浴'],
    [G_JI, WEI, '冠带'],
    [G_REN, SI, '绝'],
  ] as const;
  for (const [stem, branch, expected] of cases) {
    expect(ZhangShengUtil.fetchZhangSheng(stem, branch).name).toBe(expected);
  }
});

test('utilities', () => {
  // An object whose only value is NaN counts as nothing, but 0 is a value, and so is an empty Map
  // although it has no keys of its own.
  const nothing = [undefined, null, {}, { age: Number.NaN }];
  const something = [{ age: 0 }, { age: Number.NaN, name: '' }, 0, '', new Map()];
  expect(nothing.map((value) => ObjectUtil.isNull(value))).not.toContain(false);
  expect(something.map((value) => ObjectUtil.isNull(value))).not.toContain(true);
  // In JavaScript -3 % 2 is -1, so a comparison with 1 alone would miss negative odd numbers.
  expect([-3, 0, 2, 5].map((value) => NumberUtil.isOdd(value))).toEqual([true, false, false, true]);
  expect(StringUtil.prefixInteger(7, 2)).toBe('07');
  expect(StringUtil.prefixInteger(2024, 4)).toBe('2024');
  // The width also limits the result: of a longer number only the last digits remain.
  expect(StringUtil.prefixInteger(123, 2)).toBe('23');
  // Pins the first number for seed 1, so a change to the generator's sequence is noticed.
  expect(new SeededRandom(1).next()).toBeCloseTo(0.2512, 4);
});
