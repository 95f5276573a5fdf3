import { DEFAULT_LAYER, type LayerKey, type LayerState } from '../../../charts/ziwei/types';

/** The layers below the natal one, each with the field that stores its choice. */
const LEVELS = [
  { layer: 'daxian', field: 'daxianIdx' },
  { layer: 'liunian', field: 'liunianYear' },
  { layer: 'liuyue', field: 'liuyue' },
  { layer: 'liuri', field: 'liuri' },
  { layer: 'liushi', field: 'liushi' },
] as const;

export type PickedLayer = Exclude<LayerKey, 'benming'>;

/**
 * The layer after a click on an entry. A click on the entry of the current layer goes up one level.
 * The choices above are kept, those below are cleared.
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
