/*
 * Decides where a jump between natal chart, decade and year leads. `targetOf` builds the wanted
 * selection, and `applyChartLayerJump` discards it if it equals the present one. The two `canJump`
 * functions answer beforehand whether a jump by age or year would lead anywhere.
 */
import { type ChartData, DEFAULT_LAYER, type LayerJump, type LayerState } from './types';

/** The index of the decade that sits at a branch, or null. */
function daxianIdxOfDizhi(chart: ChartData, dizhi: string): number | null {
  const index = chart.daxian.findIndex((daxian) => daxian.dizhi === dizhi);
  // The −1 of `findIndex` must not get out, because as a decade index it means 童限.
  return index < 0 ? null : index;
}

/** The years of a decade; those of 童限 for −1. */
export function daxianYearsOf(chart: ChartData, daxianIdx: number): number[] {
  // An index without a decade gives no years, so no year can be chosen in it.
  return daxianIdx === -1 ? chart.tongXianYears : (chart.daxian[daxianIdx]?.years ?? []);
}

export function canJumpToDaxianByAge(chart: ChartData, layer: LayerState, dizhi: string): boolean {
  const index = daxianIdxOfDizhi(chart, dizhi);
  if (index === null) return false;
  return layer.layer !== 'daxian' || layer.daxianIdx !== index;
}

export function canJumpToLiunianByYear(chart: ChartData, layer: LayerState, year: number): boolean {
  // Years are reached from the decade layer alone; from one year to another the way leads back
  // through the decade.
  if (layer.layer !== 'daxian' || layer.daxianIdx === null) return false;
  return daxianYearsOf(chart, layer.daxianIdx).includes(year);
}

function sameLayer(a: LayerState, b: LayerState): boolean {
  // Compares field by field, since a target is usually a new object even when nothing changes.
  return (
    a.layer === b.layer &&
    a.daxianIdx === b.daxianIdx &&
    a.liunianYear === b.liunianYear &&
    a.liuyue === b.liuyue &&
    a.liuri === b.liuri &&
    a.liushi === b.liushi
  );
}

/** The selection that a jump leads to, or null when it is not allowed or changes nothing. */
export function applyChartLayerJump(
  chart: ChartData,
  layer: LayerState,
  jump: LayerJump,
): LayerState | null {
  const next = targetOf(chart, layer, jump);
  return next === null || sameLayer(next, layer) ? null : next;
}

function targetOf(chart: ChartData, layer: LayerState, jump: LayerJump): LayerState | null {
  switch (jump.kind) {
    case 'benming':
      return layer.layer === 'benming' ? null : DEFAULT_LAYER;
    case 'daxian': {
      // Without a branch the present decade is kept, which leads from a year up to its decade. On
      // a layer with no decade chosen this is null.
      const daxianIdx =
        jump.dizhi === undefined ? layer.daxianIdx : daxianIdxOfDizhi(chart, jump.dizhi);
      // Starting from the default clears the year and all finer choices.
      return daxianIdx === null ? null : { ...DEFAULT_LAYER, layer: 'daxian', daxianIdx };
    }
    case 'liunian':
      if (!canJumpToLiunianByYear(chart, layer, jump.year)) return null;
      return {
        ...DEFAULT_LAYER,
        layer: 'liunian',
        daxianIdx: layer.daxianIdx,
        liunianYear: jump.year,
      };
  }
}
