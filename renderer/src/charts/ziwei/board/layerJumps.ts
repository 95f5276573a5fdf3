import { canJumpToDaxianByAge, canJumpToLiunianByYear } from '../layers';
import type { ChartData, ChartPalace, LayerJump, LayerState } from '../types';
import type { NavActions } from './palace/NavSpan';

/** Where the hot spots of a palace lead. */
export type PalaceJumps = Partial<Record<keyof NavActions, LayerJump>>;

/** The jumps that a palace offers in a time layer; none where nothing would change. */
export function navOf(data: ChartData, layer: LayerState, p: ChartPalace): PalaceJumps {
  const jumps: PalaceJumps = {};
  if (p.ageRange && canJumpToDaxianByAge(data, layer, p.dizhi))
    jumps.age = { kind: 'daxian', dizhi: p.dizhi };
  if (layer.layer === 'benming') return jumps;
  jumps.benmingName = { kind: 'benming' };
  const year = p.palaceShowYear;
  if (year !== null && canJumpToLiunianByYear(data, layer, year))
    jumps.year = { kind: 'liunian', year };
  if (layer.layer === 'liunian' && layer.daxianIdx !== null && (p.daxianName || p.layerName.daxian))
    jumps.daxianName = { kind: 'daxian' };
  return jumps;
}
