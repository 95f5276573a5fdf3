/** The six-line chart. Saved cases contain it, so names and order of the fields must not change. */

import type { Solar } from '@vondrel/engine';

export type CastMethod = 'ONLINE' | 'MANUAL' | 'NUMBER_1' | 'NUMBER_2' | 'TIME';

export interface LiuYaoInput {
  /** Local time. */
  askTime: Solar | Date | string;
  method: CastMethod | (string & {});
  question?: string;
  category?: string;
  /** Six line values 6, 7, 8 or 9, bottom first. */
  yao?: number[];
  /** How many of the three coins showed the back, for each line of `yao`. */
  backs?: number[];
  numbers?: number[];
  addHourToMoving?: boolean;
}

export interface TimeInfo {
  solar: string;
  lunar: string;
  yearGanZhi: string;
  monthGanZhi: string;
  dayGanZhi: string;
  hourGanZhi: string;
  monthJian: string;
  dayChen: string;
  dayGan: string;
  xunKong: string[];
}

export interface GuaInfo {
  name: string;
  symbol: string;
  upperName: string;
  lowerName: string;
  gong: string;
  gongWuxing: string;
  gongSeq: number;
  gongSeqName: string;
  shiPos: number;
  yingPos: number;
  heChong: string;
  yao: number[];
}

export interface FuShen {
  liuQin: string;
  ganZhi: string;
  dizhi: string;
  wuxing: string;
}

export interface BianYao {
  yin: boolean;
  ganZhi: string;
  dizhi: string;
  wuxing: string;
  liuQin: string;
}

export interface YaoRecord {
  pos: number;
  yin: boolean;
  moving: boolean;
  ganZhi: string;
  tiangan: string;
  dizhi: string;
  wuxing: string;
  naYin: string;
  liuQin: string;
  liuShen: string;
  isShi: boolean;
  isYing: boolean;
  kong: boolean;
  wangShuai: string;
  fuShen: FuShen | null;
  bianYao: BianYao | null;
}

export interface ShenShaItem {
  name: string;
  value: string;
}

export const SHEN_SHA_GROUPS = ['日干系', '日支系', '月支系', '年支系', '卦体系'] as const;

export type ShenSha = Record<(typeof SHEN_SHA_GROUPS)[number], ShenShaItem[]>;

export interface LiuYaoChart {
  method: string;
  question: string;
  category: string;
  timeInfo: TimeInfo;
  benGua: GuaInfo;
  bianGua: GuaInfo | null;
  yaoList: YaoRecord[];
  bianYaoList: YaoRecord[];
  shenSha: ShenSha;
  movingPositions: number[];
  numbers?: number[];
  /** From an online cast, as in the input. Older charts lack it. */
  backs?: number[];
}
