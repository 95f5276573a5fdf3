import { CHEN, CHOU, type DizhiRecord, MAO, SHEN, SI, WEI, WU, YIN, YOU, ZI } from './dizhi';
import type { OrEmpty } from './utils';
import {
  WIXING_HUO,
  WIXING_JIN,
  WIXING_MU,
  WIXING_SHUI,
  WIXING_TU,
  WuXingEnum,
  type WuXingRecord,
} from './wuxing';

export interface TianGanRecord {
  readonly name: string;
  readonly code: string;
  /** 1 to 9 from 甲, and 0 for 癸; odd stems are yang. */
  readonly index: number;
  /** 1 to 10 from 甲. */
  readonly sortNumber: number;
  /** The stem's void branch. */
  readonly kongWang: DizhiRecord;
  readonly wuxingju: WuXingEnum;
  readonly wuxing: WuXingRecord;
  desc(): string;
}

const stem = (
  code: string,
  name: string,
  sortNumber: number,
  wuxing: WuXingRecord,
  wuxingju: WuXingEnum,
  kongWang: DizhiRecord,
): TianGanRecord => ({
  name,
  code,
  index: sortNumber % 10,
  sortNumber,
  kongWang,
  wuxingju,
  wuxing,
  desc: () => name,
});

export const G_JIA = stem('G_JIA', '甲', 1, WIXING_MU, WuXingEnum.MU, SHEN);
export const G_YI = stem('G_YI', '乙', 2, WIXING_MU, WuXingEnum.MU, WU);
export const G_BING = stem('G_BING', '丙', 3, WIXING_HUO, WuXingEnum.HUO, CHEN);
export const G_DING = stem('G_DING', '丁', 4, WIXING_HUO, WuXingEnum.HUO, YIN);
export const G_WU = stem('G_WU', '戊', 5, WIXING_TU, WuXingEnum.TU, ZI);
export const G_JI = stem('G_JI', '己', 6, WIXING_TU, WuXingEnum.TU, YOU);
export const G_GENG = stem('G_GENG', '庚', 7, WIXING_JIN, WuXingEnum.JIN, WEI);
export const G_XIN = stem('G_XIN', '辛', 8, WIXING_JIN, WuXingEnum.JIN, SI);
export const G_REN = stem('G_REN', '壬', 9, WIXING_SHUI, WuXingEnum.SHUI, MAO);
export const G_GUI = stem('G_GUI', '癸', 10, WIXING_SHUI, WuXingEnum.SHUI, CHOU);

const tianGanList: readonly TianGanRecord[] = [
  G_JIA,
  G_YI,
  G_BING,
  G_DING,
  G_WU,
  G_JI,
  G_GENG,
  G_XIN,
  G_REN,
  G_GUI,
];

/**
 * 五鼠遁: the hours run through the sixty-cycle from the 子 hour of a 甲 day, twelve per day. All
 * positions count from 0; `day` may be the position of the day's pillar or only that of its stem.
 */
export function hourPosition(day: number, hour: number): number {
  return (day * 12 + hour) % 60;
}

const hourStem = (day: TianGanRecord, hour: number): TianGanRecord =>
  tianGanList[hourPosition(day.sortNumber - 1, hour) % 10] as TianGanRecord;

/** The stem of the 子 hour for each day stem. */
const hourGanStartMap: ReadonlyMap<TianGanRecord, TianGanRecord> = new Map(
  tianGanList.map((day) => [day, hourStem(day, 0)]),
);

function fetchTianGanByIndex(index: number): TianGanRecord {
  const found = index === 10 ? G_GUI : tianGanList.find((tianGan) => tianGan.index === index);
  if (!found) throw new Error(`没有数值=${index}对应的天干`);
  return found;
}

/** 五虎遁: the stem of a lunar month, by the `index` of its year's stem. */
export function monthStem(yearIndex: number, lunarMonth: number): TianGanRecord {
  return fetchTianGanByIndex((yearIndex * 2 + lunarMonth) % 10);
}

export const TianGanCollection = {
  tianGanList,
  hourGanStartMap,

  fetchTianGanByName(name: string): OrEmpty<TianGanRecord> {
    return tianGanList.find((tianGan) => tianGan.name === name) ?? {};
  },

  fetchTianGanByCode(code: string): OrEmpty<TianGanRecord> {
    return tianGanList.find((tianGan) => tianGan.code === code) ?? {};
  },

  /** By `index`; 0 and 10 both give 癸. */
  fetchTianGanByIndex,

  fetchTianGanByCollectionIndex(position: number): TianGanRecord | undefined {
    return tianGanList[position];
  },

  fetchTianGanByStemValue(value: number): TianGanRecord {
    return fetchTianGanByIndex(value + 1);
  },

  /** The ten stems forward from the given one. */
  srotAesc(tianGan: TianGanRecord): TianGanRecord[] {
    return tianGanList.map((_, steps) => fetchTianGanByIndex((tianGan.index + steps) % 10));
  },

  calTianByYear(year: number): TianGanRecord {
    return fetchTianGanByIndex(Math.floor((year - 3) % 10));
  },

  calMonthTianGan(year: number, lunarMonth: number): TianGanRecord {
    return monthStem((year % 10) + 7, lunarMonth);
  },

  calTianGanByHourZhiAndDayTian(dayTianGan: TianGanRecord, hourDizhi: DizhiRecord): TianGanRecord {
    return hourStem(dayTianGan, hourDizhi.index - 1);
  },

  calTianGanNum(tianGan: TianGanRecord): number {
    return tianGan.index === 0 ? 10 : tianGan.index;
  },
};
