import {
  add,
  CHEN,
  CHOU,
  DizhiCollection,
  type DizhiRecord,
  HAI,
  SHEN,
  SI,
  WU,
  YIN,
  YOU,
} from './dizhi';
import { TianGanCollection, type TianGanRecord } from './tiangan';
import { NumberUtil, type OrEmpty, present } from './utils';

/** 五行局 */
export interface WuXingJuRecord {
  readonly name: string;
  /** Position in the cycle of bureaus, 1 to 5. */
  readonly order: number;
  readonly juNumber: number;
  /** Where 紫微 stands on lunar day 1. */
  readonly startDizhi: DizhiRecord;
  /** Where the growth stages of a chart start. */
  readonly zhangShengDizhi: DizhiRecord;
  /** The stem numbers (癸 is 10) whose run of three bureaus starts here. */
  readonly tianGanIndexList: readonly number[];
  desc(): string;
}

const bureau = (
  name: string,
  order: number,
  juNumber: number,
  startDizhi: DizhiRecord,
  zhangShengDizhi: DizhiRecord,
): WuXingJuRecord => ({
  name,
  order,
  juNumber,
  startDizhi,
  zhangShengDizhi,
  tianGanIndexList: [order * 2 - 1, order * 2],
  desc: () => name,
});

const JIN_SI_JU = bureau('金四局', 1, 4, HAI, SI);
const SHUI_ER_JU = bureau('水二局', 2, 2, CHOU, SHEN);
const HUO_LIU_JU = bureau('火六局', 3, 6, YOU, YIN);
const TU_WU_JU = bureau('土五局', 4, 5, WU, SHEN);
const MU_SAN_JU = bureau('木三局', 5, 3, CHEN, HAI);

const orderList: readonly WuXingJuRecord[] = [
  JIN_SI_JU,
  SHUI_ER_JU,
  HUO_LIU_JU,
  TU_WU_JU,
  MU_SAN_JU,
];

/** 起紫微: the branch of 紫微 for a bureau and a lunar day. */
function calZiWeiDizhi(wuXingJu: WuXingJuRecord, day: number): DizhiRecord {
  const { juNumber } = wuXingJu;
  const quotient = Math.floor(day / juNumber);
  if (day % juNumber === 0) return DizhiCollection.calFromYinAsOne(quotient);
  const base = add(YIN, quotient);
  const filler = (quotient + 1) * juNumber - day;
  return add(base, NumberUtil.isOdd(filler) ? -filler : filler);
}

function getStartWuXingJu(tianGan: TianGanRecord): OrEmpty<WuXingJuRecord> {
  const number = TianGanCollection.calTianGanNum(tianGan);
  return orderList.find((wuXingJu) => wuXingJu.tianGanIndexList.includes(number)) ?? {};
}

/** The bureau and the next two of the cycle 金 水 火 土 木. */
function sortByStart(start: WuXingJuRecord): WuXingJuRecord[] {
  return [0, 1, 2].map((steps) => present(orderList[(start.order - 1 + steps) % 5]));
}

export const WuXingJuCollection = {
  orderList,
  getStartWuXingJu,
  sortByStart,

  /** 定五行局: the bureau from the stem and branch of the Ming palace. */
  calWuXingJu(tianGan: TianGanRecord, dizhi: DizhiRecord): WuXingJuRecord {
    const candidates = sortByStart(present(getStartWuXingJu(tianGan)));
    return present(candidates[(Math.floor((dizhi.index + 1) / 2) - 1) % 3]);
  },

  calZiWeiDizhi,
  calZiWeiDiZhi: calZiWeiDizhi,
};
