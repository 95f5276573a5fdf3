import type { Settings } from '../../chart/types';
import { paipanAllowsShushu } from '../../lib/paipanList';
import { type ChartOpenChoice, choiceOptions, normalizeChoice } from '../open/openChoice';

export const PAN_KIND_LABELS = [
  { key: 'both', label: '紫微+八字' },
  { key: 'ziwei', label: '仅紫微' },
  { key: 'char8', label: '仅八字' },
] as const satisfies { key: ChartOpenChoice; label: string }[];

/** The charts that a new person opens as at first: the wish of the caller, as far as settings go. */
export function initialPanKind(settings: Settings, wish: ChartOpenChoice): ChartOpenChoice {
  const charts = (settings['mingpan.charList'] || 'ziwei,eightChar').split(',');
  const navigation = settings['nav.paipanList'];
  const ziwei = paipanAllowsShushu(navigation, 'ziwei') && charts.includes('ziwei');
  const char8 = paipanAllowsShushu(navigation, 'char8') && charts.includes('eightChar');
  if ((wish === 'ziwei' && ziwei) || (wish === 'char8' && char8)) return wish;
  const kind = ziwei && char8 ? 'both' : char8 ? 'char8' : 'ziwei';
  return normalizeChoice(kind, choiceOptions(settings));
}
