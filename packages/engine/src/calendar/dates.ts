import { dateOfJulianDay, daysOfMonth, isLeapYear, julianDayNumber } from '@vondrel/astronomy';
import { modulo, present, StringUtil } from '../core/utils';
import { EightChar } from './eightChar';
import { hourClocks } from './hourClocks';
import { JieQi, type TermMap } from './jieQi';
import { LunarUtil } from './lunarUtil';
import { LunarYear } from './lunarYear';
import { dayPosition, Pillars } from './pillars';
import { SolarMonth } from './solarMonth';

const J2000 = 2451545;
const DAY_SECONDS = 86400;

const two = (value: number) => StringUtil.prefixInteger(value, 2);

/** The days from 5 to 14 October 1582 do not exist. */
const isInReformGap = (year: number, month: number, day: number) =>
  year === 1582 && month === 10 && day > 4 && day < 15;

/** A Gregorian moment of civil time in UT+8 (Julian before October 1582). */
export class Solar {
  static readonly J2000 = J2000;

  constructor(
    readonly year: number,
    readonly month: number,
    readonly day: number,
    public hour = 0,
    readonly minute = 0,
    readonly second = 0,
  ) {
    if (isInReformGap(year, month, day)) {
      throw new Error(`wrong solar year ${year} month ${month} day ${day}`);
    }
    if (!(month >= 1 && month <= 12)) throw new Error(`wrong month ${month}`);
    if (!(day >= 1 && day <= 31)) throw new Error(`wrong day ${day}`);
    if (!(hour >= 0 && hour <= 23)) throw new Error(`wrong hour ${hour}`);
    if (!(minute >= 0 && minute <= 59)) throw new Error(`wrong minute ${minute}`);
    if (!(second >= 0 && second <= 59)) throw new Error(`wrong second ${second}`);
  }

  /** The local date and time of `date`. Also clears the milliseconds of `date` itself. */
  static fromDate(date: Date = new Date()): Solar {
    date.setMilliseconds(0);
    return new Solar(
      date.getFullYear(),
      date.getMonth() + 1,
      date.getDate(),
      date.getHours(),
      date.getMinutes(),
      date.getSeconds(),
    );
  }

  static fromYmd(year: number, month: number, day: number): Solar {
    return new Solar(year, month, day);
  }

  static fromYmdHms(
    year: number,
    month: number,
    day: number,
    hour: number,
    minute: number,
    second: number,
  ): Solar {
    return new Solar(year, month, day, hour, minute, second);
  }

  /** The moment to the nearest second. */
  static fromJulianDay(julianDay: number): Solar {
    let day = Math.floor(julianDay + 0.5);
    let seconds = Math.floor((julianDay + 0.5 - day) * DAY_SECONDS + 0.5);
    if (seconds === DAY_SECONDS) {
      day++;
      seconds = 0;
    }
    return new Solar(
      ...dateOfJulianDay(day),
      Math.floor(seconds / 3600),
      Math.floor(seconds / 60) % 60,
      seconds % 60,
    );
  }

  /**
   * The moments that have these four pillars (四柱反推): the first in each sixty-year cycle back to
   * `baseYear`, newest first. For a 子 hour, those at 00:00 come before those at 23:00.
   */
  static fromBaZi(
    yearGanZhi: string,
    monthGanZhi: string,
    dayGanZhi: string,
    timeGanZhi: string,
    sect = 2,
    baseYear = 1900,
  ): Solar[] {
    const yearIndex = LunarUtil.getJiaZiIndex(yearGanZhi);
    const dayIndex = LunarUtil.getJiaZiIndex(dayGanZhi);
    const branch = LunarUtil.ZHI.indexOf(timeGanZhi.charAt(1)) - 1;
    if (yearIndex < 0 || dayIndex < 0 || branch < 0) return [];

    const today = Solar.fromDate().getLunar();
    const todayIndex = LunarUtil.getJiaZiIndex(today.getYearInGanZhiExact());
    // Until 立春 the exact year pillar is still that of the old year, even after the lunar new year.
    const newest = Math.min(today.year, today.yearExact) - modulo(todayIndex - yearIndex, 60) - 1;

    const found: Solar[] = [];
    for (const clocks of hourClocks(branch)) {
      // From 23:00 sect 1 already reads the next day's pillar.
      const shift = clocks[0]?.[0] === 23 && sect === 1 ? 1 : 0;
      for (let year = newest; year >= baseYear - 2; year -= 60) {
        const first =
          year < baseYear ? julianDayNumber(baseYear, 1, 1) : julianDayNumber(year, 11, 1);
        const end = julianDayNumber(year + 4, 1, 1);
        const wait = modulo(dayIndex - shift - dayPosition(first), 60);
        for (let day = first + wait; day < end; day += 60) {
          const match = clocks
            .map((clock) => new Solar(...dateOfJulianDay(day), ...clock))
            .find((solar) => {
              const lunar = solar.getLunar();
              return (
                lunar.getYearInGanZhiExact() === yearGanZhi &&
                lunar.getMonthInGanZhiExact() === monthGanZhi &&
                lunar.getTimeInGanZhi() === timeGanZhi
              );
            });
          if (match) {
            found.push(match);
            break;
          }
        }
      }
    }
    return found;
  }

