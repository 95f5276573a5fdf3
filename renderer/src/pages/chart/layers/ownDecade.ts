import { daxianYearsOf } from '../../../charts/ziwei/layers';
import type { ChartData, LayerState } from '../../../charts/ziwei/types';

/**
 * Moves the layer to the decade that contains its year. Another birth hour shifts the decades, so
 * the year that the user looks at may fall into another one.
 */
export function withOwnDecade(chart: ChartData, layer: LayerState): LayerState {
  const { daxianIdx, liunianYear: year } = layer;
  if (daxianIdx === null || year === null) return layer;
  if (daxianYearsOf(chart, daxianIdx).includes(year)) return layer;
  const own = [-1, ...chart.daxian.keys()].find((idx) => daxianYearsOf(chart, idx).includes(year));
  return own === undefined ? layer : { ...layer, daxianIdx: own };
}
