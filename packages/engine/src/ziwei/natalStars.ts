/*
 * Puts the natal stars into the palaces of a chart, then marks what acts on them: the
 * transformations, the star status and the twelve 长生 stages. The exported functions are separate
 * passes over the same `ChartPalaces` and return nothing, as their results go into its palaces and
 * star infos. The passes that walk `starInfoList` see only stars already placed, so `arrangeStars`
 * has to run before `arrangeStarDecorate` and `arrangeStarStatus`. The decorate pass also needs a
 * stem in every palace and the Ming palace's stem in the context.
 */
import { CharConfig, CharType } from '../core/charConfig';
import { add, CHEN, CHOU, type DizhiRecord, sortAesc, sortDesc, XU, YIN, ZI } from '../core/dizhi';
import { present } from '../core/utils';
import { type WuXingJuRecord, WuXingJuCollection } from '../core/wuxingju';
import { ZhangShengUtil } from '../core/zhangSheng';
import type { ArrangeCharContext } from './arrangeCharContext';
import type { ChartPalaces } from './chartPalaces';
import {
  arrangeBoshi,
  arrangeLiuNianSuiStars,
  arrangeOtherStar,
  arrangeSanTaiBaZuo,
  arrangeShenSha,
  placeStars,
} from './minorStars';
import type { Palace } from './palace';
import { StarDecorateTable } from './starDecorateTable';
import { StarStatusTable } from './starStatusTable';
import * as stars from './stars';

/** Places the natal stars that the chart's style and the user's options ask for. */
export function arrangeStars(
  chart: ChartPalaces,
  context: ArrangeCharContext,
  wuXingJu: WuXingJuRecord,
): void {
  const { sanHeConfig, feiXingConfig, siHuaConfig } = CharConfig.getInstance().ziweiCharConfig;
  // The main stars go in first because a palace keeps its stars in the order of placement.
  arrangeMainStar(chart, context, wuXingJu);
  arrangeZuoYouChangQu(chart, context);
  switch (chart.charType) {
    case CharType.SANHE:
      arrangeShenSha(chart, context);
      if (sanHeConfig.showSmallStar) arrangeOtherStar(chart, context);
      arrangeBoshi(chart, context);
      arrangeLiuNianSuiStars(chart, context.arrangeCharParam.yearDizhi);
      break;
    case CharType.FEIXING:
      if (feiXingConfig.showGod) arrangeShenSha(chart, context);
      if (feiXingConfig.showSmallStar) arrangeOtherStar(chart, context);
      break;
    // Other chart types never get the small stars of `arrangeOtherStar`; the one option here
    // brings in both sets or neither.
    default:
      if (siHuaConfig.showGod) {
        arrangeShenSha(chart, context);
        arrangeSanTaiBaZuo(chart, context);
      }
  }
}

/** 天府 mirrors 紫微 across the line from 寅 to 申. */
function calTianFuPosition(ziwei: DizhiRecord): DizhiRecord {
  // Branch indexes count from 1 for 子, so 寅 is 3. With 紫微 in 午 (7) the offset is -4, which leads
  // back from 寅 to 戌. In 寅 and in 申 (offsets 0 and -6) both stars share a palace.
  return add(YIN, YIN.index - ziwei.index);
}

/** 安紫微诸星 backward from 紫微, 安天府诸星 forward from 天府. */
function arrangeMainStar(
  chart: ChartPalaces,
  context: ArrangeCharContext,
  wuXingJu: WuXingJuRecord,
): void {
  const ziwei = WuXingJuCollection.calZiWeiDizhi(wuXingJu, context.arrangeCharParam.day);
  const tianfu = calTianFuPosition(ziwei);
  // The offsets leave gaps, so some palaces can hold two of these stars and others none. With 紫微
  // in 寅, 天府 is there too, and 七杀 stands six places on in 申.
  placeStars(chart, [
    [stars.S_ZI_WEI, ziwei],
    [stars.S_TIAN_JI, add(ziwei, -1)],
    [stars.S_TAI_YANG, add(ziwei, -3)],
    [stars.S_WU_QU, add(ziwei, -4)],
    [stars.S_TIAN_TONG, add(ziwei, -5)],
    [stars.S_LIAN_ZHEN, add(ziwei, -8)],
    [stars.S_TIAN_FU, tianfu],
    [stars.S_TAI_YIN, add(tianfu, 1)],
    [stars.S_TAN_LANG, add(tianfu, 2)],
    [stars.S_JU_MEN, add(tianfu, 3)],
    [stars.S_TIAN_XIANG, add(tianfu, 4)],
    [stars.S_TIAN_LIANG, add(tianfu, 5)],
    [stars.S_QI_SHA, add(tianfu, 6)],
    [stars.S_PO_JUN, add(tianfu, 10)],
  ]);
}

