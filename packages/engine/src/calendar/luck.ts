import { DizhiCollection, type DizhiRecord } from '../core/dizhi';
import { GenderEnum } from '../core/enums';
import { TianGanCollection, type TianGanRecord } from '../core/tiangan';
import { modulo, present } from '../core/utils';
import type { Lunar, Solar } from './dates';
import type { EightChar } from './eightChar';
import { JieQi } from './jieQi';
import { LunarUtil } from './lunarUtil';

/** 寅, which opens the year, among the branches from 子. */
const YIN_INDEX = LunarUtil.BASE_MONTH_ZHI_INDEX;

/** 旬空 of a pair: two branch names. */
function computeMissing(gan: TianGanRecord, dizhi: DizhiRecord): string {
  return LunarUtil.getXunKong(gan.name + dizhi.name);
}

interface LuckStart {
  readonly startYear: number;
  readonly startMonth: number;
  readonly startDay: number;
  readonly startHour: number;
}

/** 起运 to the minute: 4320 minutes (three days) are a year, 360 a month, 12 a day. */
function startByMinutes(from: Solar, to: Solar): LuckStart {
  const minutes = to.subtractMinute(from);
  return {
    startYear: Math.floor(minutes / 4320),
    startMonth: Math.floor((minutes % 4320) / 360),
    startDay: Math.floor((minutes % 360) / 12),
    startHour: (minutes % 12) * 2,
  };
}

/**
 * 起运 by days and two-hour blocks: three days are a year, a day four months, a block ten days.
 * That 23:00 counts as 亥 is meant (docs/rules-of-the-craft.md).
 */
function startByBlocks(from: Solar, to: Solar): LuckStart {
  const block = ({ hour, minute }: Solar) =>
    hour === 23 ? 11 : DizhiCollection.getTimeZhiIndex(hour, minute);
  let blocks = block(to) - block(from);
  let days = to.subtract(from);
  if (blocks < 0) {
    blocks += 12;
    days -= 1;
  }
  const months = days * 4 + Math.floor((blocks * 10) / 30);
  return {
    startYear: Math.floor(months / 12),
    startMonth: months % 12,
    startDay: (blocks * 10) % 30,
    startHour: 0,
  };
}

/** 起运 and the ten luck periods of a birth. */
export class Yun {
  readonly lunar: Lunar;
  /** Whether the periods run forward (顺行) through the sixty-cycle. */
  readonly forward: boolean;
  readonly startYear: number;
  readonly startMonth: number;
  readonly startDay: number;
  readonly startHour: number;
  readonly daYunList: readonly DaYun[];

  static computeMissing = computeMissing;

  constructor(
    eightChar: EightChar,
    readonly gender: number = GenderEnum.MAIL,
    readonly sect = 1,
  ) {
    this.lunar = eightChar.getLunar();
    const isYang = this.lunar.getYearGanIndexExact() % 2 === 0;
    this.forward = isYang === (gender === GenderEnum.MAIL);
    const birth = this.lunar.getSolar();
    const [from, to] = this.forward
      ? [birth, this.lunar.getNextJie().getMySolar()]
      : [this.lunar.getPrevJie().getMySolar(), birth];
    const start = sect === 2 ? startByMinutes(from, to) : startByBlocks(from, to);
    this.startYear = start.startYear;
    this.startMonth = start.startMonth;
    this.startDay = start.startDay;
    this.startHour = start.startHour;
    this.daYunList = this.getDaYun(10);
  }

  getDaYun(count: number): DaYun[] {
    return Array.from({ length: count }, (_, index) => new DaYun(this, index));
  }

  getStartSolar(): Solar {
    return this.lunar
      .getSolar()
      .nextYear(this.startYear)
      .nextMonth(this.startMonth)
      .next(this.startDay)
      .nextHour(this.startHour);
  }

  /**
   * The period of a date. Dates before the birth count as the year of birth, and dates after the
   * last period give the last one.
   */
  computeCurDaYun(date: Lunar): DaYun {
    const year = Math.max(date.yearByLiChun, this.lunar.getYear());
    return present(this.daYunList.findLast((daYun) => daYun.startYear <= year));
  }

  getYunStartDesc(): string {
    return `出生后${this.startYear}年${this.startMonth}月${this.startDay}日${this.startHour}时起运`;
  }

  getStartYear(): number {
    return this.startYear;
  }

  getStartMonth(): number {
    return this.startMonth;
  }

  getStartDay(): number {
    return this.startDay;
  }

  getStartHour(): number {
    return this.startHour;
  }

  isForward(): boolean {
    return this.forward;
  }

  getGender(): number {
    return this.gender;
  }

  getSect(): number {
    return this.sect;
  }

  getLunar(): Lunar {
    return this.lunar;
  }

  getDaYunList(): readonly DaYun[] {
    return this.daYunList;
  }
}

/**
 * 大运; the one of index 0 covers the years before luck starts (小运) and has the month's pillar.
 */
export class DaYun {
  readonly lunar: Lunar;
  readonly startYear: number;
  readonly endYear: number;
  /** Nominal ages (虚岁): the lunar year of birth is age 1. */
  readonly startAge: number;
  readonly endAge: number;
  readonly gan: TianGanRecord;
  readonly dizhi: DizhiRecord;
  readonly missing: string;
  readonly liuNianList: readonly LiuNian[];

