import { LunarYear, present } from '@vondrel/engine';
import { modulo } from './ganZhi';
import type { QimenTime } from './time';
import type { Dun } from './types';
import { fuTouWithOffsetOf, JIE_QI_JU, YUAN, type Yuan } from './yuan';

interface CountedYuan {
  readonly jieQi: string;
  readonly yuan: Yuan;
  readonly number: number;
  readonly dun: Dun;
}

/** The 72 yuan of a year in order, from 冬至上元. */
export const LIAN_XU_72: readonly CountedYuan[] = [...JIE_QI_JU].flatMap(
  ([jieQi, { dun, numbers }]) => YUAN.map((yuan) => ({ jieQi, yuan, number: numbers[yuan], dun })),
);

/** The three yuan of a term. */
const TERM_DAYS = 15;
/** 置闰: if a 上元 comes this many days before 芒种 or 大雪, its three yuan are repeated. */
const LEAP_DAYS = 9;
/** Positions of these two terms, counted from 冬至. */
const MANG_ZHONG = 11;
const DA_XUE = 23;

/**
 * The last 上元 that opens on or before a day; it opens on 甲子, 己卯, 甲午 and 己酉. Days are Julian day
 * numbers.
 */
const upperYuanDay = (day: number): number => day - modulo(day - 11, TERM_DAYS);

/** The days of a year's terms, beginning with 大雪 in the December before. */
const termDaysOf = (year: number): number[] =>
  LunarYear.fromYear(year).jieQiJulianDays.map((term) => Math.floor(term + 0.5));

/**
 * The day on which 冬至上元 opens. 置闰 keeps the 上元 of 大雪 between 8 days before that term and 6
 * days after it, and exactly one 上元 opens in these 15 days. So nothing has to be counted from a
 * distant day.
 */
const firstDayOf = ([daXue = 0]: readonly number[]): number =>
  upperYuanDay(daXue + TERM_DAYS - LEAP_DAYS) + TERM_DAYS;

/**
 * The yuan of 置闰法. They follow each other every five days regardless of the terms, until 芒种 or 大雪
 * falls too far behind.
 */
export function yuanByContinuousCount(
  time: QimenTime,
): CountedYuan & { isRepeated: boolean; daysAhead: number } {
  const { daysBack } = fuTouWithOffsetOf(time.dayGanZhi);
  const civilDay = time.solar.getDayNumber();
  const dayOfPillar = time.lunar.getDayInGanZhi() === time.dayGanZhi ? civilDay : civilDay + 1;
  const fuTouDay = dayOfPillar - daysBack;

  const { year } = time.solar;
  const isNewRound = fuTouDay >= firstDayOf(termDaysOf(year + 1));
  const termDays = termDaysOf(isNewRound ? year + 1 : year);
  const firstDay = firstDayOf(termDays);
  /** The index is one higher, because `termDays` begins with the 大雪 before 冬至. */
  const daysAheadOf = (term: number, upperDay: number) => (termDays[term + 1] ?? 0) - upperDay;

  const upperDay = upperYuanDay(fuTouDay);
  const passed = (upperDay - firstDay) / TERM_DAYS;
  const leapsInSummer = daysAheadOf(MANG_ZHONG, firstDay + MANG_ZHONG * TERM_DAYS) >= LEAP_DAYS;
  const counted = leapsInSummer && passed > MANG_ZHONG ? passed - 1 : passed;
  const term = Math.min(counted, DA_XUE);
  return {
    ...present(LIAN_XU_72[term * 3 + (fuTouDay - upperDay) / 5]),
    isRepeated: counted > DA_XUE || (leapsInSummer && passed === MANG_ZHONG + 1),
    daysAhead: daysAheadOf(term, upperDay),
  };
}
