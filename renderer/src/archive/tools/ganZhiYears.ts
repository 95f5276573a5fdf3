/*
 * Builds a row for each year of a span around the current one, in ascending order, and keeps the
 * rows that match the chosen stem and branch.
 */
import { DizhiCollection, getShengxiaoChar, TianGanCollection } from '@vondrel/engine';

export const YEAR_SPAN_BACK = 120;
export const YEAR_SPAN_FORWARD = 60;

interface GanZhiYear {
  year: number;
  gan: string;
  zhi: string;
  ganzhi: string;
  zodiac: string;
  /** Negative for future years. */
  age: number;
  future: boolean;
}

/** The years around the current one with this stem and branch. An empty text matches all. */
export function yearsOfGanZhi(
  gan: string,
  zhi: string,
  currentYear: number,
  spanBack = YEAR_SPAN_BACK,
  spanForward = YEAR_SPAN_FORWARD,
): GanZhiYear[] {
  // The 1 counts the current year itself: 120 + 60 + 1 = 181 rows, for 2026 from 1906 to 2086.
  const years = Array.from({ length: spanBack + spanForward + 1 }, (_, i) => {
    const year = currentYear - spanBack + i;
    const stem = TianGanCollection.calTianByYear(year).name;
    const branch = DizhiCollection.calDizhiByYear(year).name ?? '';
    return {
      year,
      gan: stem,
      zhi: branch,
      ganzhi: stem + branch,
      zodiac: getShengxiaoChar(year),
      age: currentYear - year,
      future: year > currentYear,
    };
  });
  // A pair of unlike polarity, such as 甲 and 丑, never occurs and gives an empty list.
  return years.filter((row) => (!gan || row.gan === gan) && (!zhi || row.zhi === zhi));
}
