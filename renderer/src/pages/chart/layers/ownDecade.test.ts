import { expect, test } from 'vitest';
import { type ChartData, DEFAULT_LAYER, type LayerState } from '../../../charts/ziwei/types';
import { withOwnDecade } from './ownDecade';

const chart = {
  tongXianYears: [1984, 1985],
  daxian: [{ years: [1986, 1987] }, { years: [1988, 1989] }],
} as ChartData;

const year = (daxianIdx: number | null, liunianYear: number | null): LayerState => ({
  ...DEFAULT_LAYER,
  layer: 'liunian',
  daxianIdx,
  liunianYear,
});

test.each([
  [year(0, 1987), 0],
  [year(0, 1988), 1],
  [year(1, 1984), -1],
  // Unchanged if the year is beyond all decades, or if no year is chosen.
  [year(1, 2100), 1],
  [year(1, null), 1],
  [year(null, 1988), null],
])('%j', (layer, daxianIdx) => {
  expect(withOwnDecade(chart, layer)).toEqual({ ...layer, daxianIdx });
});
