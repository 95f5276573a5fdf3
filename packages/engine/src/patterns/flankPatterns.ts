/*
 * Adds the patterns that two stars form from the palaces on either side of 命宫. The detectors ask
 * `flankOf` for the pair and leave without a record when it is missing. Where the level can vary,
 * as in 日月夹命, the brightness of the two stars decides it; 羊陀夹忌 also looks into 命宫 itself.
 */
import type { Detector } from './chartPattern';
import { flankOf, holding, isBright, isDim } from './palaceTests';

/* Patterns of two stars that flank (夹) 命宫. */

export const detectRiYueJiaMing: Detector = (palaceMap, ming, patterns) => {
  const flank = flankOf(palaceMap, ming.dizhi, '太阳', '太阴');
  if (!flank) return;
  // The palaces come in the order of the star names, not of the sides: with 命宫 in 子, 太阳 in 丑 and
  // 太阴 in 亥, `sun` is still 丑.
  const [sun, moon] = flank;
  // One dim star is enough to lower the level from `excellent` to `good`, even if the other is
  // bright and listed under `bonus`.
  const breaking = holding([isDim(sun, '太阳') || isDim(moon, '太阴'), '日月落陷（夹命无光）']);
  patterns.push({
    name: '日月夹命',
    level: breaking.length > 0 ? 'good' : 'excellent',
    description: '日月在两旁相护，为人光明正直，一生常得扶助。须日月都不落陷，方为真夹。',
    required: ['太阳太阴分居命宫前后'],
    bonus: holding([isBright(sun, '太阳'), '太阳庙旺'], [isBright(moon, '太阴'), '太阴庙旺']),
    breaking,
    source: '《紫微斗数全书·日月夹命》',
  });
};

export const detectFuBiJiaMing: Detector = (palaceMap, ming, patterns) => {
  if (!flankOf(palaceMap, ming.dizhi, '左辅', '右弼')) return;
  patterns.push({
    name: '辅弼夹命',
    level: 'excellent',
    description: '一生多得贵人，遇难常能化吉。"左辅右弼，秉性克宽克厚"，待人宽厚，助力更长。',
    required: ['左辅右弼分居命宫前后'],
    source: '《紫微斗数全书·辅弼夹命》',
  });
};

export const detectChangQuJiaMing: Detector = (palaceMap, ming, patterns) => {
  if (!flankOf(palaceMap, ming.dizhi, '文昌', '文曲')) return;
  patterns.push({
    name: '昌曲夹命',
    level: 'excellent',
    description: '聪明好学，长于文章与口才。"夹昌夹曲主贵兮"，最利考试与文职。',
    required: ['文昌文曲分居命宫前后'],
    source: '《紫微斗数全书》',
  });
};

export const detectKuiYueJiaMing: Detector = (palaceMap, ming, patterns) => {
  if (!flankOf(palaceMap, ming.dizhi, '天魁', '天钺')) return;
  // `bonus` and `breaking` are left out and not set to empty lists, because `ChartPattern` uses
  // their absence to say that the pattern knows no such conditions.
  patterns.push({
    name: '魁钺夹命',
    level: 'good',
    description: '魁钺为贵人星，分列左右。每到考试、求职等转折关头，常有人适时提携。',
    required: ['天魁天钺分居命宫前后'],
    source: '《紫微斗数全书》',
  });
};

export const detectYangTuoJiaJi: Detector = (palaceMap, ming, patterns) => {
  // `D` is the code of 化忌. Any star in 命宫 may carry it, but it must be the transformation of the
  // birth year.
  const isMarked = ming.starInfoList.some((info) => info.shengNianStarDecorate.code === 'D');
  if (!isMarked || !flankOf(palaceMap, ming.dizhi, '擎羊', '陀罗')) return;
  patterns.push({
    name: '羊陀夹忌',
    level: 'caution',
    description: '古云"羊陀夹忌为败局"。一生较多劳碌，进退常受牵制，凡事宜三思而后行。',
    required: ['化忌坐命', '擎羊陀罗分居命宫前后'],
    source: '《紫微斗数骨髓赋·羊陀夹忌》',
  });
};

export const detectHuoLingJiaMing: Detector = (palaceMap, ming, patterns) => {
  if (!flankOf(palaceMap, ming.dizhi, '火星', '铃星')) return;
  patterns.push({
    name: '火铃夹命',
    level: 'caution',
    description: '火铃在两旁催逼，性情急躁，容易冲动，也要提防突发的意外，宜多修养耐心。',
    required: ['火星铃星分居命宫前后'],
    source: '《紫微斗数全书》',
  });
};

export const detectKongJieJiaMing: Detector = (palaceMap, ming, patterns) => {
  if (!flankOf(palaceMap, ming.dizhi, '地空', '地劫')) return;
  patterns.push({
    name: '空劫夹命',
    level: 'caution',
    description: '钱财来去不定，心思超脱世俗。古有"夹空夹劫主贫贱"之说，宜以技艺、研究立身。',
    required: ['地空地劫分居命宫前后'],
    source: '《紫微斗数全书》',
  });
};
