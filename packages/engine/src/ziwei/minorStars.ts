import { CharConfig } from '../core/charConfig';
import {
  add,
  CHEN,
  CHOU,
  type DizhiRecord,
  HAI,
  MAO,
  sortAesc,
  sortDesc,
  WU,
  XU,
  YOU,
} from '../core/dizhi';
import { NumberUtil, present } from '../core/utils';
import type { ArrangeCharContext } from './arrangeCharContext';
import type { ChartPalaces } from './chartPalaces';
import { P_JIAOYOU, P_JI_E } from './palaceName';
import { StarPosition } from './starPosition';
import * as stars from './stars';

/** Places stars in the given order, which is the order in which a palace lists them. */
export function placeStars(
  chart: ChartPalaces,
  places: readonly (readonly [stars.StarRecord, DizhiRecord | undefined])[],
): void {
  for (const [star, dizhi] of places) {
    chart.palaceAt(present(dizhi)).addStar(star);
  }
}

/** 煞曜 and the like: fourteen stars by hour, year and month. */
export function arrangeShenSha(chart: ChartPalaces, context: ArrangeCharContext): void {
  const { yearTianGan, yearDizhi, month, hourDizhi } = context.arrangeCharParam;
  const hours = hourDizhi.index - 1;
  const luCun = present(StarPosition.LU_CUN.get(yearTianGan));
  const hongLuan = add(MAO, 1 - yearDizhi.index);
  placeStars(chart, [
    [stars.S_DI_KONG, add(HAI, -hours)],
    [stars.S_DI_JIE, add(HAI, hours)],
    [stars.S_LU_CUN, luCun],
    [stars.S_TUO_LUO, add(luCun, -1)],
    [stars.S_QING_YANG, add(luCun, 1)],
    [stars.S_TIAN_KUI, StarPosition.TIAN_KUI.get(yearTianGan)],
    [stars.S_TIAN_YUE, StarPosition.TIAN_YUE.get(yearTianGan)],
    [stars.S_HUO_XING, add(present(StarPosition.HUO_XING.get(yearDizhi)), hours)],
    [stars.S_LING_XING, add(present(StarPosition.LING_XING.get(yearDizhi)), hours)],
    [stars.S_HONG_LUAN, hongLuan],
    [stars.S_TIAN_XI, add(hongLuan, 6)],
    [stars.S_TIAN_XING, add(YOU, month - 1)],
    [stars.S_TIAN_YAO, add(CHOU, month - 1)],
  ]);

  const { tianMaAll, tianMaByMonth } = CharConfig.getInstance().ziweiCharConfig.starArrangeConfig;
  if (tianMaAll || tianMaByMonth) {
    placeStars(chart, [[stars.S_TIAN_MA, StarPosition.TIAN_MA_MONTH.get(month)]]);
  }
  if (tianMaAll || !tianMaByMonth) {
    placeStars(chart, [[stars.S_TIAN_MA, StarPosition.TIAN_MA_YEAR.get(yearDizhi)]]);
  }
}

/**
 * 杂曜: thirty stars by year, month and hour, then 天使 天伤 and the 三台 group. That 截空 and 旬空
 * stand in one palace each is meant (docs/rules-of-the-craft.md).
 */
