import { hourPosition } from '../core/tiangan';
import { modulo } from '../core/utils';
import { LunarUtil } from './lunarUtil';
import { LunarYear } from './lunarYear';

const DAY_SECONDS = 86400;

const pairOf = (position: number) => LunarUtil.JIA_ZI[position] ?? '';
const stemOf = (position: number) => pairOf(position).charAt(0);
const branchOf = (position: number) => pairOf(position).charAt(1);

/** Position of a day's pillar in the sixty-cycle, by its Julian day number. */
export function dayPosition(julianDay: number): number {
  return modulo(julianDay - 11, 60);
}

/** The year from 立春 on, and the position of its month in the sixty-cycle. */
interface TermMonth {
  readonly year: number;
  readonly month: number;
}

/**
 * `jies` says how many 节 have been reached, counted from 大雪 in the December before `year`: 1 is
 * 大雪, 2 is 小寒, and 3 is 立春, which opens the 寅 month of the new year.
 */
function termMonth(year: number, jies: number): TermMonth {
  return {
    year: year - (jies < 3 ? 1 : 0),
    month: modulo(12 * (year - 4) + jies - 1, 60),
  };
}

/** The position of a year's pillar in the sixty-cycle. */
const yearPosition = (year: number) => modulo(year - 4, 60);

/**
 * The four pillars of a date, as positions in the sixty-cycle. They come in variants: plain (the
 * year from the lunar new year, the month from the calendar day of each 节, the day from midnight),
 * exact (from the moment of 立春 and of each 节, the day from 23:00) and Exact2 (the day from
 * midnight).
 */
export abstract class Pillars {
  /** The lunar year. */
  abstract readonly year: number;
  abstract readonly hour: number;
  abstract readonly minute: number;
  abstract readonly second: number;
  protected abstract readonly solarYear: number;
  /** The Julian day number. */
  protected abstract readonly dayNumber: number;

  private monthByDay: TermMonth | undefined;
  private monthExact: TermMonth | undefined;

  private monthBy(reached: (julianDay: number) => boolean): TermMonth {
    const { year, jieQiJulianDays } = LunarYear.fromYear(this.solarYear);
    let jies = 0;
    while (jies < 16 && reached(jieQiJulianDays[jies * 2] ?? Number.NaN)) jies++;
    return termMonth(year, jies);
  }

  private get byDay(): TermMonth {
    this.monthByDay ??= this.monthBy((term) => Math.floor(term + 0.5) <= this.dayNumber);
    return this.monthByDay;
  }

  private get exact(): TermMonth {
    if (!this.monthExact) {
      const seconds = (this.hour * 60 + this.minute) * 60 + this.second;
      const afterMoment = this.dayNumber - 0.5 + (seconds + 0.5) / DAY_SECONDS;
      this.monthExact = this.monthBy((term) => term < afterMoment);
    }
    return this.monthExact;
  }

  private get plainYear(): number {
    return yearPosition(this.year);
  }

  private get exactYear(): number {
    return yearPosition(this.exact.year);
  }

  private get plainDay(): number {
    return dayPosition(this.dayNumber);
  }

  private get exactDay(): number {
    return (this.plainDay + (this.hour === 23 ? 1 : 0)) % 60;
  }

  private get time(): number {
    return hourPosition(this.exactDay, Math.floor((this.hour + 1) / 2) % 12);
  }

  getYearGanIndex(): number {
    return this.plainYear % 10;
  }

  getYearZhiIndex(): number {
    return this.plainYear % 12;
  }

  getYearGan(): string {
    return stemOf(this.plainYear);
  }

  getYearZhi(): string {
    return branchOf(this.plainYear);
  }

  getYearInGanZhi(): string {
    return pairOf(this.plainYear);
  }

  getYearXunKong(): string {
    return LunarUtil.getXunKong(pairOf(this.plainYear));
  }

