import { chosenShushu } from '../../app';
import type { Settings } from '../../settings/types';
import { type ChartOpenChoice, choiceOptions, normalizeChoice } from '../open/openChoice';

export const PAN_KIND_LABELS = [
  { key: 'both', label: '紫微+八字' },
  { key: 'ziwei', label: '仅紫微' },
  { key: 'char8', label: '仅八字' },
] as const satisfies { key: ChartOpenChoice; label: string }[];

/**
 * The charts that are preselected for a new person: those that the caller wants, if the settings
 * allow them.
 */
export function initialPanKind(settings: Settings, wish: ChartOpenChoice): ChartOpenChoice {
  const chosen = chosenShushu(settings);
  if (wish !== 'both' && chosen.includes(wish)) return wish;
  const kind = chosen.length > 1 ? 'both' : chosen[0];
  return normalizeChoice(kind, choiceOptions(settings));
}
