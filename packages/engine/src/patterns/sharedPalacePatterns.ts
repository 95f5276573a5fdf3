/*
 * Recognises pairs of main stars that share a palace and appends a pattern for each pair found.
 * `sharedPalace` supplies the palace or undefined, and the latter ends the detector. Stars that
 * stand in that same palace, and the birth year's transformation of one of the pair, then decide
 * the breaking texts, which lower the level. `detectZiFu` also needs 命宫, because its level and
 * bonus depend on it; the other functions take just the map and the list to fill.
 */
import { SHEN, WEI, YIN, CHOU } from '../core/dizhi';
import type { ChartPattern, Detector, PalaceMap } from './chartPattern';
import {
  hasKongJie,
  hasStar,
  holding,
  sanFangAllStars,
  shaCount,
  sharedPalace,
  starSiHua,
} from './palaceTests';

/* Patterns of two main stars in one palace, wherever in the chart it lies. */

export const detectZiFu: Detector = (palaceMap, ming, patterns) => {
  const palace = sharedPalace(palaceMap, '紫微', '天府');
  if (!palace) return;
  // The helpers are sought around 命宫, even when the pair stands elsewhere, whereas the breaking
  // conditions below examine the pair's own palace.
  const met = sanFangAllStars(palaceMap, ming.dizhi);
  const breaking = holding(
    [hasKongJie(palace), '紫府宫坐空劫'],
    [shaCount(palace) >= 2, '紫府宫见双煞同坐'],
  );
  // The comparison is by identity, so `ming` must be the very object held in the map. 'excellent'
  // needs 命宫 and no break; in every other case the level is 'good', so a break makes no difference
  // outside 命宫.
  patterns.push({
    name: '紫府同宫',
    level: palace === ming && breaking.length === 0 ? 'excellent' : 'good',
    description: '帝星得天府为臣，为人尊贵端正，衣禄丰足。遇事能主持大局，适合担当高位。',
    required: [palace === ming ? '紫微天府同入命宫' : '紫微天府同宫'],
    bonus: holding([met.has('左辅') && met.has('右弼'), '左辅右弼同会']),
    breaking,
    source: '《紫微斗数全书·紫府同宫格》',
  });
};

export function detectLianXiang(palaceMap: PalaceMap, patterns: ChartPattern[]): void {
  const palace = sharedPalace(palaceMap, '廉贞', '天相');
  if (!palace) return;
  const { code } = starSiHua(palace, '廉贞');
  // Of the hard stars just 擎羊 counts here, and either condition alone is enough for 'caution'.
  const breaking = holding([hasStar(palace, '擎羊'), '廉相宫坐擎羊'], [code === 'D', '廉贞化忌']);
  patterns.push({
    name: '廉贞天相格',
    level: breaking.length > 0 ? 'caution' : 'good',
    description: '天相为印，得廉贞而成掌印之格。处事公正，宜公职、行政与法务，忌见擎羊、化忌。',
    required: ['廉贞天相同宫'],
    bonus: holding([hasStar(palace, '禄存') || code === 'A', '见禄']),
    breaking,
    source: '《紫微斗数全书》',
  });
}

/**
 * 化权 adds a bonus text but cannot offset a break: with code B and two hard stars the level is
 * still 'caution'.
 */
export function detectWuQiSha(palaceMap: PalaceMap, patterns: ChartPattern[]): void {
  const palace = sharedPalace(palaceMap, '武曲', '七杀');
  if (!palace) return;
  const { code } = starSiHua(palace, '武曲');
  // One hard star is tolerated; the second breaks the pattern. `shaCount` covers 擎羊 陀罗 火星 铃星 and
  // leaves out 地空 and 地劫.
  const breaking = holding([code === 'D', '武曲化忌'], [shaCount(palace) >= 2, '煞星同坐过多']);
  patterns.push({
    name: '武曲七杀',
    level: breaking.length > 0 ? 'caution' : 'good',
    description: '将星与财星同宫，刚毅果决，宜金融、军警或创业。逢化忌或煞星重时，切忌行险。',
    required: ['武曲七杀同宫'],
    bonus: holding([code === 'B', '武曲化权']),
    breaking,
    source: '《紫微斗数全书》',
  });
}

export function detectTongLiang(palaceMap: PalaceMap, patterns: ChartPattern[]): void {
  const palace = sharedPalace(palaceMap, '天同', '天梁');
  if (!palace) return;
  // A single hard star suffices here, against two for 武曲七杀, but it lowers the level just to
  // 'neutral'.
  const breaking = holding([shaCount(palace) >= 1, '煞星同坐']);
  patterns.push({
    name: '天同天梁格',
    level: breaking.length > 0 ? 'neutral' : 'good',
    description: '福星与荫星同宫，性情温和，心地仁厚，乐于照顾他人，宜医药、教育与公益。',
    required: ['天同天梁同宫'],
    bonus: holding([starSiHua(palace, '天同').code === 'A', '天同化禄']),
    breaking,
    source: '《紫微斗数全书》',
  });
}

export function detectRiYueTongGong(palaceMap: PalaceMap, patterns: ChartPattern[]): void {
  const palace = sharedPalace(palaceMap, '太阳', '太阴');
  // A shared palace on any branch but 丑 and 未 is passed over, which lets the later code treat "not
  // 未" as 丑.
  if (!palace || (palace.dizhi !== CHOU && palace.dizhi !== WEI)) return;
  const isWei = palace.dizhi === WEI;
  const breaking = holding([shaCount(palace) >= 1, '日月宫煞星同坐']);
  // The branch changes the wording and the bonus, not the level: 丑 without hard stars is
  // 'excellent' too.
  patterns.push({
    name: '日月同宫',
    level: breaking.length > 0 ? 'good' : 'excellent',
    description:
      `日月${palace.dizhi.name}宫同宫，阴阳相济，文武兼资，` +
      (isWei ? '未宫尤佳。' : '丑宫力量较平。'),
    required: [`太阳太阴同入${palace.dizhi.name}宫`],
    bonus: holding([isWei, '未宫日月同辉（双美）']),
    breaking,
    source: '《紫微斗数全书》',
  });
}

export function detectJuRiTongGong(palaceMap: PalaceMap, patterns: ChartPattern[]): void {
  const palace = sharedPalace(palaceMap, '巨门', '太阳');
  if (!palace || (palace.dizhi !== YIN && palace.dizhi !== SHEN)) return;
  const isYin = palace.dizhi === YIN;
  const breaking = holding([starSiHua(palace, '巨门').code === 'D', '巨门化忌（口舌官非）']);
  // The branch matters just while nothing breaks the pattern. 寅 gives 'excellent' and 申 'good',
  // but with 化忌 on 巨门 both become 'caution'.
  const unbroken = isYin ? 'excellent' : 'good';
  patterns.push({
    name: '巨日同宫',
    level: breaking.length > 0 ? 'caution' : unbroken,
    description:
      `巨门太阳同${palace.dizhi.name}宫，以口才立业，宜演说、传媒或外语，` +
      (isYin ? '寅宫为佳。' : '申宫力减。'),
    required: [`巨门太阳同入${palace.dizhi.name}宫`],
    bonus: holding([isYin, '寅宫太阳庙旺，巨门得日光']),
    breaking,
    source: '《紫微斗数全书·巨日同宫》',
  });
}
