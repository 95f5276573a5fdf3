import { dizhiFrom } from '../../charts/ziwei/branches';
import type { ChartPalace, LayerKey } from '../../charts/ziwei/types';

/** The palaces, counted backward from 命宫. */
const PALACE_ORDER = Array.from('命兄夫子财疾迁友官田福父');

/**
 * 转宫: every palace as seen from one that is taken for 命宫, such as 夫之财. The first character is
 * that palace's own name in the layer shown.
 */
export function buildZhuanGongMap(
  palaces: readonly ChartPalace[],
  from: string,
  layer: LayerKey,
): Record<string, string> {
  const palace = palaces.find(({ dizhi }) => dizhi === from);
  if (!palace) return {};
  const prefix = shortName(palace, layer);
  return Object.fromEntries(
    PALACE_ORDER.map((name, step) => [dizhiFrom(from, 12 - step), `${prefix}之${name}`]),
  );
}

/** Time layers name their palaces 大夫, 年夫 and so on. */
function shortName({ name, layerName }: ChartPalace, layer: LayerKey): string {
  const inLayer = layer === 'benming' ? undefined : layerName[layer]?.at(-1);
  return inLayer ?? (name === '交友' ? '友' : name.charAt(0));
}
