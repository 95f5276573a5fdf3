import { hourGanZhiOf, JieQi, type Lunar, Solar } from '@vondrel/engine';
import { JIA_ZI_60, jiaZiIndex, modulo } from './ganZhi';
import type { ZiShi } from './types';

const DAY = 86_400;

/**
 * The moment of a board, with what its bureau and its plates need. Days and hours are counted from
 * calendar dates and clock times, not with `Date`, because the machine's time zone may have summer
 * time.
 */
export interface QimenTime {
  solar: Solar;
  lunar: Lunar;
  /** 正月初一. */
  lunarLabel: string;
  yearGanZhi: string;
  monthGanZhi: string;
  dayGanZhi: string;
  hourGanZhi: string;
  /** The solar term in force; empty when the calendar has none. */
  prevJieQiName: string;
  prevJieQiSolar: Solar | undefined;
  nextJieQiName: string;
  nextJieQiSolar: Solar | undefined;
  /** Midnights passed since the day of the term. */
  daysFromJieQi: number;
  /** Whole hours since the moment of the term. */
  hoursFromJieQi: number;
}

const clockSeconds = (solar: Solar): number => (solar.hour * 60 + solar.minute) * 60 + solar.second;

export function secondsBetween(from: Solar, to: Solar): number {
  return to.subtract(from) * DAY + clockSeconds(to) - clockSeconds(from);
}

export function addMinutes(solar: Solar, minutes: number): Solar {
  const seconds = clockSeconds(solar) + Math.round(minutes * 60);
  const { year, month, day } = solar.next(Math.floor(seconds / DAY));
  const clock = modulo(seconds, DAY);
  return new Solar(
    year,
    month,
    day,
    Math.floor(clock / 3600),
    Math.floor(clock / 60) % 60,
    clock % 60,
  );
}

/** YYYY-MM-DD HH:mm. */
export function solarToMinuteString(solar: Solar): string {
  return solar.toYmdHms().slice(0, -3);
}

export function normalizeQimenTime(
  askTime: Solar,
  trueSolarMinutes = 0,
  ziShi: ZiShi = 'nextDay',
): QimenTime {
  const solar = addMinutes(askTime, Number.isFinite(trueSolarMinutes) ? trueSolarMinutes : 0);
  const lunar = solar.getLunar();
  const civilDay = lunar.getDayInGanZhi();
  const nextDay = JIA_ZI_60[(jiaZiIndex(civilDay) + 1) % 60] ?? civilDay;
  const dayGanZhi = ziShi === 'nextDay' && solar.hour === 23 ? nextDay : civilDay;
  const terms = lunar.getJieqi();
  const prev = JieQi.getNearJieQi(false, undefined, false, solar, terms);
  const next = JieQi.getNearJieQi(true, undefined, false, solar, terms);
  const prevSolar = prev?.getSolar();
  return {
    solar,
    lunar,
    lunarLabel: `${lunar.getMonthInChinese()}月${lunar.getDayInChinese()}`,
    yearGanZhi: lunar.getYearInGanZhiExact(),
    monthGanZhi: lunar.getMonthInGanZhiExact(),
    dayGanZhi,
    // The calendar's own hour pillar always takes the next day's stem from 23:00 on.
    hourGanZhi: hourGanZhiOf(dayGanZhi.charAt(0), lunar.getTimeZhiIndex()),
    prevJieQiName: prev?.getName() ?? '',
    prevJieQiSolar: prevSolar,
    nextJieQiName: next?.getName() ?? '',
    nextJieQiSolar: next?.getSolar(),
    daysFromJieQi: prevSolar ? solar.subtract(prevSolar) : 0,
    hoursFromJieQi: prevSolar ? Math.floor(secondsBetween(prevSolar, solar) / 3600) : 0,
  };
}
