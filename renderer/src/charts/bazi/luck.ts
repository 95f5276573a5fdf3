import { type EightChar, present, type TenGodRecord, type Yun } from '@vondrel/engine';
import { type BaziColumn, buildYunCol, colorOf, type LuckPillar } from './columns';

/** Indexes of the chosen 大运, 流年 and 流月 in their strips. */
export interface LuckPicks {
  dyIdx: number;
  lnIdx: number;
  lyIdx: number;
}

/** The 流月 that the user picked. It stays picked when a corrected birth moves it to another 大运. */
export interface LuckMonth {
  /** Null for a 小运 without years. */
  year: number | null;
  /** 0 is the month that begins with 立春. */
  month: number;
}

export function monthOfPicks(yun: Yun, { dyIdx, lnIdx, lyIdx }: LuckPicks): LuckMonth {
  const year = yun.getDaYunList()[dyIdx]?.getLiuNianList()[lnIdx]?.getYear() ?? null;
  return { year, month: lyIdx };
}

/** Undefined if no 大运 of this birth contains the year. */
export function picksOfMonth(yun: Yun, { year, month }: LuckMonth): LuckPicks | undefined {
  if (year === null) return { dyIdx: 0, lnIdx: 0, lyIdx: month };
  for (const [dyIdx, daYun] of yun.getDaYunList().entries()) {
    const lnIdx = daYun.getLiuNianList().findIndex((liuNian) => liuNian.getYear() === year);
    if (lnIdx >= 0) return { dyIdx, lnIdx, lyIdx: month };
  }
  return undefined;
}

/** A cell of a strip: two small texts over a stem and a branch, each with its ten god in short. */
export interface LuckCell {
  texts: readonly [string, string];
  signs: readonly { name: string; color: string; god: string }[];
}

export interface LuckView {
  columns: readonly BaziColumn[];
  years: readonly LuckCell[];
  months: readonly LuckCell[];
}

/** The ten luck periods; the one before luck starts is 小运. */
export function daYunCells(ec: EightChar, yun: Yun): LuckCell[] {
  return yun.getDaYunList().map((daYun, i) => {
    const age = i === 0 ? '小运' : daYun.fetchStartAgeDesc();
    return cellOf(ec, daYun, age, String(daYun.getStartYear()));
  });
}

/**
 * The luck columns and the strips of years and months. An index beyond its list selects the first
 * entry.
 */
export function luckOf(ec: EightChar, yun: Yun, picks: LuckPicks): LuckView {
  const daYunList = yun.getDaYunList();
  const daYun = daYunList[picks.dyIdx] ?? daYunList[0];
  const years = daYun?.getLiuNianList() ?? [];
  const liuNian = years[picks.lnIdx] ?? years[0];
  const months = liuNian?.getLiuYueList() ?? [];
  const liuYue = months[picks.lyIdx] ?? months[0];
  return {
    columns: [
      buildYunCol(ec, '大运', daYun),
      buildYunCol(ec, '流年', liuNian),
      buildYunCol(ec, '流月', liuYue),
    ],
    years: years.map((year) => cellOf(ec, year, year.fetchStartAgeDesc(), String(year.getYear()))),
    months: months.map((month) => cellOf(ec, month, month.getJieName(), month.getJieDateStr())),
  };
}

function cellOf(ec: EightChar, pillar: LuckPillar, ...texts: [string, string]): LuckCell {
  const router = ec.getTenGodRouter();
  const [gan, zhi] = [pillar.getGan(), pillar.getDizhi()];
  const sign = (name: string, god: TenGodRecord) => ({
    name,
    color: colorOf(name),
    god: god.alias(),
  });
  return {
    texts,
    signs: [
      sign(gan.name, present(router.getGanTenGod(gan))),
      sign(zhi.name, router.getDiZhiTenGod(zhi)),
    ],
  };
}
