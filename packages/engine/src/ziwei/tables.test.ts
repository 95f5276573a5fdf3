/*
 * Checks the fixed tables of the chart: the star catalogue, the 四化 rows of the stems, the
 * brightness words and the void branches of 旬空. Each test starts from the configuration that
 * configure sets, and some change it halfway. The 四化 table is fetched only once for its group, so
 * these tests also show that the same instance follows later changes of the settings.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { DizhiCollection } from '../core/dizhi';
import { G_JIA, TianGanCollection } from '../core/tiangan';
import { configure } from './chart.fixture';
import { PalaceLayerEnum } from './palaceLayer';
import { A, B, C, D, type StarDecorateRecord, StarDecorateTable } from './starDecorateTable';
import { StarPosition } from './starPosition';
import * as stars from './stars';
import { StarStatusTable } from './starStatusTable';

beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  configure();
});

test('the catalogue holds 115 stars under their own codes', () => {
  // The module also exports its enums, which the prefix filters out.
  const records = Object.entries(stars).filter(([key]) => key.startsWith('S_')) as [
    string,
    stars.StarRecord | stars.LiuStarRecord,
  ][];
  expect(records).toHaveLength(115);
  // Comparing the mismatches with an empty list makes a failure print the wrong entries.
  expect(records.filter(([key, star]) => star.code !== key)).toEqual([]);
  const levels = records.map(([, star]) => star.starLevel);
  expect([0, 1, 2, 3, 4, 5].map((level) => levels.filter((l) => l === level).length)).toEqual([
    14, 4, 14, 37, 36, 10,
  ]);
  const inPalaces = records.filter(([, star]) => star.starLevel <= stars.StarLevelEnum.FOUR);
  // 14 + 4 + 14 + 37 = 69, so no two stars of the first four levels share a name.
  expect(new Set(inPalaces.map(([, star]) => star.name)).size).toBe(69);
});

test('a flowing star is named by its layer', () => {
  const { BEN_MING, DA_XIAN, LIU_NIAN, LIU_YUE, LIU_RI, LIU_SHI } = PalaceLayerEnum;
  const layers = [BEN_MING, DA_XIAN, LIU_NIAN, LIU_YUE, LIU_RI, LIU_SHI];
  expect(layers.map((layer) => stars.S_LIU_YUE.desc(layer)).join(' ')).toBe(
    '大钺 大钺 年钺 月钺 日钺 时钺',
  );
});

describe('四化 table', () => {
  const table = StarDecorateTable.getInstance();
  // Pairs the stars with A, B, C and D by position, so the order of the arguments matters.
  const four = (...chosen: stars.StarRecord[]): Map<stars.StarRecord, StarDecorateRecord> =>
    new Map(chosen.map((star, i) => [star, [A, B, C, D][i] ?? D]));
  const useAlternatives = (): void =>
    configure(({ ziweiCharSet }) => {
      // The settings page stores these texts. The constants don't list all of them.
      Object.assign(ziweiCharSet.sihuaStarSet, {
        jia: 'LPQY',
        wu: 'TYYGJ',
        geng: 'YWFT',
        xin: 'JYWC',
        ren: 'LZFW',
        gui: 'PJYGT',
      });
    });
  // One name for each stem, in the order of the table. A stem with two would show them joined by a
  // comma.
  const keStars = (): string =>
    [...table.fetchStarDecorateTable([C]).values()]
      .map((row) => [...row.keys()].map(({ name }) => name).join())
      .join(' ');

  // Six of the ten names differ between the two lists, one for each stem set in useAlternatives.
  test('the alternatives change only the 科 star of a stem', () => {
    const others = table.fetchStarDecorateTable([A, B, D]);
    expect(keStars()).toBe('武曲 紫微 文昌 天机 右弼 天梁 太阴 文曲 左辅 太阴');
    useAlternatives();
    expect(keStars()).toBe('文曲 紫微 文昌 天机 太阳 天梁 天府 武曲 天府 太阳');
    expect(table.fetchStarDecorateTable([A, B, D])).toEqual(others);
    expect([...table.starDecorateTable.keys()]).toEqual(TianGanCollection.tianGanList);
  });

  test('finds a stem by its whole row or by one star', () => {
    const xin = four(stars.S_JU_MEN, stars.S_TAI_YANG, stars.S_WEN_QU, stars.S_WEN_CHANG);
    const bing = four(stars.S_TIAN_TONG, stars.S_TIAN_JI, stars.S_WEN_CHANG, stars.S_LIAN_ZHEN);
    // A fifth star does not hinder the match, as long as the whole row is there.
    expect(table.findTianGan(bing.set(stars.S_ZI_WEI, A))?.name).toBe('丙');
    expect(table.findTianGan(xin)?.name).toBe('辛');
    // Two stars of the row of 丙 are too few.
    expect(table.findTianGan(four(stars.S_TIAN_TONG, stars.S_TIAN_JI))).toBeUndefined();
    // 太阴 is the 科 star of both 庚 and 癸; the earlier stem is returned.
    expect(table.findTianGanByStarAndDecorate(stars.S_TAI_YIN, 'C')?.name).toBe('庚');
    useAlternatives();
    // 辛 now has 武曲 in place of 文曲, so its former row belongs to no stem.
    expect(table.findTianGan(xin)).toBeUndefined();
    expect(table.starDecorateTable.get(G_JIA)?.get(stars.S_WEN_QU)).toBe(C);
  });
});

// The empty results cover a dot within a row, a row of dots and a star without a row.
test('brightness by star and branch', () => {
  const table = StarStatusTable.getTable();
  const cases = [
    ['S_ZI_WEI', 'ZI', '闲'],
    ['S_QING_YANG', 'YIN', '得'],
    ['S_QING_YANG', 'SI', '利'],
    ['S_YOU_BI', 'SI', ''],
    ['S_TIAN_XING', 'ZI', ''],
    ['S_NIAN_JIE', 'ZI', ''],
    ['S_TIAN_GUI', 'HAI', '平'],
  ] as const;
  for (const [star, dizhi, expected] of cases) {
    expect(table.getStarStatus({ code: star }, { code: dizhi }), star + dizhi).toBe(expected);
  }
  // The 69 stars of levels ONE to FOUR without 年解.
  expect(table.statusTableMap.size).toBe(68);
});

test('旬空 of the sixty years', () => {
  // Ten years from 甲子, 甲戌 and so on leave two branches void.
  const expected = ['戌亥', '申酉', '午未', '辰巳', '寅卯', '子丑'];
  // Year 0 is 甲子. Year 10 is 甲戌, with stem 0 and branch 10, and expects entry 1, 申酉.
  for (let year = 0; year < 60; year++) {
    const stem = TianGanCollection.tianGanList[year % 10];
    const dizhi = DizhiCollection.dizhiList[year % 12];
    if (!stem || !dizhi) throw new Error('no such year');
    const voids = StarPosition.fetchXunKongZhiList(stem, dizhi);
    // Joining the names also fixes the order within the pair.
    expect(voids.map(({ name }) => name).join(''), stem.name + dizhi.name).toBe(
      expected[Math.floor(year / 10)],
    );
  }
});
