/*
 * Adds the patterns whose stars come together in 三方四正, which is 命宫, the palace opposite and the
 * two that stand four branches away. Most detectors first test with `meets` or `isInSanFang`
 * whether the stars are there, then look at single palaces for what strengthens or spoils the
 * pattern. Spoiling conditions are worked out before the record is built, because they also decide
 * its level. Transformations appear as codes: `A` is 化禄, `B` 化权 and `C` 化科.
 */
import { add } from '../core/dizhi';
import type { Palace } from '../ziwei/palace';
import type { Detector, PalaceMap } from './chartPattern';
import {
  findStarPalace,
  hasKongJie,
  hasStar,
  holding,
  isBright,
  isDim,
  isInSanFang,
  sanFangAllStars,
  sanFangShaCount,
  sanFangSiHua,
  shaCount,
  starSiHua,
} from './palaceTests';

/* Patterns of stars that meet in 三方四正 of 命宫. */

const meets = (palaceMap: PalaceMap, ming: Palace, ...stars: readonly string[]): boolean => {
  // The names are pooled over the palaces, so the stars may share one or be spread out. For 命宫 in
  // 子 the pool comes from 子, 辰, 午 and 申.
  const met = sanFangAllStars(palaceMap, ming.dizhi);
  return stars.every((star) => met.has(star));
};

export const detectFuXiangChaoYuan: Detector = (palaceMap, ming, patterns) => {
  const [fu, xiang] = [findStarPalace(palaceMap, '天府'), findStarPalace(palaceMap, '天相')];
  // Also ends the search when neither star is in the chart, since both look-ups then give the same
  // empty result.
  if (fu === xiang) return;
  // Both stars must be in reach. If one is missing from the chart, its palace is not in 三方四正 and
  // no pattern forms.
  if (![fu, xiang].every((palace) => isInSanFang(palaceMap, ming.dizhi, palace))) return;
  // Counts 命宫 alone; a harsh star elsewhere in 三方四正 does not lower the level.
  const breaking = holding([shaCount(ming) >= 1, '命宫煞星坐守']);
  patterns.push({
    name: '府相朝垣',
    level: breaking.length > 0 ? 'good' : 'excellent',
    description: '府相护卫三方，文武兼备。"府相同来会命宫，全家食禄"，宜从政或主理企业。',
    required: ['天府坐命三方', '天相坐命三方', '两星不同宫'],
    bonus: holding([hasStar(ming, '禄存'), '命宫见禄']),
    breaking,
    source: '《紫微斗数全书·府相朝垣格》',
  });
};

export const detectYangLiangChangLu: Detector = (palaceMap, ming, patterns) => {
  if (!meets(palaceMap, ming, '太阳', '天梁', '文昌', '禄存')) return;
  // Certain to be found, because `meets` has just seen 太阳.
  const sun = findStarPalace(palaceMap, '太阳');
  const breaking = holding([isDim(sun, '太阳'), '太阳落陷（阳梁失辉）']);
  patterns.push({
    name: '阳梁昌禄',
    level: breaking.length > 0 ? 'good' : 'excellent',
    description: '太阳、天梁、文昌、禄存会于三方，古称科名之星。主清贵，利考试与升迁。',
    required: ['太阳会命宫三方', '天梁会命宫三方', '文昌会命宫三方', '禄存会命宫三方'],
    bonus: holding(
      [isBright(sun, '太阳'), '太阳庙旺'],
      [sanFangSiHua(palaceMap, ming.dizhi).has('C'), '再会化科'],
    ),
    breaking,
    source: '《紫微斗数全书·阳梁昌禄格》',
  });
};

/**
 * The second star, the name of the pattern and the saying that its description quotes.
 */
const HUO_LING = [
  ['火星', '火贪格', '贪狼火星居庙旺，名镇诸邦'],
  ['铃星', '铃贪格', '贪铃并守，将相之名'],
] as const;

