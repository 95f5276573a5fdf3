import { GAN } from './ganZhi';
import { JIU_GONG_ORDER } from './palaces';
import type { Maybe, QimenChart } from './types';

/** 用神: the palace where a stem stands. */
export interface YongShenGong {
  gan: string;
  gong: number;
  layer: 'tian' | 'di';
  label: string;
}

/**
 * The heaven plate comes first. 甲 never stands on a plate and is meant to have no palace
 * (docs/rules-of-the-craft.md).
 */
export function yongShenGongOf(
  chart: Maybe<QimenChart>,
  gan: string,
  label: string,
): YongShenGong | undefined {
  if (!GAN.includes(gan)) return undefined;
  // A saved board may hold other values among its palaces.
  const palaces = (chart?.palaces ?? []).filter((palace) => JIU_GONG_ORDER.includes(palace?.gong));
  const tian = palaces.find((palace) => palace.tianGan === gan);
  if (tian) return { gan, gong: tian.gong, layer: 'tian', label };
  const di = palaces.find((palace) => palace.diGan === gan);
  return di && { gan, gong: di.gong, layer: 'di', label };
}

/** The palaces of the day stem and of the hour stem; one entry when they share it. */
export function yongShenGongsOf(chart: Maybe<QimenChart>): YongShenGong[] {
  const { dayGanZhi = '', hourGanZhi = '' } = chart?.timeInfo ?? {};
  const day = yongShenGongOf(chart, dayGanZhi.charAt(0), '日干');
  const hour = yongShenGongOf(chart, hourGanZhi.charAt(0), '时干');
  return [day, hour?.gong === day?.gong ? undefined : hour].flatMap((found) => found ?? []);
}
