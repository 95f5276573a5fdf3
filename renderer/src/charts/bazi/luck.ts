import { type EightChar, present, type TenGodRecord, type Yun } from '@vondrel/engine';
import { type BaziColumn, buildYunCol, colorOf, type LuckPillar } from './columns';

/** The picked 大运, 流年 of it and 流月 of that. */
export interface LuckPicks {
  dyIdx: number;
  lnIdx: number;
  lyIdx: number;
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

/** The luck columns and the strips of years and months; a pick beyond its list takes the first. */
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
