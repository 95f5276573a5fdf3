import { type EightCharSearch, type LocalDateTime, Lunar, momentsWith, Solar } from '../calendar';
import { CharConfig } from '../core/charConfig';
import { DateTypeEnum, GenderEnum } from '../core/enums';
import { ObjectUtil, type OrEmpty, present } from '../core/utils';
import { ArrangeCharContext } from './arrangeCharContext';
import { genRandomTime } from './randomTime';

/** 自占: the kinds of instant input. */
export enum ZiZhanTypeEnum {
  CUR_MALE = 0,
  CUR_FEMAIL = 1,
  RANDOM = 2,
  RANDOM_NUM = 3,
}

/** The birth input of a chart. Set the true-solar moment last, because a new date removes it. */
export class InputInfo {
  name = '';
  gender = GenderEnum.MAIL;
  dateType = DateTypeEnum.SOLAR;
  realDateType = DateTypeEnum.SOLAR;
  /** The clock time of the birth. */
  solar: OrEmpty<Solar> = {};
  /** The lunar date of the birth, by true solar time once that is set. */
  lunar: OrEmpty<Lunar> = {};
  localDate: OrEmpty<LocalDateTime> = {};
  /** The true-solar moment; with it the chart is arranged on true solar time. */
  localDateSolar: OrEmpty<Solar> = {};
  /* As entered: Gregorian or lunar by `dateType`, a leap month without its sign. */
  year: number;
  month: number;
  day: number;
  hour: number;
  minute: number;
  isLeapMonth = false;
  isSaveData = false;
  group = '';
  citiyCode = '';
  cityName = '';
  remark = '';
  /** The last context made from this input. */
  arrangeCharContext: OrEmpty<ArrangeCharContext> = {};

  constructor() {
    const now = Solar.fromDate();
    this.year = now.year;
    this.month = now.month;
    this.day = now.day;
    this.hour = now.hour;
    this.minute = now.minute;
  }

  static genNow(): InputInfo {
    return InputInfo.createDefInputInfo(GenderEnum.MAIL);
  }

  static createDefInputInfo(gender: GenderEnum, date: LocalDateTime = Solar.fromDate()): InputInfo {
    const input = new InputInfo();
    input.gender = gender;
    input.setSolarDate(date.year, date.month, date.day, date.hour, date.minute);
    return input;
  }

  static genInputInfo(ziZhanType: ZiZhanTypeEnum, number = 0): InputInfo {
    switch (ziZhanType) {
      case ZiZhanTypeEnum.CUR_MALE:
        return InputInfo.createDefInputInfo(GenderEnum.MAIL);
      case ZiZhanTypeEnum.CUR_FEMAIL:
        return InputInfo.createDefInputInfo(GenderEnum.FEMAIL);
      case ZiZhanTypeEnum.RANDOM:
        return InputInfo.createDefInputInfo(randomGender(), genRandomTime(0));
      case ZiZhanTypeEnum.RANDOM_NUM:
        return InputInfo.createDefInputInfo(randomGender(), genRandomTime(number));
      default:
        return InputInfo.createDefInputInfo(randomGender());
    }
  }

  static genRandomTime(number: number): LocalDateTime {
    return genRandomTime(number);
  }

  setSolarDate(year: number, month: number, day: number, hour: number, minute: number): void {
    this.enter(year, month, day, hour, minute);
    this.solar = new Solar(year, month, day, hour, minute);
    this.lunar = this.solar.getLunar();
    this.dateType = DateTypeEnum.SOLAR;
    this.realDateType = DateTypeEnum.SOLAR;
  }

  setLunarDate(
    year: number,
    month: number,
    day: number,
    hour: number,
    minute: number,
    isLeapMonth: boolean,
  ): void {
    this.enter(year, month, day, hour, minute);
    this.isLeapMonth = isLeapMonth;
    this.lunar = new Lunar(year, isLeapMonth ? -month : month, day, hour, minute);
    this.solar = this.lunar.getSolar();
    this.dateType = DateTypeEnum.LUNAR;
    this.realDateType = DateTypeEnum.LUNAR;
  }

  /** Sets a moment with these four pillars. Throws if there is none within the years. */
  setEightChar(record: EightCharSearch): void {
    const found = momentsWith(record).at(-1);
    if (!found) throw new Error('八字日期不在指定范围内');
    this.setSolarDate(found.year, found.month, found.day, found.hour, found.minute);
  }

  /** Sets the true-solar moment. `solar` keeps the clock time. */
  setLocalDate(date: LocalDateTime): void {
    this.localDate = date;
    const { year, month, day, hour, minute, second } = date;
    this.localDateSolar = new Solar(year, month, day, hour, minute, second);
    this.lunar = this.localDateSolar.getLunar();
  }

  getYear(): number {
    return this.year;
  }

  convertToDate(): LocalDateTime {
    return present(this.solar);
  }

  getLunarDateStr(): string {
    return present(this.lunar).formatYYYMMDDHHMINSS();
  }

  getSolarDateStr(): string {
    return present(this.solar).formatYYYYMMHHMINSS();
  }

  getLocalDateStr(): string {
    return ObjectUtil.isNull(this.localDateSolar) ? '' : this.localDateSolar.formatYYYYMMHHMINSS();
  }

  getDateDesc(): string {
    if (this.realDateType === DateTypeEnum.SOLAR) {
      const solar = present(this.solar);
      return `${solar.year}年${solar.month}月${solar.day}日${solar.hour}时${solar.minute}分`;
    }
    const lunar = present(this.lunar);
    const date = `${lunar.getYear()}年${Math.abs(lunar.getMonth())}月${lunar.getDay()}日`;
    return `${date}${lunar.getTimeZhi()}时${lunar.getMinute()}分`;
  }

  getFullEightCharStr(): string {
    const { sect } = CharConfig.getInstance().eightCharConfig;
    return present(this.lunar).getEightChar(sect).getPillars().join('');
  }

  createArrangeCharContext(): ArrangeCharContext {
    return new ArrangeCharContext(this);
  }

  /** The same person at another moment, on true solar time if this input is. */
  convert(newDate: Solar): InputInfo {
    const input = new InputInfo();
    input.isSaveData = this.isSaveData;
    input.group = this.group;
    input.remark = this.remark;
    input.name = this.name;
    input.gender = this.gender;
    input.isLeapMonth = this.isLeapMonth;
    input.setSolarDate(newDate.year, newDate.month, newDate.day, newDate.hour, newDate.minute);
    if (!ObjectUtil.isNull(this.localDateSolar)) input.localDateSolar = newDate;
    return input;
  }

  preDay(count: number, solar: Solar): InputInfo {
    return this.convert(solar.next(-count));
  }

  nextDay(count: number, solar: Solar): InputInfo {
    return this.convert(solar.next(count));
  }

  preHour(count: number, solar: Solar): InputInfo {
    return this.convert(solar.nextHour(-count));
  }

  nextHour(count: number, solar: Solar): InputInfo {
    return this.convert(solar.nextHour(count));
  }

  private enter(year: number, month: number, day: number, hour: number, minute: number): void {
    this.localDate = {};
    this.localDateSolar = {};
    this.year = year;
    this.month = month;
    this.day = day;
    this.hour = hour;
    this.minute = minute;
  }
}

function randomGender(): GenderEnum {
  return Math.random() > 0.5 ? GenderEnum.MAIL : GenderEnum.FEMAIL;
}