export function arrangeOtherStar(chart: ChartPalaces, context: ArrangeCharContext): void {
  const { yearTianGan, yearDizhi, month, hourDizhi } = context.arrangeCharParam;
  const years = yearDizhi.index - 1;
  const wenQu = add(CHEN, hourDizhi.index - 1);
  const isYang = NumberUtil.isOdd(yearTianGan.index);
  const ofOwnPolarity = ([yang, yin]: readonly [DizhiRecord, DizhiRecord]): DizhiRecord =>
    isYang ? yang : yin;
  placeStars(chart, [
    [stars.S_TIAN_GUAN, StarPosition.TIAN_GUAN.get(yearTianGan)],
    [stars.S_TIAN_FUF, StarPosition.TIAN_FUF.get(yearTianGan)],
    [stars.S_TIAN_CHU, StarPosition.TIAN_CHU.get(yearTianGan)],
    [stars.S_JIE_KONG, ofOwnPolarity(present(StarPosition.JIE_KONG.get(yearTianGan)))],
    [stars.S_XUN_KONG, ofOwnPolarity(StarPosition.fetchXunKongZhiList(yearTianGan, yearDizhi))],
    [stars.S_TIAN_KONG, add(yearDizhi, 1)],
    [stars.S_TIAN_KU, add(WU, -years)],
    [stars.S_TIAN_XU, add(WU, years)],
    [stars.S_GU_CHEN, StarPosition.GU_CHEN_STAR.get(yearDizhi)],
    [stars.S_GUA_XIU, StarPosition.GUA_XIU_STAR.get(yearDizhi)],
    [stars.S_JIE_SHA, StarPosition.JIE_SHA_STAR.get(yearDizhi)],
    [stars.S_DA_HAO, add(yearDizhi, NumberUtil.isOdd(yearDizhi.index) ? 7 : 5)],
    [stars.S_FEI_LIAN, StarPosition.FEI_LIAN_STAR.get(yearDizhi)],
    [stars.S_PO_SUI, StarPosition.PO_SUI_STAR.get(yearDizhi)],
    [stars.S_HUA_GAI, StarPosition.HUA_GAI.get(yearDizhi)],
    [stars.S_XIAN_CHI, StarPosition.XIAN_CHI.get(yearDizhi)],
    [stars.S_LONG_DE, StarPosition.LONG_DE.get(yearDizhi)],
    [stars.S_YUE_DE, StarPosition.YUE_DE.get(yearDizhi)],
    [stars.S_TIAN_DE, add(YOU, years)],
    [stars.S_NIAN_JIE, add(XU, -years)],
    [stars.S_TIAN_CAI, add(context.mingPalaceDizhi, years)],
    [stars.S_TIAN_SHOU, add(context.shenPalaceDizhi, years)],
    [stars.S_LONG_CHI, StarPosition.LONG_CHI.get(yearDizhi)],
    [stars.S_FENG_GE, StarPosition.FENG_GE.get(yearDizhi)],
    [stars.S_FENG_GAO, add(wenQu, -2)],
    [stars.S_TAI_FU, add(wenQu, 2)],
    [stars.S_JIE_SHEN, StarPosition.JIE_SHEN.get(month)],
    [stars.S_TIAN_WU, StarPosition.TIAN_WU.get(month)],
    [stars.S_TIAN_YUEY, StarPosition.TIAN_YUEY.get(month)],
    [stars.S_YIN_SHA, StarPosition.YIN_SHA.get(month)],
  ]);
  arrangeTianShangTianShi(chart);
  arrangeSanTaiBaZuo(chart, context);
}

/** 天使 sits in 疾厄 and 天伤 in 交友, for everybody. */
function arrangeTianShangTianShi(chart: ChartPalaces): void {
  for (const palace of chart.palaceMap.values()) {
    if (palace.benmingPalaceName === P_JI_E) palace.addStar(stars.S_TIAN_SHI);
    if (palace.benmingPalaceName === P_JIAOYOU) palace.addStar(stars.S_TIAN_SHANG);
  }
}

/** 三台 from 左辅, 八座 from 右弼, 恩光 from 文昌 and 天贵 from 文曲, by the day. */
export function arrangeSanTaiBaZuo(chart: ChartPalaces, context: ArrangeCharContext): void {
  const { month, day, hourDizhi } = context.arrangeCharParam;
  const months = month - 1;
  const hours = hourDizhi.index - 1;
  placeStars(chart, [
    [stars.S_SAN_TAI, add(CHEN, months + day - 1)],
    [stars.S_BA_ZUO, add(XU, -months - (day - 1))],
    [stars.S_EN_GUANG, add(XU, -hours + day - 2)],
    [stars.S_TIAN_GUI, add(CHEN, hours + day - 2)],
  ]);
}

/** 博士十二神, from 禄存. */
export function arrangeBoshi(chart: ChartPalaces, context: ArrangeCharContext): void {
  const param = context.arrangeCharParam;
  const luCun = present(StarPosition.LU_CUN.get(param.yearTianGan));
  const run = param.isAescArrange() ? sortAesc(luCun) : sortDesc(luCun);
  run.forEach((dizhi, i) => {
    chart.palaceAt(dizhi).setBoshi(present(StarPosition.BOSHI_LIST[i]));
  });
}

/** 岁前十二神 from the given branch, and 将前十二神 from the middle branch of its triad. */
export function arrangeLiuNianSuiStars(chart: ChartPalaces, startDizhi: DizhiRecord): void {
  sortAesc(startDizhi).forEach((dizhi, i) => {
    chart.palaceAt(dizhi).setLiunianStar(present(StarPosition.LIUNIAN_LIST[i]));
  });
  const jiangXing = present(StarPosition.JIANG_QIAN_STAR.get(startDizhi));
  sortAesc(jiangXing).forEach((dizhi, i) => {
    chart.palaceAt(dizhi).setJiangQianStar(present(StarPosition.JIANG_QIAN_STAR_LIST[i]));
  });
}
