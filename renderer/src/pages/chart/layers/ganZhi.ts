import {
  CharConfig,
  DizhiCollection,
  hourGanZhiOf,
  Lunar,
  LunarMonth,
  LunarUtil,
  TianGanCollection,
} from '@vondrel/engine';
import type { ChartDaxian } from '../../../charts/ziwei/types';

const HOURS = [...DizhiCollection.dizhiList.keys()];
const MONTHS = HOURS.map((i) => i + 1);

/** The names of lunar months, of their days and of the hours. */
export const LIUYUE = LunarUtil.monthCnList;
export const LIURI = LunarUtil.DAY.slice(1);
export const LIUSHI = LunarUtil.ZHI.slice(1).map((zhi) => `${zhi}时`);

/** Stands for the stem and branch of a day that its month does not have. */
export const NO_DAY = '—';

/** The stem and branch of a lunar year. */
export function yearGanZhi(year: number): string {
  return LunarUtil.JIA_ZI.at((year - 4) % 60) ?? '';
}

/** The years of a decade with their stems and branches. */
export function calLiunian(
  daxian: Pick<ChartDaxian, 'years'> | null,
): { year: number; text: string }[] {
  return (daxian?.years ?? []).map((year) => ({ year, text: yearGanZhi(year) }));
}

/** The twelve months of a year; a leap month has no entry. */
export function liuyueGanZhiList(year: number | null): string[] {
  if (year === null) return [];
  return MONTHS.map(
    (month) =>
      TianGanCollection.calMonthTianGan(year, month).name +
      DizhiCollection.calDizhiByMonth(month).name,
  );
}

/** Always 30 entries; a day that the month lacks is `NO_DAY`. */
export function liuriGanZhiList(year: number | null, month: number | null): string[] {
  if (year === null || month === null) return [];
  const length = LunarMonth.fromYm(year, month)?.getDayCount() ?? 0;
  // Day pillars follow one another without a gap, so the first one gives them all.
  const first = length === 0 ? 0 : LunarUtil.getJiaZiIndex(dayPillar(year, month, 1));
  return Array.from({ length: 30 }, (_, i) =>
    i < length ? (LunarUtil.JIA_ZI[(first + i) % 60] ?? NO_DAY) : NO_DAY,
  );
}

export function liushiGanZhiList(
  year: number | null,
  month: number | null,
  day: number | null,
): string[] {
  if (year === null || month === null || day === null) return [];
  const pillar = liuriGanZhiList(year, month)[day - 1] ?? NO_DAY;
  return HOURS.map((hour) => hourGanZhiOf(pillar.charAt(0), hour) || NO_DAY);
}

function dayPillar(year: number, month: number, day: number): string {
  const { sect } = CharConfig.getInstance().eightCharConfig;
  return new Lunar(year, month, day, 0, 0, 0).getEightChar(sect).getDay();
}