export const detectHuoTanLingTan: Detector = (palaceMap, ming, patterns) => {
  const tan = findStarPalace(palaceMap, '贪狼');
  // 贪狼 is needed for both patterns, so it is tested once before the loop.
  if (!isInSanFang(palaceMap, ming.dizhi, tan)) return;
  for (const [star, name, saying] of HUO_LING) {
    const palace = findStarPalace(palaceMap, star);
    // Goes on with the next star instead of returning, so that 铃贪格 can form without 火星.
    if (!isInSanFang(palaceMap, ming.dizhi, palace)) continue;
    // Looks at the palace of 贪狼, also when the second star stands elsewhere. With 贪狼, 火星 and 陀罗 in
    // 辰 and 铃星 in 申 the count is 2, which spoils both patterns.
    const breaking = holding(
      [shaCount(tan) >= 2, '又见羊陀（破横发之力）'],
      [hasKongJie(tan), '贪狼遇空劫（财来财去）'],
    );
    patterns.push({
      name,
      level: breaking.length > 0 ? 'good' : 'excellent',
      description: `贪狼遇${star}，主突发之财。"${saying}"，只是来得快，去得也快，宜见好即收。`,
      required: [`贪狼${palace === tan ? '同宫' : '三方会照'}${star}`, '贪狼会照命宫三方'],
      bonus: holding([isBright(tan, '贪狼'), '贪狼庙旺']),
      breaking,
      source: '《紫微斗数骨髓赋》',
    });
  }
};

export const detectWuTan: Detector = (palaceMap, ming, patterns) => {
  const [wu, tan] = [findStarPalace(palaceMap, '武曲'), findStarPalace(palaceMap, '贪狼')];
  // The two must share a palace or stand opposite, six branches apart, as 卯 and 酉 do. Branches are
  // compared by identity.
  if (!wu || !tan || (wu !== tan && tan.dizhi !== add(wu.dizhi, 6))) return;
  // One of the two in reach is enough: from 丑, 贪狼 in 酉 counts although 武曲 in 卯 lies outside.
  if (![wu, tan].some((palace) => isInSanFang(palaceMap, ming.dizhi, palace))) return;
  const met = sanFangAllStars(palaceMap, ming.dizhi);
  const breaking = holding([hasStar(wu, '擎羊') || hasStar(wu, '陀罗'), '武贪宫见羊陀']);
  patterns.push({
    name: '武贪格',
    level: breaking.length > 0 ? 'good' : 'excellent',
    description: '不利少年，三十岁后方有成就。"先贫后富，武贪同身命之宫"，宜金融、营销、演艺。',
    required: [wu === tan ? '武曲贪狼同宫' : '武曲贪狼对宫拱照', '会照命宫三方'],
    bonus: holding(
      [met.has('火星') || met.has('铃星'), '再遇火铃'],
      [starSiHua(wu, '武曲').code === 'A', '武曲化禄'],
    ),
    breaking,
    source: '《紫微斗数骨髓赋》',
  });
};

export const detectShaPoLang: Detector = (palaceMap, ming, patterns) => {
  if (!meets(palaceMap, ming, '七杀', '破军', '贪狼')) return;
  const marks = sanFangSiHua(palaceMap, ming.dizhi);
  // Harsh stars are counted over the whole of 三方四正, but 空劫 matters in 命宫 alone. Either condition
  // turns the level to `caution`, which also takes the pattern out of the summary.
  const breaking = holding(
    [sanFangShaCount(palaceMap, ming.dizhi) >= 3, '煞星过重'],
    [hasKongJie(ming), '命坐空劫'],
  );
  patterns.push({
    name: '杀破狼',
    level: breaking.length > 0 ? 'caution' : 'good',
    description: '一生多变动，不惯安守一处，敢闯敢开创，宜自主创业、军警或营销。',
    required: ['七杀、破军、贪狼三星齐入命宫三方四正'],
    bonus: holding(
      [marks.has('A') || marks.has('B'), '三方有化禄或化权'],
      [meets(palaceMap, ming, '左辅', '右弼'), '辅弼同会'],
    ),
    breaking,
    source: '《紫微斗数全书·杀破狼》',
  });
};

export const detectJiYueTongLiang: Detector = (palaceMap, ming, patterns) => {
  if (!meets(palaceMap, ming, '天机', '太阴', '天同', '天梁')) return;
  const met = sanFangAllStars(palaceMap, ming.dizhi);
  // 擎羊 in 辰 with 火星 and 铃星 in 午 makes 3 for 命宫 in 子, which just reaches the limit.
  const breaking = holding([sanFangShaCount(palaceMap, ming.dizhi) >= 3, '煞星过多']);
  patterns.push({
    name: '机月同梁',
    level: breaking.length > 0 ? 'good' : 'excellent',
    description: '心思细密，文雅聪慧，长于筹划而少争锋，宜公职、学术、文艺或医药。',
    required: ['天机、太阴、天同、天梁四星齐入命宫三方四正'],
    bonus: holding([met.has('文昌') || met.has('文曲'), '再会昌曲']),
    breaking,
    source: '《紫微斗数全书·机月同梁格》',
  });
};

