import { ZHI_WUXING } from './ganZhi';
import { normalizeStarKeyForWuXing, STAR_WUXING } from './keYing';
import { chongGongOf, MEN_HOME, RING_ORDER, STAR_HOME } from './palaces';
import type { Maybe, QimenChart, QimenPalace, WangShuaiConfig } from './types';
import { normalizeWangShuaiConfig } from './wangShuai';

/** Facts about the whole board that the analysis of a palace needs. */

export function palaceOf(chart: Maybe<QimenChart>, gong: number): QimenPalace | undefined {
  return chart?.palaces?.find((palace) => palace.gong === gong);
}

/** The given configuration, or else the one that the board was built with. */
export function configOf(
  chart: Maybe<QimenChart>,
  config: Maybe<WangShuaiConfig>,
): WangShuaiConfig {
  // A saved board may have a configuration from before 1.0.0.
  return normalizeWangShuaiConfig(
    [config, chart?.applied?.wangShuai].find((given) => given?.bySubject),
  );
}

/** 月令. */
export interface QimenMonth {
  zhi: string;
  wuXing: string;
}

export function monthOf(chart: Maybe<QimenChart>): QimenMonth | undefined {
  const zhi = chart?.timeInfo?.monthGanZhi?.charAt(1) ?? '';
  const wuXing = ZHI_WUXING.get(zhi);
  return wuXing ? { zhi, wuXing } : undefined;
}

export function starWuXingOf(xing: Maybe<string>): string | undefined {
  return STAR_WUXING.get(normalizeStarKeyForWuXing(xing ?? ''));
}

/** Whether every star, and every door, of the outer palaces has its home where `homeFor` says. */
function allAt(
  chart: Maybe<QimenChart>,
  homeFor: (gong: number) => number | undefined,
): { xing: boolean; men: boolean } {
  const palaces = RING_ORDER.map((gong) => palaceOf(chart, gong));
  const all = (homeOf: (palace: QimenPalace) => number | undefined): boolean =>
    palaces.every((palace) => palace && homeOf(palace) === homeFor(palace.gong));
  return {
    xing: all(({ xing }) => STAR_HOME.get(normalizeStarKeyForWuXing(xing ?? ''))),
    men: all(({ men }) => MEN_HOME.get(men ?? '')),
  };
}

/** 伏吟: everything at home. */
export function fuYinOf(chart: Maybe<QimenChart>): { xing: boolean; men: boolean } {
  return allAt(chart, (gong) => gong);
}

/** 反吟: everything opposite its home. */
export function fanYinOf(chart: Maybe<QimenChart>): { xing: boolean; men: boolean } {
  return allAt(chart, chongGongOf);
}
