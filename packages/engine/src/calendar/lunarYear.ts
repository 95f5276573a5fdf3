import { newMoonBefore, newMoonDay, termMoment } from '@vondrel/astronomy';
import { modulo } from '../core/utils';
import { LEAP_11, LEAP_12 } from './leapYears';
import { LunarUtil } from './lunarUtil';

const J2000 = 2451545;
const TERM_COUNT = 31;
const MONTH_COUNT = 15;
const KEPT_YEARS = 512;
/** Beyond these the theories of the sun and the moon give no usable months. */
const FIRST_YEAR = -3000;
const LAST_YEAR = 12000;

/** Month numbers by position, from the month of the winter solstice. */
const YMC: readonly number[] = [11, 12, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10];

const LEAP_11_YEARS = new Set(LEAP_11);
const LEAP_12_YEARS = new Set(LEAP_12);

/** First days of the months with which two historical spans of other numbering ended (改正朔). */
const REFORM_ENDS = [1729794, 1808699];

/** Whether a month lies in one of those spans, when the year began a month earlier. */
function isNumberedAhead(firstJulianDay: number): boolean {
  return (
    (firstJulianDay >= 1724360 && firstJulianDay < 1729794) ||
    (firstJulianDay >= 1807724 && firstJulianDay < 1808699)
  );
}

export class LunarMonth {
  readonly zhiIndex: number;

  constructor(
    readonly year: number,
    /** Negative for a leap month. */
    readonly month: number,
    readonly dayCount: number,
    readonly firstJulianDay: number,
    readonly index: number,
  ) {
    this.zhiIndex = (index - 1 + LunarUtil.BASE_MONTH_ZHI_INDEX) % 12;
  }

  static fromYm(lunarYear: number, lunarMonth: number): LunarMonth | undefined {
    return LunarYear.fromYear(lunarYear).getMonth(lunarMonth);
  }

  getYear(): number {
    return this.year;
  }

  getMonth(): number {
    return this.month;
  }

  getDayCount(): number {
    return this.dayCount;
  }

  getFirstJulianDay(): number {
    return this.firstJulianDay;
  }

  getIndex(): number {
    return this.index;
  }

  getZhiIndex(): number {
    return this.zhiIndex;
  }
}

interface YearFrame {
  readonly months: readonly LunarMonth[];
  readonly jieQiJulianDays: readonly number[];
}

/** Position of a leap month that itself holds the next winter solstice, as in 469 and 1498. */
const SOLSTICE_IN_LEAP = 13;

/** The civil day of a solar term, numbered from the winter solstice before the year. */
const termDay = (year: number, term: number) => Math.floor(termMoment(24 * year + term) + 0.5);

/**
 * Position of the leap month, counted from the month of the winter solstice before the year, or 0.
 * Where thirteen months lie between two winter solstices, one of them is a leap month: that of the
 * fixed years, or the first without a middle term (无中气置闰).
 */
function leapPosition(year: number): number {
  const firstMoon = newMoonBefore(termDay(year, 0));
  if (newMoonDay(firstMoon + 13) > termDay(year, 24)) return 0;
  if (LEAP_11_YEARS.has(year)) return SOLSTICE_IN_LEAP;
  if (LEAP_11_YEARS.has(year - 1)) return 1;
  if (LEAP_12_YEARS.has(year - 1)) return 2;
  let position = 1;
  while (position < 13 && newMoonDay(firstMoon + position + 1) > termDay(year, 2 * position)) {
    position++;
  }
  return position;
}

