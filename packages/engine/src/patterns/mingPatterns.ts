/*
 * Recognises patterns from what stands in 命宫 and appends each match to the shared `patterns`
 * array; nothing is returned. A detector first leaves early unless its stars and branch fit, then
 * gathers the star names of 三方四正 where it needs them. `holding` turns conditions into the texts of
 * `bonus` and `breaking`, and the level is mostly read off whether those lists are empty, so
 * adding a condition to a list can also change the level. Branches are compared by identity with
 * the constants of `dizhi`.
 */
import { add, CHOU, WEI, WU, ZI } from '../core/dizhi';
import type { ChartPattern, Detector } from './chartPattern';
import {
  getMainStars,
  hasKongJie,
  hasStar,
  holding,
  sanFangAllStars,
  sanFangShaCount,
  starSiHua,
} from './palaceTests';

/* Patterns of what stands in 命宫. */

export const detectZiWeiInMing: Detector = (palaceMap, ming, patterns) => {
  // The remaining checks assume that 紫微 is here, so a chart without it adds nothing.
  if (!hasStar(ming, '紫微')) return;
  const met = sanFangAllStars(palaceMap, ming.dizhi);
  // One helper alone gives neither the bonus for both nor the break for none. With 左辅 but no 右弼,
  // no 昌曲 and no 空劫, both lists stay empty and the level is 'good'.
  const [zuo, you] = [met.has('左辅'), met.has('右弼')];
  const bonus = holding(
    [zuo && you, '左辅右弼同会（君臣辅佐）'],
    [met.has('文昌') || met.has('文曲'), '再会昌曲'],
  );
  // 空劫 count here when they stand in 命宫 itself, whereas `detectJunChenQingHui` looks for them in
  // the whole of 三方四正.
  const breaking = holding(
    [!zuo && !you, '无辅弼（孤君无臣）'],
    [hasKongJie(ming), '紫微遇空劫（破贵气）'],
  );
  patterns.push({
    name: '紫微入命',
    level: levelOfRuler(bonus.length > 0, breaking.length > 0),
    description: '紫微为帝星，坐命者自尊自重，有领导之才。若无左辅右弼，便如孤君，易流于孤高。',
    required: ['紫微独坐命宫'],
    bonus,
    breaking,
    source: '《紫微斗数全书》',
  });
};

/**
 * A break costs one step, and so does the lack of help. With 文昌 met but neither 左辅 nor 右弼, both
 * flags are true and the result is 'good'; without 文昌 and 文曲 it would be 'neutral'.
 */
function levelOfRuler(isHelped: boolean, isBroken: boolean): ChartPattern['level'] {
  if (isBroken) return isHelped ? 'good' : 'neutral';
  return isHelped ? 'excellent' : 'good';
}

export const detectJunChenQingHui: Detector = (palaceMap, ming, patterns) => {
  const met = sanFangAllStars(palaceMap, ming.dizhi);
  // Both helpers are required here, while `detectZiWeiInMing` accepts 紫微 without them. One chart
  // can therefore receive both patterns.
  if (!hasStar(ming, '紫微') || !met.has('左辅') || !met.has('右弼')) return;
  const breaking = holding([met.has('地空') || met.has('地劫'), '地空/地劫会照（紫微忌空劫）']);
  // The level depends on `breaking` alone; the two bonus texts inform the reader without raising
  // it.
  patterns.push({
    name: '君臣庆会',
    level: breaking.length > 0 ? 'good' : 'excellent',
    description: '帝星得左辅右弼为贤臣，一生不乏得力之人相助，在政界或商界可居高位。',
    required: ['紫微入命', '左辅右弼同会三方四正'],
    bonus: holding(
      [met.has('文昌') || met.has('文曲'), '再会文昌或文曲'],
      [met.has('天魁') || met.has('天钺'), '魁钺贵人加照'],
    ),
    breaking,
    source: '《紫微斗数全书·君臣庆会格》',
  });
};

