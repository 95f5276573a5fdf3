import { CHEN, CHOU, type DizhiRecord, sortAesc, sortDesc, WEI, XU, YIN } from '../core/dizhi';
import { GenderEnum } from '../core/enums';
import { monthStem, type TianGanRecord } from '../core/tiangan';
import { present } from '../core/utils';
import type { ArrangeCharContext } from './arrangeCharContext';
import type { ChartPalaces } from './chartPalaces';
import { DaxianPalaceLayer } from './daxianPalaceLayer';

/** Where the small limit starts, by the year branch's place in its triad (三合). */
const XIAOXIAN_DESC: readonly DizhiRecord[] = [XU, WEI, CHEN, CHOU];

/** From 寅 on the palaces have the stems of the birth year's months. */
export function initTianGan(chart: ChartPalaces, yearTianGan: TianGanRecord): void {
  sortAesc(YIN).forEach((dizhi, i) => {
    chart.palaceAt(dizhi).tianGan = monthStem(yearTianGan.index, i + 1);
  });
}

/** The years of a palace are those of its own branch. */
export function addAgeAndYearList(chart: ChartPalaces, context: ArrangeCharContext): void {
  const { year, yearDizhi } = context.arrangeCharParam;
  sortAesc(yearDizhi).forEach((dizhi, i) => {
    const palace = chart.palaceAt(dizhi);
    for (let cycle = 0; cycle < 13; cycle++) {
      palace.palaceAgeList.push(i + 1 + 12 * cycle);
      palace.palaceYearList.push(year + i + 12 * cycle);
    }
  });
}

/** 起大限: ten years a palace from the Ming palace on, beginning at the number of the bureau. */
export function addDaxianInfo(chart: ChartPalaces, context: ArrangeCharContext): void {
  const param = context.arrangeCharParam;
  const run = param.isAescArrange() ? sortAesc : sortDesc;
  run(context.mingPalaceDizhi).forEach((dizhi, i) => {
    const palace = chart.palaceAt(dizhi);
    const startAge = present(context.wuXingju).juNumber + 10 * i;
    const startYear = param.year + startAge - 1;
    palace.addAgeRange(startAge, startAge + 9);
    palace.addYearRange(startYear, startYear + 9);
    const daxian = new DaxianPalaceLayer();
    daxian.addInfo(context, dizhi, present(palace.tianGan), startAge, startAge + 9);
    palace.daxian = daxian;
  });
}

export function addTongXian(chart: ChartPalaces, context: ArrangeCharContext): void {
  const tongXian = new DaxianPalaceLayer();
  tongXian.addInfoForTongXian(context, present(chart.benmingPalace).starAge);
  chart.tongXian = tongXian;
}

/** 起小限: a year a palace, forward for men and backward for women. */
export function addXiaoxian(chart: ChartPalaces, context: ArrangeCharContext): void {
  const { gender, yearDizhi } = context.arrangeCharParam;
  const start = present(XIAOXIAN_DESC[(yearDizhi.index - 1) % 4]);
  const run = gender === GenderEnum.MAIL ? sortAesc : sortDesc;
  run(start).forEach((dizhi, i) => {
    const palace = chart.palaceAt(dizhi);
    for (let cycle = 0; cycle < 12; cycle++) palace.xiaoXian.push(i + 1 + 12 * cycle);
  });
}