export const detectLuMaJiaoChi: Detector = (palaceMap, ming, patterns) => {
  if (!meets(palaceMap, ming, '禄存', '天马')) return;
  const [lu, ma] = [findStarPalace(palaceMap, '禄存'), findStarPalace(palaceMap, '天马')];
  // Meeting 命宫 is not enough. 辰 and 申 both reach 子 but are four branches apart, so they fail,
  // while 子 and 午 pass. Adding six in one direction covers both, as it is half the circle of
  // twelve.
  if (!lu || !ma || (lu !== ma && ma.dizhi !== add(lu.dizhi, 6))) return;
  patterns.push({
    name: '禄马交驰',
    level: 'excellent',
    description: '财在动中求，奔走越勤，收获越丰。"禄马最喜交驰"，离乡远行反而得利。',
    required: ['禄存会照三方四正', '天马会照三方四正', '禄马同宫或对宫'],
    source: '《紫微斗数全书·禄马交驰》',
  });
};

export const detectShuangLuChaoYuan: Detector = (palaceMap, ming, patterns) => {
  // 化禄 may sit on any star in 三方四正; 禄存 is a star of its own and must be there as well.
  if (!sanFangSiHua(palaceMap, ming.dizhi).has('A') || !meets(palaceMap, ming, '禄存')) return;
  const breaking = holding([hasKongJie(ming), '命坐空劫（双禄遇空，财来财去）']);
  patterns.push({
    name: '双禄朝垣',
    level: breaking.length > 0 ? 'good' : 'excellent',
    description: '化禄与禄存同来朝命。"合禄拱禄，定为巨擘之臣"，财源不断，少有匮乏之忧。',
    required: ['化禄会照三方四正', '禄存会照三方四正'],
    breaking,
    source: '《紫微斗数全书·双禄朝垣》',
  });
};

export const detectSanQiJiaHui: Detector = (palaceMap, ming, patterns) => {
  const marks = sanFangSiHua(palaceMap, ming.dizhi);
  // The three marks may come from different stars in different palaces.
  if (!marks.has('A') || !marks.has('B') || !marks.has('C')) return;
  patterns.push({
    name: '三奇加会',
    level: 'excellent',
    description: '禄、权、科三化齐会，为上等吉格，名声、财富与贵人三者兼得，所谋易成。',
    required: ['化禄、化权、化科齐会命宫三方四正'],
    source: '《紫微斗数全书·三奇加会》',
  });
};

export const detectKeQuanShuangHui: Detector = (palaceMap, ming, patterns) => {
  const marks = sanFangSiHua(palaceMap, ming.dizhi);
  // 化禄 is not asked for and does not exclude the pattern, so a chart with 三奇加会 gets this record
  // too.
  if (!marks.has('B') || !marks.has('C')) return;
  patterns.push({
    name: '科权双会',
    level: 'good',
    description: '科主名声，权主威信，两者相辅，宜走专业权威之路，如医师、律师、教授。',
    required: ['化科、化权同会命宫三方四正'],
    source: '《紫微斗数全书·四化会照》',
  });
};

export const detectLianShaYang: Detector = (palaceMap, ming, patterns) => {
  // The three need not share a palace: 廉贞 in 子, 七杀 in 辰 and 擎羊 in 申 form the pattern for 命宫 in 子.
  if (!meets(palaceMap, ming, '廉贞', '七杀', '擎羊')) return;
  patterns.push({
    name: '廉杀羊',
    level: 'caution',
    description: '古人列为凶格，应在血光与官讼。大限流年引动时，出行、用械、争讼都宜格外谨慎。',
    required: ['廉贞、七杀、擎羊三星会照三方四正'],
    source: '《紫微斗数全书·廉杀羊》',
  });
};

export const detectLingChangTuoWu: Detector = (palaceMap, ming, patterns) => {
  if (!meets(palaceMap, ming, '铃星', '文昌', '陀罗', '武曲')) return;
  patterns.push({
    name: '铃昌陀武',
    level: 'caution',
    description: '古人以"铃昌罗武，限至投河"示警。大限流年引动时，须格外警觉，不作孤注一掷。',
    required: ['铃星、文昌、陀罗、武曲四星会照三方四正'],
    source: '《紫微斗数骨髓赋·铃昌陀武》',
  });
};
