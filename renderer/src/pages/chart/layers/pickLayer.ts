import { DEFAULT_LAYER, type LayerKey, type LayerState } from '../../../charts/ziwei/types';

/** The layers below the natal one with the choice that each of them stands on. */
const LEVELS = [
  { layer: 'daxian', field: 'daxianIdx' },
  { layer: 'liunian', field: 'liunianYear' },
  { layer: 'liuyue', field: 'liuyue' },
  { layer: 'liuri', field: 'liuri' },
  { layer: 'liushi', field: 'liushi' },
] as const;

export type PickedLayer = Exclude<LayerKey, 'benming'>;

/**
 * The selection after a click on an entry: that entry's layer, or one level up when the current
 * layer stands on this very entry. The choices above stay, those below go.
 */
export function pickLayer(current: LayerState, layer: PickedLayer, value: number): LayerState {
  const depth = LEVELS.findIndex((level) => level.layer === layer);
  const next: LayerState = { ...DEFAULT_LAYER };
  for (const { field } of LEVELS.slice(0, depth)) next[field] = current[field];

  const field = LEVELS[depth]?.field;
  if (field && !(current.layer === layer && current[field] === value)) {
    next.layer = layer;
    next[field] = value;
  } else {
    next.layer = LEVELS[depth - 1]?.layer ?? 'benming';
  }
  return next;
}
