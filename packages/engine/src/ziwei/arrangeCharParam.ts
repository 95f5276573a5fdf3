/*
 * Turns an arranged lunar date and a gender into the plain values a chart is built from: year,
 * month, day, hour, and the stem and branch of each pillar. The constructor reads them once, after
 * the late-Zi and leap-month rules have already moved the date. ArrangeCharContext then derives
 * the Ming and Shen palaces, the nominal age and the first decade from these fields.
 */
import type { EightChar, Lunar } from '../calendar';
import { CharConfig } from '../core/charConfig';
import { DizhiCollection, type DizhiRecord } from '../core/dizhi';
import { GenderEnum } from '../core/enums';
import { TianGanCollection, type TianGanRecord } from '../core/tiangan';
import { NumberUtil, present } from '../core/utils';

const stemAt = (position: number): TianGanRecord =>
  present(TianGanCollection.fetchTianGanByCollectionIndex(position));
const branchAt = (position: number): DizhiRecord =>
  present(DizhiCollection.fetchDizhiByCollectionIndex(position));

/** The birth data that the placement rules use. */
export class ArrangeCharParam {
  readonly gender: GenderEnum;
  readonly year: number;
  /** Without the sign of a leap month. */
  readonly month: number;
  readonly day: number;
  readonly hour: number;
  readonly eightChar: EightChar;
  /** The year changes at the lunar new year, not at 立春. */
  readonly yearTianGan: TianGanRecord;
  readonly yearDizhi: DizhiRecord;
  readonly monthTianGan: TianGanRecord;
  readonly monthDizhi: DizhiRecord;
  readonly dayTianGan: TianGanRecord;
  readonly dayDizhi: DizhiRecord;
  readonly hourTianGan: TianGanRecord;
  readonly hourDizhi: DizhiRecord;
  readonly type: '阳' | '阴';

  constructor(lunar: Lunar, gender: GenderEnum) {
    this.gender = gender;
    this.year = lunar.getYear();
    this.month = Math.abs(lunar.getMonth());
    this.day = lunar.getDay();
    this.hour = lunar.getHour();
    // Follows the late-Zi setting of the eight characters, whereas the stem and branch fields
    // below come straight from the lunar date and ignore that setting.
    this.eightChar = lunar.getEightChar(CharConfig.getInstance().eightCharConfig.sect);
    this.yearTianGan = stemAt(lunar.getYearGanIndex());
    this.yearDizhi = branchAt(lunar.getYearZhiIndex());
    this.monthTianGan = stemAt(lunar.getMonthGanIndex());
    this.monthDizhi = branchAt(lunar.getMonthZhiIndex());
    this.dayTianGan = stemAt(lunar.getDayGanIndex());
    this.dayDizhi = branchAt(lunar.getDayZhiIndex());
    this.hourTianGan = stemAt(lunar.getTimeGanIndex());
    this.hourDizhi = branchAt(lunar.getTimeZhiIndex());
    this.type = NumberUtil.isOdd(this.yearTianGan.index) ? '阳' : '阴';
  }

  /** 阳男阴女 run forward, 阴男阳女 backward. */
  isAescArrange(): boolean {
    // 1985 has an even stem index, so for a woman both sides are false and the result is true.
    return (this.gender === GenderEnum.MAIL) === NumberUtil.isOdd(this.yearTianGan.index);
  }
}
