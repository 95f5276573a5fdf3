import { CharType } from '@vondrel/engine';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { applyChartLayer, buildChart } from './arrange';
import type { PersonInput } from '../../birth/types';
import { type ChartData, DEFAULT_LAYER, type LayerKey, type LayerState } from './types';

// A man of 甲子: 命宫 丙寅, 火六局, decades forward from 寅 6-15.
const jia: PersonInput = {
  name: '甲',
  gender: 'male',
  dateType: 'lunar',
  year: 1984,
  month: 1,
  day: 10,
  hour: 0,
  minute: 30,
};
// A woman of 庚午: 命宫 己卯, 土五局, decades backward from 卯 5-14.
const geng: PersonInput = {
  name: '庚',
  gender: 'female',
  dateType: 'lunar',
  year: 1990,
  month: 5,
  day: 10,
  hour: 6,
  minute: 0,
};

const at = (choice: Partial<LayerState>): LayerState => ({ ...DEFAULT_LAYER, ...choice });

/** The selections from 本命 down to 流时, each keeping the choices above it. */
function descent(daxianIdx: number, liunianYear: number): LayerState[] {
  const choices = { daxianIdx, liunianYear, liuyue: 3, liuri: 5, liushi: 3 };
  const layers: LayerKey[] = ['benming', 'daxian', 'liunian', 'liuyue', 'liuri', 'liushi'];
  return layers.map((layer, depth) =>
    at({ ...Object.fromEntries(Object.entries(choices).slice(0, depth)), layer }),
  );
}

/** Where each layer has its 命宫. */
function mingOf(chart: ChartData): string {
  const names = {
    benming: '命宫',
    daxian: '大命',
    liunian: '年命',
    liuyue: '月命',
    liuri: '日命',
    liushi: '时命',
  };
  return Object.entries(names)
    .map(([key, name]) => chart.palaces.find((p) => p.layerName[key as LayerKey] === name)?.dizhi)
    .join('');
}

const styles = [CharType.SANHE, CharType.FEIXING, CharType.SIHUA];

beforeAll(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  // The current decade depends on the clock.
  vi.useFakeTimers({ now: new Date(2026, 5, 1), toFake: ['Date'] });
});
afterAll(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});
beforeEach(() => {
  buildChart(geng, CharType.SIHUA, {});
});

describe('two persons in turn', () => {
  // 命宫, 大命 … 时命 by hand: a year stands on its branch; 正月 lies as far from the year's 命宫 as
  // 寅 from the natal one; days and hours count forward from there.
  const walks: [PersonInput, LayerState[], string[]][] = [
    // In 2026 he is in the decade of 巳 (36-45), she in that of 子 (35-44).
    [jia, descent(1, 2000), ['寅巳', '寅卯', '寅卯辰', '寅卯辰午', '寅卯辰午戌', '寅卯辰午戌子']],
    [geng, descent(1, 2010), ['卯子', '卯寅', '卯寅寅', '卯寅寅卯', '卯寅寅卯未', '卯寅寅卯未酉']],
  ];

  test.each(styles)('each sees only their own palaces, down and up again (style %i)', (style) => {
    const charts = walks.map(([person]) => buildChart(person, style));
    for (const depth of [0, 1, 2, 3, 4, 5, 4, 3, 2, 1, 0]) {
      walks.forEach(([person, layers, expected], i) => {
        const chart = applyChartLayer(charts[i]!, layers[depth]!);
        expect(chart.person).toBe(person);
        expect(mingOf(chart)).toBe(expected[depth]);
      });
    }
  });

  test.each(styles)('a layer is the same whatever was shown before (style %i)', (style) => {
    const childhood = at({ layer: 'liunian', daxianIdx: -1, liunianYear: 1986 });
    const selections = [
      ...descent(1, 2000),
      childhood,
      ...descent(3, 2024),
      at({ layer: 'daxian', daxianIdx: -1 }),
    ];
    const fresh = selections.map((layer) => applyChartLayer(buildChart(jia, style), layer));
    const chart = buildChart(jia, style);
    for (const i of [...selections.keys(), ...[...selections.keys()].reverse()]) {
      expect(applyChartLayer(chart, selections[i]!)).toEqual(fresh[i]);
    }
  });

  test('岁建 of a natal chart stands on the branch of the birth year, whatever decade it is', () => {
    for (const [person, year] of [
      [jia, '子'],
      [geng, '午'],
    ] as const) {
      const { palaces } = buildChart(person, CharType.SANHE);
      expect(palaces.find(({ liunianStar }) => liunianStar === '岁建')?.dizhi).toBe(year);
    }
  });

  test('a layer follows the rules of its chart, whatever was cast since', () => {
    const other = { 'mingpan.sihuaStar.geng': 'YWFT' };
    const [chart, year] = [buildChart(geng, CharType.SIHUA, other), descent(1, 2020)[2]!];
    const before = applyChartLayer(chart, year);
    const usual = applyChartLayer(buildChart(geng, CharType.SIHUA, {}), year);
    expect(applyChartLayer(chart, year)).toEqual(before);
    expect(before.palaces).not.toEqual(usual.palaces);
  });

  test('a birth that cannot be arranged leaves the other chart whole', () => {
    const chart = buildChart(jia, CharType.SANHE);
    const year = descent(1, 2000)[2]!;
    const before = applyChartLayer(chart, year);
    expect(() => buildChart({ ...jia, month: 5, isLeap: true })).toThrow();
    expect(applyChartLayer(chart, year)).toEqual(before);
  });
});