  constructor(
    readonly yun: Yun,
    readonly index: number,
  ) {
    this.lunar = yun.getLunar();
    const birthYear = this.lunar.getYear();
    const luckYear = yun.getStartSolar().getYear();
    if (index === 0) {
      this.startYear = birthYear;
      this.endYear = luckYear - 1;
    } else {
      this.startYear = luckYear + (index - 1) * 10;
      this.endYear = this.startYear + 9;
    }
    this.startAge = this.startYear - birthYear + 1;
    this.endAge = this.endYear - birthYear + 1;

    const month = LunarUtil.getJiaZiIndex(this.lunar.getMonthInGanZhiExact());
    const pair = LunarUtil.JIA_ZI[(month + (yun.isForward() ? index : 60 - index)) % 60] ?? '';
    this.gan = present(TianGanCollection.fetchTianGanByName(pair.charAt(0)));
    this.dizhi = present(DizhiCollection.fetchDizhiByName(pair.charAt(1)));
    this.missing = computeMissing(this.gan, this.dizhi);
    this.liuNianList = Array.from(
      { length: Math.max(0, this.endYear - this.startYear + 1) },
      (_, i) => new LiuNian(this, i),
    );
  }

  fetchStartAgeDesc(): string {
    return `${this.startAge}岁`;
  }

  /**
   * The flowing year of a date: the last one after the period's end, undefined before its start.
   */
  getCurLiuNian(date: Lunar): LiuNian | undefined {
    return this.liuNianList[Math.min(date.yearByLiChun, this.endYear) - this.startYear];
  }

  getStartYear(): number {
    return this.startYear;
  }

  getEndYear(): number {
    return this.endYear;
  }

  getStartAge(): number {
    return this.startAge;
  }

  getEndAge(): number {
    return this.endAge;
  }

  getIndex(): number {
    return this.index;
  }

  getGan(): TianGanRecord {
    return this.gan;
  }

  getDizhi(): DizhiRecord {
    return this.dizhi;
  }

  getMissing(): string {
    return this.missing;
  }

  getLiuNianList(): readonly LiuNian[] {
    return this.liuNianList;
  }
}

/** 流年 */
export class LiuNian {
  readonly year: number;
  readonly age: number;
  readonly gan: TianGanRecord;
  readonly dizhi: DizhiRecord;
  readonly missing: string;
  private firstDay: Lunar | undefined;

  constructor(
    readonly daYun: DaYun,
    readonly index: number,
  ) {
    this.year = daYun.startYear + index;
    this.age = daYun.startAge + index;
    this.gan = TianGanCollection.calTianByYear(this.year);
    this.dizhi = present(DizhiCollection.calDizhiByYear(this.year));
    this.missing = computeMissing(this.gan, this.dizhi);
  }

  /** The lunar new year's day, worked out on first use because a cycle has a hundred such years. */
  get liuNianLunar(): Lunar {
    this.firstDay ??= this.daYun.lunar.firstDayOf(this.year, 1);
    return this.firstDay;
  }

  fetchStartAgeDesc(): string {
    return `${this.age}岁`;
  }

  getLiuYueList(): LiuYue[] {
    return Array.from({ length: 12 }, (_, index) => new LiuYue(this, index));
  }

  /** The flowing month of a date: it begins on the day of its 节, as the months are shown. */
  getCurLiuYue(date: Lunar): LiuYue {
    return new LiuYue(this, modulo(date.getMonthZhiIndex() - YIN_INDEX, 12));
  }

  getYear(): number {
    return this.year;
  }

  getAge(): number {
    return this.age;
  }

  getIndex(): number {
    return this.index;
  }

  getDaYun(): DaYun {
    return this.daYun;
  }

  getGan(): TianGanRecord {
    return this.gan;
  }

  getDizhi(): DizhiRecord {
    return this.dizhi;
  }

  getMissing(): string {
    return this.missing;
  }

  getLiuNianLunar(): Lunar {
    return this.liuNianLunar;
  }
}

/** 流月 */
export class LiuYue {
  readonly gan: TianGanRecord;
  readonly dizhi: DizhiRecord;
  readonly missing: string;
  /** The 节 that opens the month, and its date as month/day. */
  readonly jieName: string;
  readonly jieDateStr: string;

  constructor(
    readonly liuNian: LiuNian,
    readonly index: number,
  ) {
    const { year, liuNianLunar } = liuNian;
    const month = index + 1;
    this.gan = TianGanCollection.calMonthTianGan(year, month);
    this.dizhi = DizhiCollection.calDizhiByMonth(month);
    this.missing = computeMissing(this.gan, this.dizhi);
    this.jieName = JieQi.JIE[index] ?? '';
    // The twelfth month opens with the 小寒 of the following January.
    const key = this.jieName === '小寒' ? 'XIAO_HAN' : this.jieName;
    this.jieDateStr = present(liuNianLunar.getJieqi().get(key)).toMmDd();
  }

  /** The first day of the lunar month; a few years of antiquity lack one (改正朔). */
  get liuYueLunar(): Lunar {
    return this.liuNian.liuNianLunar.firstDayOf(this.liuNian.year, this.index + 1);
  }

  getMonth(): number {
    return this.index + 1;
  }

  getGan(): TianGanRecord {
    return this.gan;
  }

  getDizhi(): DizhiRecord {
    return this.dizhi;
  }

  getMissing(): string {
    return this.missing;
  }

  getJieName(): string {
    return this.jieName;
  }

  getJieDateStr(): string {
    return this.jieDateStr;
  }

  getIndex(): number {
    return this.index;
  }

  getLiuNian(): LiuNian {
    return this.liuNian;
  }

  getLiuYueLunar(): Lunar {
    return this.liuYueLunar;
  }
}
