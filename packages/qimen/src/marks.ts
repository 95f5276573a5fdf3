import { ZHI_SAN_HE } from '@vondrel/engine';
import type { GongMap } from './diPan';
import { modulo, xunKongOf, xunShouOf } from './ganZhi';
import { GONG_INFO, gongShift, MEN_HOME_9, QI_YI_ORDER } from './palaces';
import type { QimenTime } from './time';
import type { AnGanMethod, KongToken, MaStar, QimenChart } from './types';

type Pillars = Pick<QimenTime, 'yearGanZhi' | 'monthGanZhi' | 'dayGanZhi' | 'hourGanZhi'>;

const triadOf = (ganZhi: string) => ZHI_SAN_HE.find(({ zhis }) => zhis.includes(ganZhi.charAt(1)));

/** 驿马. */
const horseOf = (ganZhi: string): string | null => triadOf(ganZhi)?.ma ?? null;

/** 丁马: the branch of the 丁 day in the 旬. */
const DING_MA: ReadonlyMap<string, string> = new Map([
  ['甲子', '卯'],
  ['甲戌', '丑'],
  ['甲申', '亥'],
  ['甲午', '酉'],
  ['甲辰', '未'],
  ['甲寅', '巳'],
]);

/**
 * The branch of each horse star that is switched on. 天马 is meant to be the tomb of the month's
 * triad (docs/rules-of-the-craft.md).
 */
export function calcMaXing(time: Pillars, maStars: readonly MaStar[] = []): QimenChart['maXing'] {
  const on = maStars.length > 0 ? maStars : ['hour', 'month', 'ding'];
  return {
    yiMa: on.includes('hour') ? horseOf(time.hourGanZhi) : null,
    tianMa: on.includes('month') ? (triadOf(time.monthGanZhi)?.mu ?? null) : null,
    dingMa: on.includes('ding') ? (DING_MA.get(xunShouOf(time.dayGanZhi)) ?? null) : null,
    yearMa: on.includes('year') ? horseOf(time.yearGanZhi) : null,
    dayMa: on.includes('day') ? horseOf(time.dayGanZhi) : null,
  };
}

/** One entry for each horse in the palace, so that a branch may repeat. */
export function maXingAt(maXing: QimenChart['maXing'], gong: number): string[] {
  const zhis = GONG_INFO[gong]?.zhi ?? [];
  return Object.values(maXing).flatMap((zhi) => (zhi && zhis.includes(zhi) ? [zhi] : []));
}

export function calcXunKong(time: Pillars): Record<KongToken, string[]> {
  return {
    day: xunKongOf(time.dayGanZhi),
    hour: xunKongOf(time.hourGanZhi),
    year: xunKongOf(time.yearGanZhi),
    month: xunKongOf(time.monthGanZhi),
  };
}

/** 暗支: the first branch of the palace. */
export function calcAnZhi(gong: number): string | undefined {
  return GONG_INFO[gong]?.zhi[0];
}

/** 暗干. 飞宫法 is meant to run upward in 阴遁, too. */
export function calcAnGan(
  method: AnGanMethod,
  gong: number,
  men: string | undefined,
  diPan: GongMap,
  { timeGan, zhiShiMenLuoGong }: { timeGan: string; zhiShiMenLuoGong: number },
): string | undefined {
  const methods: Record<AnGanMethod, () => string | undefined> = {
    NONE: () => undefined,
    MEN_DI_PAN: () => diPan[men === undefined ? gong : (MEN_HOME_9.get(men) ?? 0)],
    GONG_FROM8: () => diPan[gongShift(gong, 2)],
    FEI_GONG: () => {
      const position = QI_YI_ORDER.indexOf(timeGan);
      return position < 0 ? undefined : QI_YI_ORDER[modulo(position + gong - zhiShiMenLuoGong, 9)];
    },
  };
  // A stored configuration may hold another text.
  return (methods[method] ?? methods.FEI_GONG)();
}