  getYear(): number {
    return this.year;
  }

  getMonth(): number {
    return this.month;
  }

  getDay(): number {
    return this.day;
  }

  getHour(): number {
    return this.hour;
  }

  getMinute(): number {
    return this.minute;
  }

  getSecond(): number {
    return this.second;
  }

  setHour(hour: number): void {
    this.hour = hour;
  }

  /** Negative when this moment, or its day alone, is earlier than the other, 0 when equal. */
  compare(other: Solar, wholeDay = false): number {
    const days = this.year - other.year || this.month - other.month || this.day - other.day;
    if (days || wholeDay) return days;
    return this.hour - other.hour || this.minute - other.minute || this.second - other.second;
  }

  isBefore(other: Solar): boolean {
    return this.compare(other) < 0;
  }

  /** Ignores the seconds, unlike `isBefore`. */
  isAfter(other: Solar): boolean {
    return !this.isEqual(other) && this.compare(other) > 0;
  }

  /** Ignores the seconds. */
  isEqual(other: Solar): boolean {
    return (
      this.compare(other, true) === 0 && this.hour === other.hour && this.minute === other.minute
    );
  }

  /** The Julian day number of the date, whatever the clock time. */
  getDayNumber(): number {
    return julianDayNumber(this.year, this.month, this.day);
  }

  getJulianDay(): number {
    const clock = ((this.second / 60 + this.minute) / 60 + this.hour) / 24;
    return this.getDayNumber() - 0.5 + clock;
  }

  isLeapYear(): boolean {
    return isLeapYear(this.year);
  }

  /** Whole days from the date of `other` to this date. */
  subtract(other: Solar): number {
    return this.getDayNumber() - other.getDayNumber();
  }

  /** Minutes from `other` to this moment, seconds ignored. */
  subtractMinute(other: Solar): number {
    return (
      this.subtract(other) * 1440 +
      (this.hour * 60 + this.minute) -
      (other.hour * 60 + other.minute)
    );
  }

  getLunar(): Lunar {
    return Lunar.fromSolar(this);
  }

  private withDate(year: number, month: number, day: number, hour = this.hour): Solar {
    return new Solar(year, month, day, hour, this.minute, this.second);
  }

  next(days: number): Solar {
    if (days === 0) return this.withDate(this.year, this.month, this.day);
    return this.withDate(...dateOfJulianDay(this.getDayNumber() + days));
  }

  nextYear(years: number): Solar {
    return this.inMonth(this.year + years, this.month);
  }

  nextMonth(months: number): Solar {
    const { year, month } = new SolarMonth(this.year, this.month).next(months);
    return this.inMonth(year, month);
  }

  /**
   * The same day in another month, or the last one there. Days that October 1582 lacks move on by
   * ten.
   */
  private inMonth(year: number, month: number): Solar {
    if (year === 1582 && month === 10) {
      return this.withDate(year, month, this.day > 4 && this.day < 15 ? this.day + 10 : this.day);
    }
    return this.withDate(year, month, Math.min(this.day, daysOfMonth(year, month)));
  }

  nextHour(hours: number): Solar {
    const total = this.hour + hours;
    const date = this.next(Math.floor(total / 24));
    date.hour = modulo(total, 24);
    return date;
  }

  toYmd(): string {
    return `${StringUtil.prefixInteger(this.year, 4)}-${two(this.month)}-${two(this.day)}`;
  }

  private toHms(): string {
    return `${two(this.hour)}:${two(this.minute)}:${two(this.second)}`;
  }

  toYmdHms(): string {
    return `${this.toYmd()} ${this.toHms()}`;
  }

  formatYYYYMMHHMINSS(): string {
    return this.toYmdHms();
  }

  toYmdDesc(): string {
    return `${StringUtil.prefixInteger(this.year, 4)}年${two(this.month)}月${two(this.day)}日`;
  }

