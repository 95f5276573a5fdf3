import type { GongMap } from './diPan';
import type { CenterGong, Dun, GodStyle, TianQin } from './types';

export interface PanInput {
  dun: Dun;
  diPan: GongMap;
  /** The stem under which the 甲 of the hour's 旬 hides. */
  xunShouYi: string;
  hourGan: string;
  /** Place of the hour in its 旬, 1 to 10. */
  xunIndex: number;
  centerGong: CenterGong;
  tianQin: TianQin;
  godStyle: GodStyle;
  /** 换局 moves 值符 one palace further, which is meant. */
  zhiFuAnchor: 'standard' | 'nextGong';
}

export interface PanResult {
  /** The palace that the centre lodges with. */
  jiGong: number | undefined;
  zhiFu: { xing: string; yuanGong: number; luoGong: number };
  zhiShi: { men: string; yuanGong: number; luoGong: number };
  tianGanAt: GongMap;
  xingAt: GongMap;
  menAt: GongMap;
  shenAt: GongMap;
}