function monthsOf(year: number): LunarMonth[] {
  const firstMoon = newMoonBefore(termDay(year, 0));
  const moons = Array.from({ length: MONTH_COUNT + 1 }, (_, i) => newMoonDay(firstMoon + i));
  // A leap month after the eleventh or twelfth month counts from the next winter solstice.
  const leap = leapPosition(year) || 12 + (leapPosition(year + 1) || MONTH_COUNT);

  const months: LunarMonth[] = [];
  let lunarYear = year - 1;
  let previous = -1;
  let index = -1;
  for (let i = 0; i < MONTH_COUNT; i++) {
    const first = (moons[i] ?? 0) + J2000;
    const position = i >= leap ? i - 1 : i;
    const reformEnds = REFORM_ENDS.includes(first);
    let month = YMC[(position + (isNumberedAhead(first) ? 1 : 0)) % 12] ?? 0;
    if (reformEnds) month = 12;
    if (previous === -1) index = month;
    if (month < previous) {
      lunarYear++;
      index = 1;
    }
    previous = month;
    if (i === leap || (i === 0 && leapPosition(year - 1) === SOLSTICE_IN_LEAP)) month = -month;
    else if (reformEnds) month = -11;
    const dayCount = (moons[i + 1] ?? 0) + J2000 - first;
    months.push(new LunarMonth(lunarYear, month, dayCount, first, index));
    index++;
  }
  return months;
}

/** Cache of computed years, because the dates of many persons fall in the same ones. */
const frames = new Map<number, YearFrame>();

function frameOf(year: number): YearFrame {
  let frame = frames.get(year);
  if (!frame) {
    if (!Number.isInteger(year) || year < FIRST_YEAR || year > LAST_YEAR) {
      throw new RangeError(`year ${year} is outside the calendar`);
    }
    if (frames.size >= KEPT_YEARS) frames.clear();
    frame = {
      months: monthsOf(year),
      jieQiJulianDays: Array.from(
        { length: TERM_COUNT },
        (_, i) => termMoment(24 * year + i - 1) + J2000,
      ),
    };
    frames.set(year, frame);
  }
  return frame;
}

/**
 * Fifteen lunar months from the one that holds the winter solstice before the year, and the 31
 * solar terms from 大雪 of the December before to 惊蛰 of the March after it.
 */
export class LunarYear {
  static readonly YMC = YMC;
  static readonly LEAP_11 = LEAP_11;
  static readonly LEAP_12 = LEAP_12;
  static CACHE_YEAR: LunarYear | undefined;

  readonly ganIndex: number;
  readonly zhiIndex: number;
  readonly months: readonly LunarMonth[];
  /** Julian days in UT+8, in the order of `JieQi.JIE_QI_IN_USE`. */
  readonly jieQiJulianDays: readonly number[];

  constructor(readonly year: number) {
    this.ganIndex = modulo(year - 4, 10);
    this.zhiIndex = modulo(year - 4, 12);
    const frame = frameOf(year);
    this.months = frame.months;
    this.jieQiJulianDays = frame.jieQiJulianDays;
  }

  static fromYear(year: number): LunarYear {
    if (LunarYear.CACHE_YEAR?.year !== year) LunarYear.CACHE_YEAR = new LunarYear(year);
    return LunarYear.CACHE_YEAR;
  }

  static contains(years: readonly number[], year: number): boolean {
    return years.includes(year);
  }

  /** The month with this number in the lunar year; undefined if the year has none. */
  getMonth(lunarMonth: number): LunarMonth | undefined {
    return this.months.find((month) => month.year === this.year && month.month === lunarMonth);
  }

  /** The month that holds a day, by its Julian day number; the day lies in the Gregorian year. */
  getMonthOfDay(julianDay: number): LunarMonth {
    for (const month of this.months) {
      if (julianDay < month.firstJulianDay + month.dayCount) return month;
    }
    throw new RangeError(`day ${julianDay} is beyond the months of ${this.year}`);
  }

  getYear(): number {
    return this.year;
  }

  getGanIndex(): number {
    return this.ganIndex;
  }

  getZhiIndex(): number {
    return this.zhiIndex;
  }

  getMonths(): readonly LunarMonth[] {
    return this.months;
  }

  getJieQiJulianDays(): readonly number[] {
    return this.jieQiJulianDays;
  }
}
