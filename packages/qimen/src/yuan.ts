import { GAN, JIA_ZI_60, jiaZiIndex } from './ganZhi';
import type { Dun } from './types';

export const YUAN = ['上元', '中元', '下元'] as const;
export type Yuan = (typeof YUAN)[number];

interface JieQiJu {
  readonly dun: Dun;
  readonly numbers: Readonly<Record<Yuan, number>>;
}

/** Each term is followed by the numbers of its three yuan. */
const juTable = (dun: Dun, text: string): [string, JieQiJu][] =>
  text.split(' ').map((entry) => {
    const [上元 = 0, 中元 = 0, 下元 = 0] = entry.slice(2).split('').map(Number);
    return [entry.slice(0, 2), { dun, numbers: { 上元, 中元, 下元 } }];
  });

export const JIE_QI_JU: ReadonlyMap<string, JieQiJu> = new Map([
  ...juTable(
    'yang',
    '冬至174 小寒285 大寒396 立春852 雨水963 惊蛰174 ' +
      '春分396 清明417 谷雨528 立夏417 小满528 芒种639',
  ),
  ...juTable(
    'yin',
    '夏至936 小暑825 大暑714 立秋258 处暑147 白露936 ' +
      '秋分714 寒露693 霜降582 立冬693 小雪582 大雪471',
  ),
]);

/** 符头: the 甲 or 己 day that opens the five days to which a day belongs, and how far back it lies. */
export function fuTouWithOffsetOf(dayGanZhi: string): { fuTou: string; daysBack: number } {
  const position = jiaZiIndex(dayGanZhi);
  if (position < 0) return { fuTou: '', daysBack: 0 };
  const daysBack = GAN.indexOf(dayGanZhi.charAt(0)) % 5;
  return { fuTou: JIA_ZI_60[position - daysBack] ?? '', daysBack };
}

export const yuanAt = (position: number): Yuan =>
  YUAN[Math.min(Math.max(position, 0), 2)] ?? '上元';

/** Upper, middle and lower yuan take turns through the sixty-cycle, five days each. */
export function yuanOfFuTou(fuTou: string): Yuan {
  return yuanAt(Math.floor(jiaZiIndex(fuTou) / 5) % 3);
}
