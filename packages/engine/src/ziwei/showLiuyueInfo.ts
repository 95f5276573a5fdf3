/*
 * Carries one lunar month with its Chinese name, stem and branch for display, and stays empty
 * until `addLunarMonthInfo` fills all the fields together.
 */
import { LunarUtil } from '../calendar';
import { DizhiCollection, type DizhiRecord } from '../core/dizhi';
import { TianGanCollection, type TianGanRecord } from '../core/tiangan';
import type { OrEmpty } from '../core/utils';

/** The lunar month that falls in a palace in the year layer. */
export class ShowLiuyueInfo {
  year = 0;
  /**
   * 0 means that no month is set, which `getPalaceShowLiuYueDesc` in `Palace` relies on.
   */
  lunarMonth = 0;
  cnMonth = '';
  tianGan: OrEmpty<TianGanRecord> = {};
  dizhi: OrEmpty<DizhiRecord> = {};

  addLunarMonthInfo(year: number, lunarMonth: number): void {
    this.year = year;
    this.lunarMonth = lunarMonth;
    // Months count from 1 but the list from 0; a month beyond the list gets an empty name.
    this.cnMonth = LunarUtil.monthCnList[lunarMonth - 1] ?? '';
    this.tianGan = TianGanCollection.calMonthTianGan(year, lunarMonth);
    this.dizhi = DizhiCollection.calDizhiByMonth(lunarMonth);
  }

  getGanZhiDesc(): string {
    return (this.tianGan.name ?? '') + (this.dizhi.name ?? '');
  }

  getPalaceShowInfo(): string {
    return this.getShowMonthCn();
  }

  getShowMonthCn(): string {
    return this.cnMonth + (this.tianGan.name ?? '');
  }
}
