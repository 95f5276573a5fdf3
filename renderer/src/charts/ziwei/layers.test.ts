/*
 * Checks which jumps between natal chart, decade and year are allowed and which selection they
 * lead to. The cases run against a small made-up chart with two decades and the childhood years
 * before them.
 */
import { expect, test } from 'vitest';
import { applyChartLayerJump, canJumpToDaxianByAge } from './layers';
import { type ChartData, DEFAULT_LAYER, type LayerJump, type LayerState } from './types';

const decade = (dizhi: string, firstYear: number) => ({
  dizhi,
  years: Array.from({ length: 10 }, (_, i) => firstYear + i),
});
/**
 * The cast is enough because the functions under test read just these two fields of a chart.
 */
const chart = {
  daxian: [decade('寅', 1989), decade('卯', 1999)],
  tongXianYears: [1984, 1985, 1986, 1987, 1988],
} as ChartData;

const at = (choice: Partial<LayerState>): LayerState => ({ ...DEFAULT_LAYER, ...choice });
/**
 * An index of −1 selects 童限, whose years come from `tongXianYears`.
 */
const inDecade = (daxianIdx: number) => at({ layer: 'daxian', daxianIdx });
/**
 * 2000 lies in the second decade, 1999 to 2008.
 */
const inYear = at({ layer: 'liunian', daxianIdx: 1, liunianYear: 2000 });

// An expected null stands for a jump that is refused as well as for one that would change nothing.
test.each<[string, LayerState, LayerJump, LayerState | null]>([
  ['natal → natal', DEFAULT_LAYER, { kind: 'benming' }, null],
  ['year → natal', inYear, { kind: 'benming' }, DEFAULT_LAYER],
  ['natal → decade', DEFAULT_LAYER, { kind: 'daxian', dizhi: '卯' }, inDecade(1)],
  ['decade → the same', inDecade(1), { kind: 'daxian', dizhi: '卯' }, null],
  ['a branch without a decade', DEFAULT_LAYER, { kind: 'daxian', dizhi: '酉' }, null],
  ['year → its decade', inYear, { kind: 'daxian' }, inDecade(1)],
  ['natal → no decade', DEFAULT_LAYER, { kind: 'daxian' }, null],
  ['decade → its year', inDecade(1), { kind: 'liunian', year: 2000 }, inYear],
  ['decade → a year of another', inDecade(1), { kind: 'liunian', year: 1989 }, null],
  ['natal → year', DEFAULT_LAYER, { kind: 'liunian', year: 2000 }, null],
  [
    '童限 → its year',
    inDecade(-1),
    { kind: 'liunian', year: 1986 },
    at({ layer: 'liunian', daxianIdx: -1, liunianYear: 1986 }),
  ],
  ['童限 → a later year', inDecade(-1), { kind: 'liunian', year: 1989 }, null],
])('%s', (_, layer, jump, expected) => {
  expect(applyChartLayerJump(chart, layer, jump)).toEqual(expected);
});

test('an age leads to its decade from every layer but that decade', () => {
  const from = (layer: LayerState, dizhi: string) => canJumpToDaxianByAge(chart, layer, dizhi);
  expect(from(inDecade(1), '卯')).toBe(false);
  expect(from(inDecade(1), '寅')).toBe(true);
  // The year shown already belongs to this decade, yet going back up to the decade layer is a real
  // change.
  expect(from(inYear, '卯')).toBe(true);
  expect(from(inYear, '酉')).toBe(false);
});