function arrangeZuoYouChangQu(chart: ChartPalaces, context: ArrangeCharContext): void {
  // Both numbers start at 1, so the first month and the 子 hour leave the stars on their starting
  // branches. In the third month `months` is 2, which puts 左辅 in 午 and 右弼 in 申.
  const months = context.arrangeCharParam.month - 1;
  const hours = context.arrangeCharParam.hourDizhi.index - 1;
  placeStars(chart, [
    [stars.S_ZUO_FU, add(CHEN, months)],
    [stars.S_YOU_BI, add(XU, -months)],
    [stars.S_WEN_QU, add(CHEN, hours)],
    [stars.S_WEN_CHANG, add(XU, -hours)],
  ]);
}

/** 来因宫, 身宫 and the natal transformations of every palace. */
export function arrangeStarDecorate(chart: ChartPalaces, context: ArrangeCharContext): void {
  const { yearTianGan } = context.arrangeCharParam;
  for (const palace of chart.palaceMap.values()) {
    // 子 and 丑 repeat the stems of 寅 and 卯, so one palace is left.
    const repeatsStem = palace.dizhi === ZI || palace.dizhi === CHOU;
    // In a 甲 year 寅 has the stem 丙, so 甲 comes ninth, at 戌. In a 丙 or 丁 year style of repetition,
    // the test on the branch keeps the mark off 子 and 丑.
    if (palace.tianGan === yearTianGan && !repeatsStem) palace.laiYin = true;
    if (palace.dizhi === context.shenPalaceDizhi) palace.shen = true;
    addStarDecorate(chart, context, palace);
  }
}

/**
 * Three stems act on the palace's own stars: the year's, the Ming palace's and its own. Its own
 * stem also reaches the opposite palace, so one call writes to two palaces. The marks are appended
 * to lists, so a second pass over the same chart would list them twice.
 */
function addStarDecorate(chart: ChartPalaces, context: ArrangeCharContext, palace: Palace): void {
  // Without an argument this is the shared table itself, so the rows are those of the options in
  // force now.
  const table = StarDecorateTable.getInstance().fetchStarDecorateTable();
  const ofYear = present(table.get(context.arrangeCharParam.yearTianGan));
  const ofMing = present(table.get(present(context.mingPalaceTianGan)));
  const ofPalace = present(table.get(present(palace.tianGan)));
  for (const info of palace.starInfoList) {
    info.shengNianStarDecorate = ofYear.get(info.star) ?? {};
    info.mingStarDecorate = ofMing.get(info.star) ?? {};
    const mark = ofPalace.get(info.star);
    if (!mark) continue;
    info.outterStarDecorate = mark;
    palace.addOuterStarDecorateForZiHua(info.star, mark);
  }
  // Six places on is the facing palace, such as 午 for 子. Each palace faces just one other, so in a
  // pass a star gets at most one inner mark.
  const opposite = chart.palaceAt(add(palace.dizhi, 6));
  for (const info of opposite.starInfoList) {
    const mark = ofPalace.get(info.star);
    if (!mark) continue;
    info.innerStarDecorate = mark;
    opposite.addInnerStarDecorateForZiHua(info.star, mark);
    // The mark is booked at both ends: as received in the opposite palace and as sent in this one.
    palace.addSendInnerStarDecorate(mark);
  }
}

export function arrangeStarStatus(chart: ChartPalaces): void {
  const table = StarStatusTable.getTable();
  for (const palace of chart.palaceMap.values()) {
    for (const info of palace.starInfoList) {
      // A star added after this pass keeps the empty status.
      info.starStatus = table.getStarStatus(info.star, palace.dizhi);
    }
  }
}

/** 长生十二神, from the bureau's 长生 branch. */
export function arrangeZhangSheng(chart: ChartPalaces, context: ArrangeCharContext): void {
  const start = present(context.wuXingju).zhangShengDizhi;
  // The direction follows the same test as the decades. From 申 the second stage falls in 酉 when
  // ascending and in 未 when descending.
  const run = context.arrangeCharParam.isAescArrange() ? sortAesc(start) : sortDesc(start);
  run.forEach((dizhi, i) => {
    chart.palaceAt(dizhi).zhangSheng = present(ZhangShengUtil.ZHANG_SHENG_LIST[i]);
  });
}
