import { GAN_HE, isPair, KE_BY_NAME, LunarUtil, SHENG_BY_NAME } from '@vondrel/engine';
import type { WuXingRelation } from './types';

/** v modulo n in 0 to n − 1, for negative v too. */
export function modulo(v: number, n: number): number {
  return ((v % n) + n) % n;
}

export const GAN = LunarUtil.GAN.slice(1);
export const ZHI = LunarUtil.ZHI.slice(1);
export const SI_SHENG_ZHI: readonly string[] = '寅巳申亥'.split('');

export const CN_NUM: readonly string[] = ['', ...'一二三四五六七八九'.split('')];

export const GAN_WUXING = LunarUtil.WU_XING_GAN;
export const ZHI_WUXING = LunarUtil.WU_XING_ZHI;
export const WUXING_SHENG = SHENG_BY_NAME;
export const WUXING_KE = KE_BY_NAME;

/** 戊 and 己 stand in the middle and clash with nothing. */
export const GAN_CHONG: readonly string[] = ['甲庚', '乙辛', '丙壬', '丁癸'];

/** The relation of element `a` to element `b`; undefined if one of them is no element. */
export function wuXingRelOf(a = '', b = ''): WuXingRelation | undefined {
  if (!a || !b) return undefined;
  if (a === b) return 'same';
  if (WUXING_SHENG.get(a) === b) return 'sheng';
  if (WUXING_KE.get(a) === b) return 'ke';
  if (WUXING_SHENG.get(b) === a) return 'beiSheng';
  return WUXING_KE.get(b) === a ? 'beiKe' : undefined;
}

export function isGanHe(a: string, b: string): boolean {
  return isPair(GAN_HE, a, b);
}

export function isGanChong(a: string, b: string): boolean {
  return isPair(GAN_CHONG, a, b);
}

export const JIA_ZI_60 = LunarUtil.JIA_ZI;

/** Position in the sixty-cycle, or −1. */
export const jiaZiIndex = LunarUtil.getJiaZiIndex;

/** The head of the pair's 旬, such as 甲子; empty for a text that is no pair. */
export function xunShouOf(pair: string): string {
  const position = jiaZiIndex(pair);
  return position < 0 ? '' : (JIA_ZI_60[position - (position % 10)] ?? '');
}

/** 六仪: the stem under which the 甲 of each 旬 hides. */
export const XUN_SHOU_YI: ReadonlyMap<string, string> = new Map([
  ['甲子', '戊'],
  ['甲戌', '己'],
  ['甲申', '庚'],
  ['甲午', '辛'],
  ['甲辰', '壬'],
  ['甲寅', '癸'],
]);

export function xunShouYiOf(pair: string): string | undefined {
  return XUN_SHOU_YI.get(xunShouOf(pair));
}

/** 旬空: the two branches that the pair's 旬 does not reach. */
export function xunKongOf(pair: string): string[] {
  return jiaZiIndex(pair) < 0 ? [] : [...LunarUtil.getXunKong(pair)];
}
