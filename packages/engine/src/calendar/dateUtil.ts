import { julianDayNumber } from '@vondrel/astronomy';
import { modulo } from '../core/utils';
import { Solar } from './dates';
import { hourClocks } from './hourClocks';
import { LunarUtil } from './lunarUtil';

export interface ParsedDateTime {
  readonly year: number;
  readonly month: number;
  readonly day: number;
  readonly hours: number;
  readonly minutes: number;
  readonly seconds: number;
}

/** Reads YYYY-MM-DD HH:mm; a part without digits is NaN, a text without a time gives nothing. */
export function parseDateTime(text: string): ParsedDateTime | undefined {
  const [date = '', time] = text.split(' ');
  if (!time) return undefined;
  const [year, month, day] = date.split('-').map((part) => Number.parseInt(part, 10));
  const [hours, minutes] = time.split(':').map((part) => Number.parseInt(part, 10));
  const none = Number.NaN;
  return {
    year: year ?? none,
    month: month ?? none,
    day: day ?? none,
    hours: hours ?? none,
    minutes: minutes ?? none,
    seconds: 0,
  };
}

/** Four pillars by their characters, and the Gregorian years to look for them in. */
export interface EightCharSearch {
  readonly yearGan: string;
  readonly yearZhi: string;
  readonly monthGan: string;
  readonly monthZhi: string;
  readonly dayGan: string;
  readonly dayZhi: string;
  readonly hourGan: string;
  readonly hourZhi: string;
  readonly starYear: number;
  readonly endYear: number;
}

/** A moment within the years that has the four pillars. Throws if there is none. */
export function parseEightChar(search: EightCharSearch): Solar {
  const { starYear, endYear } = search;
  const [yearGanZhi, monthGanZhi, dayGanZhi, timeGanZhi] = pillarsOf(search);
  const pillars = { yearGanZhi, monthGanZhi, dayGanZhi, timeGanZhi };
  const found =
    fastBaZiToSolar({ ...pillars, sect: 2, starYear, endYear }) ?? momentsWith(search)[0];
  if (!found) throw new Error('八字日期不在指定范围内');
  return found;
}

const pillarsOf = (search: EightCharSearch): [string, string, string, string] => [
  search.yearGan + search.yearZhi,
  search.monthGan + search.monthZhi,
  search.dayGan + search.dayZhi,
  search.hourGan + search.hourZhi,
];

/**
 * The moments within the years that have the four pillars, in the order of `Solar.fromBaZi`.
 *
 * A moment from 23:00 on can be written in three ways: as its own day with the 子 hour of the next
 * day, as its own day with that day's 子 hour, and as the next day. The last two are also the
 * pillars of a moment after midnight, so they give the late hour only if a 节 rules out the early
 * one.
 */
export function momentsWith(search: EightCharSearch): Solar[] {
  const [year, month, day, time] = pillarsOf(search);
  const found = (hour: string, sect: number) =>
    Solar.fromBaZi(year, month, day, hour, sect).filter(
      (solar) => solar.year >= search.starYear && solar.year <= search.endYear,
    );
  const usual = found(time, 2);
  if (usual.length > 0 || search.hourZhi !== '子') return usual;
  const nextZi = LunarUtil.JIA_ZI[(LunarUtil.getJiaZiIndex(time) + 12) % 60] ?? '';
  const ownDay = found(nextZi, 2);
  return ownDay.length > 0 ? ownDay : found(time, 1);
}

export interface BaZiSearch {
  readonly yearGanZhi: string;
  readonly monthGanZhi: string;
  readonly dayGanZhi: string;
  readonly timeGanZhi: string;
  readonly sect: number;
  readonly starYear: number;
  readonly endYear: number;
}

/** The first moment within the years that has the four pillars, found from the day's pillar. */
export function fastBaZiToSolar(search: BaZiSearch): Solar | undefined {
  const dayIndex = LunarUtil.getJiaZiIndex(search.dayGanZhi);
  const branch = LunarUtil.ZHI.indexOf(search.timeGanZhi.charAt(1)) - 1;
  if (dayIndex < 0 || branch < 0) return undefined;
  const clocks = hourClocks(branch).flat();
  const first = julianDayNumber(search.starYear, 1, 1);
  const end = julianDayNumber(search.endYear + 1, 1, 1);
  const firstIndex = LunarUtil.getJiaZiIndex(
    Solar.fromJulianDay(first).getLunar().getDayInGanZhi(),
  );
  // Starts a day earlier, because sect 1 counts moments from 23:00 on to the next day.
  for (let day = first + ((dayIndex - firstIndex + 60) % 60) - 1; day < end; day += 60) {
    for (const date of [Solar.fromJulianDay(day + 1), Solar.fromJulianDay(day)]) {
      if (date.year < search.starYear || date.year > search.endYear) continue;
      for (const [hour, minute] of clocks) {
        const solar = new Solar(date.year, date.month, date.day, hour, minute);
        if (carries(solar, search)) return solar;
      }
    }
  }
  return undefined;
}

function carries(solar: Solar, search: BaZiSearch): boolean {
  const eightChar = solar.getLunar().getEightChar(search.sect);
  return (
    eightChar.getYear() === search.yearGanZhi &&
    eightChar.getMonth() === search.monthGanZhi &&
    eightChar.getDay() === search.dayGanZhi &&
    eightChar.getTime() === search.timeGanZhi
  );
}

/** Turns the first YYYY-MM-DD HH:mm:ss of a text into YYYY年MM月DD日 HH时. */
export function formatToDateDesc(text: string): string {
  return text.replace(/(\d{4})-(\d{2})-(\d{2}) (\d{2}):\d{2}:\d{2}/, '$1年$2月$3日 $4时');
}

const CONSTELLATIONS: readonly [name: string, lastMonth: number, lastDay: number][] = [
  ['摩羯座', 1, 19],
  ['水瓶座', 2, 18],
  ['双鱼座', 3, 20],
  ['白羊座', 4, 19],
  ['金牛座', 5, 20],
  ['双子座', 6, 21],
  ['巨蟹座', 7, 22],
  ['狮子座', 8, 22],
  ['处女座', 9, 22],
  ['天秤座', 10, 23],
  ['天蝎座', 11, 22],
  ['射手座', 12, 21],
];

export function getConstellation(month: number, day: number): string {
  const sign = CONSTELLATIONS.find(
    ([, lastMonth, lastDay]) => month < lastMonth || (month === lastMonth && day <= lastDay),
  );
  return sign?.[0] ?? '摩羯座';
}

export function getShengxiaoChar(year: number): string {
  return '鼠牛虎兔龙蛇马羊猴鸡狗猪'.charAt(modulo(year - 4, 12));
}

/** Nominal age (虚岁) in the current year, at least 1; 0 for a text that is no date. */
export function getAge(text: string): number {
  const year = parseDateTime(text)?.year ?? Number.NaN;
  if (Number.isNaN(year)) return 0;
  return Math.max(1, new Date().getFullYear() - year + 1);
}

/** The year and month pillars above, the day and hour pillars below. */
export function formatEightChar(text?: string | null): { top: string; bottom: string } {
  if (!text || text.length < 8) return { top: text ?? '', bottom: '' };
  return { top: text.slice(0, 4), bottom: text.slice(4, 8) };
}