export const detectShiZhongYinYu: Detector = (_, ming, patterns) => {
  if (!hasStar(ming, '巨门') || (ming.dizhi !== ZI && ming.dizhi !== WU)) return;
  // A star without a transformation yields an empty record, so `code` is undefined and matches
  // neither the break nor the bonus.
  const { code } = starSiHua(ming, '巨门');
  const breaking = holding([code === 'D', '巨门化忌（玉藏深泥）']);
  patterns.push({
    name: '石中隐玉',
    level: breaking.length > 0 ? 'caution' : 'excellent',
    description: '外表朴实，才华内蕴。早年不显，中年后渐受尊重，宜专业技术、研究、演说与传媒。',
    required: [`巨门入命于${ming.dizhi.name}宫`],
    bonus: holding([code === 'A' || code === 'B', '巨门化禄/化权']),
    breaking,
    source: '《紫微斗数骨髓赋·石中隐玉》',
  });
};

/** That 太阳 and 太阴 stand in 丑 is meant. */
export const detectMingZhuChuHai: Detector = (palaceMap, ming, patterns) => {
  // 丑 lies six branches from 未, so this is the opposite palace once the next check has passed. It
  // may be undefined, which `hasStar` treats as a palace without stars.
  const opposite = palaceMap.get(CHOU);
  if (ming.dizhi !== WEI || getMainStars(ming).length > 0) return;
  if (!hasStar(opposite, '太阳') || !hasStar(opposite, '太阴')) return;
  const met = sanFangAllStars(palaceMap, ming.dizhi);
  // The count runs over the four palaces together: one such star in 命宫 and another opposite make 2
  // and lower the level to 'good', while a single one leaves it 'excellent'. 地空 and 地劫 are not
  // counted.
  const breaking = holding([sanFangShaCount(palaceMap, ming.dizhi) >= 2, '煞星会照（珠光黯淡）']);
  patterns.push({
    name: '明珠出海',
    level: breaking.length > 0 ? 'good' : 'excellent',
    description: '未宫无主星，得丑宫日月来照。出身平常，凭努力而起，宜离乡发展，可居大机构要职。',
    required: ['命宫在未为空宫', '对宫丑宫日月同度'],
    bonus: holding([met.has('文昌') || met.has('文曲'), '再会昌曲']),
    breaking,
    source: '《紫微斗数全集·明珠出海》',
  });
};

/** 化忌 in 命宫 or opposite to it, in the order of the chart's palaces. */
export const detectHuaJiRuMingQian: Detector = (palaceMap, ming, patterns) => {
  // The loop does not stop at a match, since 命宫 and its opposite are judged separately and each
  // may add a pattern.
  for (const palace of palaceMap.values()) {
    // `add` wraps round the twelve branches: for 命宫 at 午 the other palace let through is 子.
    if (palace !== ming && palace.dizhi !== add(ming.dizhi, 6)) continue;
    const info = palace.starInfoList.find((each) => each.shengNianStarDecorate.code === 'D');
    if (!info) continue;
    const { name } = info.star;
    const place = palace === ming ? '命' : '迁';
    patterns.push({
      name: `${name}化忌入${place}`,
      level: 'caution',
      description:
        palace === ming
          ? `${name}化忌坐命宫，留意性情固执、心事郁结，平日也宜照看身体的隐忧。`
          : `${name}化忌坐迁移宫，出行与人际多有阻滞，宜静守，不宜躁进。`,
      required: [`${name}化忌坐${place}宫`],
      source: '《紫微斗数全书》',
    });
  }
};

export const detectMaTouDaiJian: Detector = (palaceMap, ming, patterns) => {
  if (ming.dizhi !== WU || !hasStar(ming, '擎羊')) return;
  const met = sanFangAllStars(palaceMap, ming.dizhi);
  // Unlike most bonuses in these detectors, this one sets the level: without 七杀 or 破军 in 三方四正 the
  // pattern remains a 'caution'.
  const bonus = holding([met.has('七杀') || met.has('破军'), '再会杀破（武职大贵）']);
  patterns.push({
    name: '马头带箭',
    level: bonus.length > 0 ? 'good' : 'caution',
    description: '"马头带箭，威镇边疆"，性格刚决，宜军警、体育。须会照杀破狼，方成大格。',
    required: ['擎羊午宫坐命'],
    bonus,
    source: '《紫微斗数骨髓赋·马头带箭》',
  });
};