  toString(): string {
    return `${this.year}-${two(this.month)}-${two(this.day)} ${this.toHms()}`;
  }

  toYyyyMmDdHhMmSs(): string {
    return `${this.year}-${this.month}-${this.day} ${this.hour}:${this.minute}:${this.second}`;
  }

  toMmDd(): string {
    return `${this.month}/${this.day}`;
  }

  solatFormat(): string {
    return `${this.year}/${this.month}/${this.day} ${this.hour}:${this.minute}`;
  }
}

/** A lunar date with a clock time, and its pillars. */
export class Lunar extends Pillars {
  readonly solar: Solar;
  protected readonly solarYear: number;
  protected readonly dayNumber: number;
  private terms: TermMap | undefined;
  private eightChar: EightChar | undefined;

  constructor(
    readonly year: number,
    /** Negative for a leap month. */
    readonly month: number,
    readonly day: number,
    readonly hour = 0,
    readonly minute = 0,
    readonly second = 0,
  ) {
    super();
    const lunarMonth = LunarYear.fromYear(year).getMonth(month);
    if (!lunarMonth) throw new Error(`wrong lunar year ${year} month ${month}`);
    if (!(day >= 1)) throw new Error('lunar day must bigger than 0');
    if (day > lunarMonth.dayCount) {
      throw new Error(`only ${lunarMonth.dayCount} days in lunar year ${year} month ${month}`);
    }
    this.dayNumber = lunarMonth.firstJulianDay + day - 1;
    this.solar = new Solar(...dateOfJulianDay(this.dayNumber), hour, minute, second);
    this.solarYear = this.solar.year;
  }

  static fromSolar(solar: Solar): Lunar {
    const day = solar.getDayNumber();
    const month = LunarYear.fromYear(solar.year).getMonthOfDay(day);
    return new Lunar(
      month.year,
      month.month,
      day - month.firstJulianDay + 1,
      solar.hour,
      solar.minute,
      solar.second,
    );
  }

  getYear(): number {
    return this.year;
  }

  getMonth(): number {
    return this.month;
  }

  getDay(): number {
    return this.day;
  }

  getHour(): number {
    return this.hour;
  }

  getMinute(): number {
    return this.solar.minute;
  }

  getSecond(): number {
    return this.second;
  }

  getSolar(): Solar {
    return this.solar;
  }

  /** The first day of any lunar month. */
  firstDayOf(lunarYear: number, lunarMonth: number): Lunar {
    return new Lunar(lunarYear, lunarMonth, 1);
  }

  /** The solar terms around the Gregorian year of the date. */
  getJieqi(): TermMap {
    this.terms ??= new Map(
      LunarYear.fromYear(this.solarYear).jieQiJulianDays.map((day, i) => [
        JieQi.JIE_QI_IN_USE[i] ?? '',
        Solar.fromJulianDay(day),
      ]),
    );
    return this.terms;
  }

  getNextJie(): JieQi {
    return present(JieQi.getNextJie(false, this.solar, this.getJieqi()));
  }

  getPrevJie(): JieQi {
    return present(JieQi.getPrevJie(false, this.solar, this.getJieqi()));
  }

  /**
   * The 节 of the Gregorian year in the order of the months that they open. The last one, 小寒, is
   * that of January.
   */
  getJieSortList(): ReadonlyMap<string, Solar>[] {
    const terms = this.getJieqi();
    return JieQi.JIE.map((name) => new Map([[name, present(terms.get(name))]]));
  }

  /** Cached: later calls get the object of the first call, whatever `sect` they pass. */
  getEightChar(sect = 1): EightChar {
    this.eightChar ??= new EightChar(this, sect);
    return this.eightChar;
  }

  getMonthInChinese(): string {
    return (this.month < 0 ? '闰' : '') + (LunarUtil.MONTH[Math.abs(this.month)] ?? '');
  }

  getDayInChinese(): string {
    return LunarUtil.DAY[this.day] ?? '';
  }

  override toString(): string {
    return `${this.year}年${this.getMonthInChinese()}月${this.getDayInChinese()}${this.getTimeZhi()}时`;
  }

  formatYYYMMDDHHMINSS(): string {
    const date = `${StringUtil.prefixInteger(this.year, 4)}-${two(Math.abs(this.month))}-${two(this.day)}`;
    return `${date} ${two(this.hour)}:${two(this.minute)}:${two(this.second)}`;
  }

  toNumStr(value: number): string {
    return value < 10 ? `0${value}` : `${value}`;
  }
}