  /** The year that began on the day of 立春. */
  get yearByLiChun(): number {
    return this.byDay.year;
  }

  /** The year that began at the moment of 立春. */
  get yearExact(): number {
    return this.exact.year;
  }

  get yearZhiIndexByLiChun(): number {
    return yearPosition(this.byDay.year) % 12;
  }

  getYearGanIndexExact(): number {
    return this.exactYear % 10;
  }

  getYearZhiIndexExact(): number {
    return this.exactYear % 12;
  }

  getYearGanExact(): string {
    return stemOf(this.exactYear);
  }

  getYearZhiExact(): string {
    return branchOf(this.exactYear);
  }

  getYearInGanZhiExact(): string {
    return pairOf(this.exactYear);
  }

  getYearXunKongExact(): string {
    return LunarUtil.getXunKong(pairOf(this.exactYear));
  }

  getMonthGanIndex(): number {
    return this.byDay.month % 10;
  }

  getMonthZhiIndex(): number {
    return this.byDay.month % 12;
  }

  getMonthGan(): string {
    return stemOf(this.byDay.month);
  }

  getMonthZhi(): string {
    return branchOf(this.byDay.month);
  }

  getMonthInGanZhi(): string {
    return pairOf(this.byDay.month);
  }

  getMonthXun(): string {
    return LunarUtil.getXun(pairOf(this.byDay.month));
  }

  getMonthXunKong(): string {
    return LunarUtil.getXunKong(pairOf(this.byDay.month));
  }

  getMonthGanIndexExact(): number {
    return this.exact.month % 10;
  }

  getMonthZhiIndexExact(): number {
    return this.exact.month % 12;
  }

  getMonthGanExact(): string {
    return stemOf(this.exact.month);
  }

  getMonthZhiExact(): string {
    return branchOf(this.exact.month);
  }

  getMonthInGanZhiExact(): string {
    return pairOf(this.exact.month);
  }

  getMonthXunExact(): string {
    return LunarUtil.getXun(pairOf(this.exact.month));
  }

  getMonthXunKongExact(): string {
    return LunarUtil.getXunKong(pairOf(this.exact.month));
  }

  getDayGanIndex(): number {
    return this.plainDay % 10;
  }

  getDayZhiIndex(): number {
    return this.plainDay % 12;
  }

  getDayGan(): string {
    return stemOf(this.plainDay);
  }

  getDayZhi(): string {
    return branchOf(this.plainDay);
  }

  getDayInGanZhi(): string {
    return pairOf(this.plainDay);
  }

  getDayXun(): string {
    return LunarUtil.getXun(pairOf(this.plainDay));
  }

  getDayGanIndexExact(): number {
    return this.exactDay % 10;
  }

  getDayZhiIndexExact(): number {
    return this.exactDay % 12;
  }

  getDayGanExact(): string {
    return stemOf(this.exactDay);
  }

  getDayZhiExact(): string {
    return branchOf(this.exactDay);
  }

  getDayInGanZhiExact(): string {
    return pairOf(this.exactDay);
  }

  getDayGanIndexExact2(): number {
    return this.plainDay % 10;
  }

  getDayZhiIndexExact2(): number {
    return this.plainDay % 12;
  }

  getDayGanExact2(): string {
    return stemOf(this.plainDay);
  }

  getDayZhiExact2(): string {
    return branchOf(this.plainDay);
  }

  getDayInGanZhiExact2(): string {
    return pairOf(this.plainDay);
  }

  getTimeGanIndex(): number {
    return this.time % 10;
  }

  getTimeZhiIndex(): number {
    return this.time % 12;
  }

  getTimeGan(): string {
    return stemOf(this.time);
  }

  getTimeZhi(): string {
    return branchOf(this.time);
  }

  getTimeInGanZhi(): string {
    return pairOf(this.time);
  }

  getTimeXunKong(): string {
    return LunarUtil.getXunKong(pairOf(this.time));
  }
}
