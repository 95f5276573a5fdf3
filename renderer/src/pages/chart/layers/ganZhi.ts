import {
  CharConfig,
  Lunar,
  LunarMonth,
  LunarUtil,
  TianGanCollection,
  ZiShiType,
} from '@vondrel/engine';
import type { ChartDaxian } from '../../../chart/types';

const GANS = Array.from('甲乙丙丁戊己庚辛壬癸');
const ZHIS = Array.from('子丑寅卯辰巳午未申酉戌亥');

/** 五鼠遁: day stem → stem of the 子 hour. */
const WUSHU_START: Readonly<Record<string, string>> = {
  甲: '甲',
  己: '甲',
  乙: '丙',
  庚: '丙',
  丙: '戊',
  辛: '戊',
  丁: '庚',
  壬: '庚',
  戊: '壬',
  癸: '壬',
};

/** Stands for the stem and branch of a day that its month does not have. */
export const NO_DAY = '—';

/** The stem and branch of a lunar year. */
export function yearGanZhi(year: number): string {
  return `${GANS.at((year - 4) % 10)}${ZHIS.at((year - 4) % 12)}`;
}

/** The years of a decade with their stems and branches. */
export function calLiunian(
  daxian: Pick<ChartDaxian, 'years'> | null,
): { year: number; text: string }[] {
  return (daxian?.years ?? []).map((year) => ({ year, text: yearGanZhi(year) }));
}

/** How day pillars count the late 子 hour: 2 leaves it on its day, 1 moves it to the next. */
function liuriSect(): 1 | 2 {
  return CharConfig.getInstance().eightCharConfig.ziShiType === ZiShiType.TODY ? 2 : 1;
}

/** The twelve months of a year; a leap month has no entry. */
export function liuyueGanZhiList(year: number | null): string[] {
  if (year === null) return [];
  return ZHIS.map((_, i) => {
    const gan = TianGanCollection.calMonthTianGan(year, i + 1).name;
    return `${gan}${ZHIS[(i + 2) % 12]}`;
  });
}

/** Thirty days, whatever the length of the month. */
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
  const dayGan = liuriGanZhiList(year, month)[day - 1]?.charAt(0) ?? '';
  const start = WUSHU_START[dayGan];
  if (!start) return ZHIS.map(() => NO_DAY);
  return ZHIS.map((zhi, i) => `${GANS[(GANS.indexOf(start) + i) % 10]}${zhi}`);
}

function dayPillar(year: number, month: number, day: number): string {
  return new Lunar(year, month, day, 0, 0, 0).getEightChar(liuriSect()).getDay();
}
