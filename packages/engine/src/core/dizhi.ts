import { modulo, ObjectUtil, type OrEmpty } from './utils';
import {
  WIXING_HUO,
  WIXING_JIN,
  WIXING_MU,
  WIXING_SHUI,
  WIXING_TU,
  type WuXingRecord,
} from './wuxing';

export interface DizhiRecord {
  readonly code: string;
  readonly name: string;
  /** 1 to 12 from 子; odd branches are yang. */
  readonly index: number;
  /** The lunar month whose branch this is (寅 is month 1). */
  readonly month: number;
  /** First and last clock hour of the two-hour block. */
  readonly hourRange: readonly [start: number, end: number];
  readonly wuxing: WuXingRecord;
  desc(): string;
  /** The clock hour that is used if a birth time is given only by its branch. */
  hour(): number;
}

const branch = (
  code: string,
  name: string,
  index: number,
  month: number,
  hourRange: readonly [number, number],
  wuxing: WuXingRecord,
  hour: number,
): DizhiRecord => ({
  code,
  name,
  index,
  month,
  hourRange,
  wuxing,
  desc: () => name,
  hour: () => hour,
});

export const ZI = branch('ZI', '子', 1, 11, [0, 1], WIXING_SHUI, 23);
export const CHOU = branch('CHOU', '丑', 2, 12, [1, 3], WIXING_TU, 2);
export const YIN = branch('YIN', '寅', 3, 1, [3, 5], WIXING_MU, 3);
export const MAO = branch('MAO', '卯', 4, 2, [5, 7], WIXING_MU, 5);
export const CHEN = branch('CHEN', '辰', 5, 3, [7, 9], WIXING_TU, 7);
export const SI = branch('SI', '巳', 6, 4, [9, 11], WIXING_HUO, 9);
export const WU = branch('WU', '午', 7, 5, [11, 13], WIXING_HUO, 11);
export const WEI = branch('WEI', '未', 8, 6, [13, 15], WIXING_TU, 13);
export const SHEN = branch('SHEN', '申', 9, 7, [15, 17], WIXING_JIN, 15);
export const YOU = branch('YOU', '酉', 10, 8, [17, 19], WIXING_JIN, 17);
export const XU = branch('XU', '戌', 11, 9, [19, 21], WIXING_TU, 19);
export const HAI = branch('HAI', '亥', 12, 10, [21, 23], WIXING_SHUI, 21);

const dizhiList: readonly DizhiRecord[] = [
  ZI,
  CHOU,
  YIN,
  MAO,
  CHEN,
  SI,
  WU,
  WEI,
  SHEN,
  YOU,
  XU,
  HAI,
];

const dizhiMap: ReadonlyMap<number, DizhiRecord> = new Map(
  dizhiList.map((dizhi) => [dizhi.index, dizhi]),
);

/** The branch at a whole-number position, 0 being 子, wrapping both ways. */
function wrapped(position: number): DizhiRecord {
  return dizhiList[modulo(position, 12)] as DizhiRecord;
}

/** The branch `steps` further on, or back for a negative number. */
export function add(dizhi: DizhiRecord, steps: number): DizhiRecord {
  return wrapped(dizhi.index - 1 + steps);
}

/** The twelve branches forward from the given one. */
export function sortAesc(dizhi: DizhiRecord): DizhiRecord[] {
  return dizhiList.map((_, steps) => wrapped(dizhi.index - 1 + steps));
}

/** The twelve branches backward from the given one. */
export function sortDesc(dizhi: DizhiRecord): DizhiRecord[] {
  return dizhiList.map((_, steps) => wrapped(dizhi.index - 1 - steps));
}

export const DizhiCollection = {
  dizhiList,
  dizhiMap,

  fetchDizhiByIndex(index: number): DizhiRecord | undefined {
    return dizhiList[index - 1];
  },

  fetchDizhiByCollectionIndex(position: number): DizhiRecord | undefined {
    return dizhiList[position];
  },

  fetchDizhiByName(name: string): OrEmpty<DizhiRecord> {
    return dizhiList.find((dizhi) => dizhi.name === name) ?? {};
  },

  fetchDizhiByCode(code: string): OrEmpty<DizhiRecord> {
    return dizhiList.find((dizhi) => dizhi.code === code) ?? {};
  },

  fetchDizhiByDizhiNumber(index: number): OrEmpty<DizhiRecord> {
    return ObjectUtil.getValueFromMap(dizhiMap, index);
  },

  add,
  sortAesc,
  sortDesc,

  /** Counts with 寅 as 1, as lunar months do. 0, which is no month, gives 子. */
  calFromYinAsOne(count: number): DizhiRecord {
    return count === 0 ? ZI : wrapped(count + 1);
  },

  /** The branch of a lunar year; the empty record before the year 0. */
  calDizhiByYear(year: number): OrEmpty<DizhiRecord> {
    return year < 0 ? {} : wrapped(Math.floor(year) - 4);
  },

  calDizhiByMonth(lunarMonth: number): DizhiRecord {
    return wrapped(lunarMonth + 1);
  },

  /** The two-hour block of a clock time, 0 (子, from 23:00 to 00:59) to 11 (亥). */
  getTimeZhiIndex(hour: number, _minute: number): number {
    return Math.floor((hour + 1) / 2) % 12;
  },
};
