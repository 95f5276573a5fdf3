/*
 * Finds the growth stage of a stem or of an element at a branch. Both lookups end in stageOf and
 * differ in their start branch and direction.
 */
import { CHANG_SHENG_START, ZhangShengUtil } from '@vondrel/engine';
import { GAN, modulo, ZHI } from './ganZhi';
import type { EarthAs } from './types';

export const CHANG_SHENG_ORDER = ZhangShengUtil.ZHANG_SHENG_LIST.map(({ name }) => name);

/** The 长生 branch of each stem. */
export const GAN_CHANG_SHENG_START: ReadonlyMap<string, string> = new Map(
  [...ZhangShengUtil.ZHANG_SHENG_STAR_MAP].map(([gan, zhi]) => [gan.name, zhi.name]),
);

/**
 * An unknown stem has index -1, whose remainder is -1, so it counts as not yang.
 */
export function isYangGan(gan: string): boolean {
  return GAN.indexOf(gan) % 2 === 0;
}

function stageOf(start: string | undefined, zhi: string, step: 1 | -1): string | undefined {
  const from = ZHI.indexOf(start ?? '');
  const at = ZHI.indexOf(zhi);
  // Going backwards, the sign of the distance turns: from 午 (6) to 巳 (5) is (5 - 6) * -1 = 1, the
  // second stage.
  return from < 0 || at < 0 ? undefined : CHANG_SHENG_ORDER[modulo((at - from) * step, 12)];
}

/** 阳顺阴逆. */
export function changShengOfGan(gan: string, zhi: string): string | undefined {
  return stageOf(GAN_CHANG_SHENG_START.get(gan), zhi, isYangGan(gan) ? 1 : -1);
}

/** By element, always forward. Earth has its 长生 with fire or with water. */
export function changShengOf(
  element: string,
  zhi: string,
  earthAs: EarthAs = 'water',
): string | undefined {
  // `earthAs` has an effect only on 土; the other elements keep their own start.
  const born = element === '土' ? (earthAs === 'water' ? '水' : '火') : element;
  return stageOf(CHANG_SHENG_START.get(born), zhi, 1);
}
