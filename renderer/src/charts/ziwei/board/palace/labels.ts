/*
 * Builds the texts and tooltips for the lower part of a palace from values the palace already
 * holds. The year and month layers have labels of their own; any other layer, or none, falls back
 * to an age or a year. Missing values become empty strings, so no label reads "null".
 */
import type { ChartPalace, LayerKey } from '../../types';

export const TIP_AGE = '点此排大限（本宫为大命）';
export const TIP_BENMING = '回本命盘';
export const TIP_DAXIAN = '回大限盘';

export function yearTip(year: number | null): string {
  return `点此看 ${year ?? ''} 年流年盘`;
}

/** A number with its unit, or nothing when there is no number. */
function withUnit(value: number | null, unit: string): string {
  // Tests for null alone, so 0 still gives `0岁`.
  return value === null ? '' : `${value}${unit}`;
}

/** The first label of a 四化 palace that follows the time layer. */
export function sihuaDync1(p: ChartPalace, layer?: LayerKey): string {
  if (layer === 'liunian') return p.palaceShowLiuYueDesc ?? '';
  if (layer === 'liuyue') return p.liuyuePalaceName ?? '';
  return withUnit(p.palaceShowAge, '岁');
}

export function sihuaDync2(p: ChartPalace, layer?: LayerKey): string {
  if (layer === 'liunian' || layer === 'liuyue') return p.liunianPalaceName ?? '';
  return withUnit(p.palaceShowYear, '年');
}

export function feixingDyncAge(p: ChartPalace, layer?: LayerKey): string {
  return sihuaDync1(p, layer);
}

/**
 * Differs from sihuaDync2 only in the bare year: 2031 stays `2031` here and becomes `2031年` there.
 */
export function feixingDyncYear(p: ChartPalace, layer?: LayerKey): string {
  if (layer === 'liunian' || layer === 'liuyue') return p.liunianPalaceName ?? '';
  return withUnit(p.palaceShowYear, '');
}

/**
 * An empty range also gives an empty text, not a lone unit.
 */
export function ageText(p: ChartPalace): string {
  return p.ageRange ? `${p.ageRange}岁` : '';
}
