/*
 * Counts how many palaces of one natal chart offer each jump of `navOf` in the natal, decade and
 * year layers, then checks the label texts of single palaces. The chart is built once, before the
 * cases run. Each count first applies the layer to it, because `navOf` needs a chart and a layer
 * that belong together.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import { applyChartLayer, buildChart } from '../arrange';
import { type ChartData, DEFAULT_LAYER, type LayerState } from '../types';
import { CharType } from '@vondrel/engine';
import { navOf } from './layerJumps';
import { feixingDyncYear, sihuaDync1, sihuaDync2 } from './palace/labels';

const person = {
  name: '',
  gender: 'male',
  year: 1984,
  month: 2,
  day: 10,
  hour: 9,
  minute: 0,
  dateType: 'solar',
} as const;
let birth: ChartData;
beforeAll(() => {
  birth = buildChart(person, CharType.SIHUA);
});

/** How many palaces offer each jump. */
function countJumps(layer: LayerState): Record<string, number> {
  const chart = applyChartLayer(birth, layer);
  const counts: Record<string, number> = {};
  // `navOf` sets no key for a jump it does not offer, so counting keys is enough.
  for (const palace of chart.palaces)
    for (const spot of Object.keys(navOf(chart, layer, palace)))
      counts[spot] = (counts[spot] ?? 0) + 1;
  return counts;
}

const decade: LayerState = { ...DEFAULT_LAYER, layer: 'daxian', daxianIdx: 3 };

describe('hot spots', () => {
  it('lead from the natal chart to the decades', () => {
    expect(countJumps(DEFAULT_LAYER)).toEqual({ age: 12 });
  });

  it('lead from a decade to the others, to its ten years and back', () => {
    // The decade that is already open offers no `age` jump, which leaves 11 of 12.
    expect(countJumps(decade)).toEqual({ age: 11, benmingName: 12, year: 10 });
  });

  it('lead from a year to the decades, its own one and the natal chart', () => {
    // Taken from the decade at index 3, the one that `daxianIdx` selects, so that year and decade
    // agree.
    const liunianYear = birth.daxian[3]?.years[4] ?? null;
    expect(countJumps({ ...decade, layer: 'liunian', liunianYear })).toEqual({
      age: 12,
      benmingName: 12,
      daxianName: 12,
    });
  });
});

it('labels a palace by the time layer, and with nothing where the decade does not reach', () => {
  const [inside, outside] = [true, false].map((within) =>
    birth.palaces.find((palace) => (palace.palaceShowYear !== null) === within),
  );
  expect(sihuaDync1(inside!)).toBe(`${inside!.palaceShowAge}岁`);
  expect(sihuaDync2(inside!)).toBe(`${inside!.palaceShowYear}年`);
  expect([sihuaDync1(outside!), sihuaDync2(outside!), feixingDyncYear(outside!)]).toEqual([
    '',
    '',
    '',
  ]);
  // Values that all differ show which field each label reads in which layer.
  const shown = {
    ...inside!,
    liunianPalaceName: '年命',
    liuyuePalaceName: '月兄',
    palaceShowLiuYueDesc: '正月丙',
  };
  expect([sihuaDync1(shown, 'liunian'), sihuaDync2(shown, 'liunian')]).toEqual(['正月丙', '年命']);
  expect([sihuaDync1(shown, 'liuyue'), sihuaDync2(shown, 'liuyue')]).toEqual(['月兄', '年命']);
});
