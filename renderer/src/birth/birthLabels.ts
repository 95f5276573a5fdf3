import { DizhiCollection, type DizhiRecord, LunarUtil } from '@vondrel/engine';
import type { BirthMode } from './birthTime';

const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, step) => first + step);

export const MODE_LABEL: Readonly<Record<BirthMode, string>> = {
  solar: '公历',
  lunar: '农历',
  bazi: '四柱',
};
const YEAR_OPTIONS = range(1900, 2099).map(String);
export const HOUR_OPTIONS = range(0, 23).map(String);
export const MINUTE_OPTIONS = range(0, 59).map(String);
export const STAR_YEAR_OPTIONS = [1924, 1984, 2044];

/** Adds a year outside the usual range at the start or the end of the list. */
export function yearOptionsOf(year: string): string[] {
  const value = Number(year);
  if (value && value < 1900) return [year, ...YEAR_OPTIONS];
  return value > 2099 ? [...YEAR_OPTIONS, year] : YEAR_OPTIONS;
}

export function lunarMonthLabel(month: number): string {
  const name = LunarUtil.MONTH[Math.abs(month)] || String(Math.abs(month));
  return `${month < 0 ? '闰' : ''}${name}月`;
}

export function lunarDayLabel(day: number): string {
  return LunarUtil.DAY[day] ?? String(day);
}

/** 阳干配阳支，阴干配阴支. Without a stem every branch. */
export function legalZhiOf(gan: string): readonly DizhiRecord[] {
  const stem = LunarUtil.GAN.indexOf(gan);
  const branches = DizhiCollection.dizhiList;
  return stem > 0 ? branches.filter(({ index }) => index % 2 === stem % 2) : branches;
}

/** The branch of a clock hour; 子 has both ends of the day. */
export function shichenOf(hour: number | string): string {
  const value = typeof hour === 'string' && hour.trim() === '' ? Number.NaN : Number(hour);
  if (!Number.isFinite(value)) return '';
  const place = (((Math.trunc(value) + 1) % 24) + 24) % 24;
  return DizhiCollection.dizhiList[Math.floor(place / 2)]?.name ?? '';
}
