/*
 * Defines the twelve palace names and the way each is written in every time layer. A small factory
 * builds the records from a code, a full name and a one-character short form, and the collection
 * hands them out by their order. The records are shared constants.
 */
import type { OrEmpty } from '../core/utils';

export interface PalaceNameRecord {
  readonly name: string;
  readonly code: string;
  benMingName(): string;
  daXianName(): string;
  liuNianName(): string;
  liuYueName(): string;
  liuRiName(): string;
  liuShiName(): string;
  xiaoXianName(): string;
  simpleName(): string;
}

/**
 * Only the natal layer uses the full name. The others put their own character before the short
 * form, so 财帛 becomes 大财 in a decade and 年财 in a year.
 */
const palaceName = (code: string, name: string, short: string): PalaceNameRecord => ({
  name,
  code,
  benMingName: () => name,
  daXianName: () => `大${short}`,
  liuNianName: () => `年${short}`,
  liuYueName: () => `月${short}`,
  liuRiName: () => `日${short}`,
  liuShiName: () => `时${short}`,
  xiaoXianName: () => `小${short}`,
  simpleName: () => short,
});

export const P_MING = palaceName('MING', '命宫', '命');
const P_XIONG = palaceName('XIONG', '兄弟', '兄');
export const P_FUQI = palaceName('FUQI', '夫妻', '夫');
const P_ZINV = palaceName('ZINV', '子女', '子');
export const P_CAIBO = palaceName('CAIBO', '财帛', '财');
export const P_JI_E = palaceName('JI_E', '疾厄', '疾');
const P_QIANYI = palaceName('QIANYI', '迁移', '迁');
export const P_JIAOYOU = palaceName('JIAOYOU', '交友', '友');
const P_GUANLU = palaceName('GUANLU', '官禄', '官');
const P_TIANZHAI = palaceName('TIANZHAI', '田宅', '田');
export const P_FUDE = palaceName('FUDE', '福德', '福');
const P_FUMU = palaceName('FUMU', '父母', '父');

/** In the order in which a layer's names run backward from its 命宫. */
const palaceNameList: readonly PalaceNameRecord[] = [
  P_MING,
  P_XIONG,
  P_FUQI,
  P_ZINV,
  P_CAIBO,
  P_JI_E,
  P_QIANYI,
  P_JIAOYOU,
  P_GUANLU,
  P_TIANZHAI,
  P_FUDE,
  P_FUMU,
];

export const PalaceNameCollection = {
  palaceNameList,
  palaceNameOrderMap: new Map(palaceNameList.map((name, i) => [i + 1, name])) as ReadonlyMap<
    number,
    PalaceNameRecord
  >,

  // The order counts from 1: 1 gives 命宫 and 12 gives 父母. Numbers outside that range do not wrap
  // round; 0 or 13 gives `{}`.
  getPalaceNameByOrder(order: number): OrEmpty<PalaceNameRecord> {
    return palaceNameList[order - 1] ?? {};
  },
};
