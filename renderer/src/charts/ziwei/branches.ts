import { LunarUtil } from '@vondrel/engine';

/** The twelve branches from 子. */
export const DIZHI_ORDER = LunarUtil.ZHI.slice(1);

/** The branch `steps` further on. */
export function dizhiFrom(dizhi: string, steps: number): string {
  return DIZHI_ORDER[(DIZHI_ORDER.indexOf(dizhi) + steps) % 12] ?? '';
}

/** Column and row of each branch on the 4 × 4 board. */
export const GRID_POS: Readonly<Record<string, readonly [col: number, row: number]>> = {
  巳: [1, 1],
  午: [2, 1],
  未: [3, 1],
  申: [4, 1],
  辰: [1, 2],
  酉: [4, 2],
  卯: [1, 3],
  戌: [4, 3],
  寅: [1, 4],
  丑: [2, 4],
  子: [3, 4],
  亥: [4, 4],
};
