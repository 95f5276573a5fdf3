import { modulo, SI_SHENG_ZHI } from './ganZhi';
import type { Dun } from './types';

interface GongInfo {
  readonly gua: string;
  readonly direction: string;
  readonly element: string;
  readonly zhi: readonly string[];
}

export const GONG_INFO: Readonly<Record<number, GongInfo>> = {
  1: { gua: '坎', direction: '正北', element: '水', zhi: ['子'] },
  2: { gua: '坤', direction: '西南', element: '土', zhi: ['未', '申'] },
  3: { gua: '震', direction: '正东', element: '木', zhi: ['卯'] },
  4: { gua: '巽', direction: '东南', element: '木', zhi: ['辰', '巳'] },
  5: { gua: '中', direction: '中宫', element: '土', zhi: [] },
  6: { gua: '乾', direction: '西北', element: '金', zhi: ['戌', '亥'] },
  7: { gua: '兑', direction: '正西', element: '金', zhi: ['酉'] },
  8: { gua: '艮', direction: '东北', element: '土', zhi: ['丑', '寅'] },
  9: { gua: '离', direction: '正南', element: '火', zhi: ['午'] },
};

export const JIU_GONG_ORDER: readonly number[] = [1, 2, 3, 4, 5, 6, 7, 8, 9];
/** The outer palaces clockwise on the board, from the north. */
export const RING_ORDER: readonly number[] = [1, 8, 3, 4, 9, 2, 7, 6];

const words = (text: string): readonly string[] => text.split(' ');

export const JIU_XING_ORDER = words('天蓬 天芮 天冲 天辅 天禽 天心 天柱 天任 天英');
export const JIU_MEN_ORDER_9 = words('休门 死门 伤门 杜门 中门 开门 惊门 生门 景门');
export const JIU_SHEN_ORDER = words('值符 螣蛇 太阴 六合 白虎 太常 玄武 九地 九天');
export const JIU_SHEN_ORDER_YANG = words('值符 螣蛇 太阴 六合 勾陈 太常 朱雀 九地 九天');
/** The god style says which names the slots `gouchen` and `zhuque` take. */
export const BA_SHEN_ORDER = words('值符 螣蛇 太阴 六合 gouchen zhuque 九地 九天');
/** 六仪三奇 in the order in which they are laid on the earth plate. */
export const QI_YI_ORDER: readonly string[] = '戊己庚辛壬癸丁丙乙'.split('');

/** Both orders run by home palace, from 1 to 9. */
const homesOf = (names: readonly string[]): ReadonlyMap<string, number> =>
  new Map(names.map((name, i) => [name, i + 1]));
const ringOf = (names: readonly string[]): readonly string[] =>
  RING_ORDER.map((gong) => names[gong - 1] ?? '');

export const STAR_HOME = homesOf(JIU_XING_ORDER);
export const RING_STARS = ringOf(JIU_XING_ORDER);
export const MEN_HOME_9 = homesOf(JIU_MEN_ORDER_9);
export const MEN_HOME: ReadonlyMap<string, number> = new Map(
  [...MEN_HOME_9].filter(([men]) => men !== '中门'),
);
export const RING_MEN = ringOf(JIU_MEN_ORDER_9);

/** Such as 离9; only the number if there is no such palace. */
export function gongTagOf(gong: number): string {
  return `${GONG_INFO[gong]?.gua ?? ''}${gong}`;
}

/** The branches 寅 巳 申 亥 come first. */
export function gongZhisInDisplayOrder(gong: number): string[] {
  const zhis = GONG_INFO[gong]?.zhi ?? [];
  const first = zhis.filter((zhi) => SI_SHENG_ZHI.includes(zhi));
  return [...first, ...zhis.filter((zhi) => !first.includes(zhi))];
}

/** Position on the ring, or −1. */
export function ringIndexOf(gong: number): number {
  return RING_ORDER.indexOf(gong);
}

/** The palace `steps` places clockwise. The centre is not on the ring and stays where it is. */
export function ringShift(gong: number, steps: number): number {
  const position = ringIndexOf(gong);
  return position < 0 ? gong : (RING_ORDER[modulo(position + steps, 8)] ?? gong);
}

export function chongGongOf(gong: number): number | undefined {
  return ringIndexOf(gong) < 0 ? undefined : ringShift(gong, 4);
}

/** The palace `steps` numbers on. 5 counts too, and 1 follows 9. */
export function gongShift(gong: number, steps: number): number {
  return modulo(gong - 1 + steps, 9) + 1;
}

export function jiuShenOrderOf(dun: Dun): readonly string[] {
  return dun === 'yang' ? JIU_SHEN_ORDER_YANG : JIU_SHEN_ORDER;
}

/** The nine palaces as a layer flies through them (飞布). */
export function feiBuOrder(start: number, dun: Dun, forward = false): number[] {
  const step = forward || dun === 'yang' ? 1 : -1;
  return JIU_GONG_ORDER.map((_, i) => gongShift(start, i * step));
}
