/*
 * Turns the palaces of a chart into a list of patterns by running a fixed series of detectors over
 * them. `detectPatterns` looks up 命宫 once and hands it, together with one shared result array, to
 * the detectors, which append what they find. `getPatternsSummary` then works on that list alone
 * and needs no chart.
 */
import { ObjectUtil } from '../core/utils';
import type { ArrangeCharContext } from '../ziwei/arrangeCharContext';
import type { ChartPattern, Detector, PalaceMap } from './chartPattern';
import {
  detectChangQuJiaMing,
  detectFuBiJiaMing,
  detectHuoLingJiaMing,
  detectKongJieJiaMing,
  detectKuiYueJiaMing,
  detectRiYueJiaMing,
  detectYangTuoJiaJi,
} from './flankPatterns';
import {
  detectFuXiangChaoYuan,
  detectHuoTanLingTan,
  detectJiYueTongLiang,
  detectKeQuanShuangHui,
  detectLianShaYang,
  detectLingChangTuoWu,
  detectLuMaJiaoChi,
  detectSanQiJiaHui,
  detectShaPoLang,
  detectShuangLuChaoYuan,
  detectWuTan,
  detectYangLiangChangLu,
} from './meetingPatterns';
import {
  detectHuaJiRuMingQian,
  detectJunChenQingHui,
  detectMaTouDaiJian,
  detectMingZhuChuHai,
  detectShiZhongYinYu,
  detectZiWeiInMing,
} from './mingPatterns';
import {
  detectJuRiTongGong,
  detectLianXiang,
  detectRiYueTongGong,
  detectTongLiang,
  detectWuQiSha,
  detectZiFu,
} from './sharedPalacePatterns';

export type { ChartPattern } from './chartPattern';

/**
 * Its second parameter is the result array, where a `Detector` receives 命宫. `anywhere` bridges
 * that difference so that both kinds fit into one list.
 */
type AnywhereDetector = (palaceMap: PalaceMap, patterns: ChartPattern[]) => void;

/** A pattern that does not depend on where 命宫 lies. */
const anywhere =
  (detect: AnywhereDetector): Detector =>
  (palaceMap, _, patterns) =>
    detect(palaceMap, patterns);

/**
 * The order here is the order of the results, which callers and tests see. A detector may add
 * several records, as the one for 火贪格 and 铃贪格 does.
 */
const DETECTORS: readonly Detector[] = [
  detectZiWeiInMing,
  detectZiFu,
  detectFuXiangChaoYuan,
  detectJunChenQingHui,
  detectYangLiangChangLu,
  detectHuoTanLingTan,
  detectWuTan,
  detectShaPoLang,
  detectJiYueTongLiang,
  anywhere(detectLianXiang),
  anywhere(detectWuQiSha),
  anywhere(detectTongLiang),
  anywhere(detectRiYueTongGong),
  detectRiYueJiaMing,
  anywhere(detectJuRiTongGong),
  detectShiZhongYinYu,
  detectMingZhuChuHai,
  detectFuBiJiaMing,
  detectChangQuJiaMing,
  detectKuiYueJiaMing,
  detectLuMaJiaoChi,
  detectShuangLuChaoYuan,
  detectSanQiJiaHui,
  detectKeQuanShuangHui,
  detectHuaJiRuMingQian,
  detectYangTuoJiaJi,
  detectHuoLingJiaMing,
  detectKongJieJiaMing,
  detectLianShaYang,
  detectLingChangTuoWu,
  detectMaTouDaiJian,
];

/**
 * The classical patterns (格局) of a natal chart, always in the same order. Some conditions
 * differ from the books and are meant (docs/rules-of-the-craft.md).
 */
export function detectPatterns(
  palaceMap: PalaceMap,
  context: Pick<ArrangeCharContext, 'mingPalaceDizhi'>,
): ChartPattern[] {
  // Found by the identity of the branch record. A missing palace comes back as an empty record and
  // not as `undefined`, hence the check with `isNull` below.
  const ming = ObjectUtil.getValueFromMap(palaceMap, context.mingPalaceDizhi);
  const patterns: ChartPattern[] = [];
  if (ObjectUtil.isNull(ming)) return patterns;
  // Detectors report through `patterns` and return nothing, so one that finds no match simply
  // leaves the array as it is.
  for (const detect of DETECTORS) detect(palaceMap, ming, patterns);
  return patterns;
}

/** The patterns as one text, without those of the level `caution`. */
export function getPatternsSummary(patterns: readonly ChartPattern[]): string {
  // Entries of the level `neutral` stay in. With nothing left to join, the result is the empty
  // string.
  return patterns
    .filter(({ level }) => level !== 'caution')
    .map(({ name, description }) => `${name}：${description}`)
    .join('；');
}
