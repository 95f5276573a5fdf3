/*
 * Checks the pattern detectors against small charts written as text. A text such as `子 紫微，午 右弼`
 * becomes twelve palaces, `detectPatterns` runs over them, and `brief` folds the records into
 * lines that a table can compare. Separate tests cover the wording of conditions, the optional
 * fields and the summary, and one of them takes its palaces from an arranged birth chart instead.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import { present } from '../core/utils';
import { arrange, branch, configure, solarBirth } from '../ziwei/chart.fixture';
import { Palace } from '../ziwei/palace';
import { PalaceLayerEnum } from '../ziwei/palaceLayer';
import { StarDecorateCollection } from '../ziwei/starDecorateTable';
import { StarInfo } from '../ziwei/starInfo';
import * as stars from '../ziwei/stars';
import type { PalaceMap } from './chartPattern';
import { detectPatterns, getPatternsSummary } from './detectPatterns';

/**
 * The module exports other values too, such as `StarLevelEnum`, so the star records are picked out
 * by their `starType` field.
 */
const catalogue = Object.values(stars).filter(
  (star): star is stars.StarRecord => typeof star === 'object' && 'starType' in star,
);

/** A star as 武曲禄 or 太阳庙: its name, then its transformation or brightness. */
function starInfo(text: string): StarInfo {
  // The first record whose name begins the text wins, which leaves the rest of the text free for
  // marks. A misspelt star throws in `present` instead of silently leaving the chart without it.
  const record = present(catalogue.find(({ name }) => text.startsWith(name)));
  const info = new StarInfo(record);
  // For 武曲禄 the rest is 禄, which is the name of a transformation and goes to the birth-year field.
  // For 太阳庙 it is 庙, which is not, and so becomes the brightness.
  for (const mark of text.slice(record.name.length)) {
    const hua = StarDecorateCollection.StarDecorateList.find(({ name }) => name === mark);
    if (hua) info.shengNianStarDecorate = hua;
    else info.starStatus = mark;
  }
  return info;
}

/** Twelve palaces of which some hold stars: "子 紫微 天府，辰 左辅". */
function palacesOf(text: string): PalaceMap {
  // Palaces are split at the full-width comma. A branch that is named twice keeps just its last
  // list of stars.
  const held = new Map(
    text.split('，').map((palace) => {
      const [dizhi = '', ...names] = palace.split(' ');
      return [dizhi, names.map(starInfo)];
    }),
  );
  // The keys are branch records, which a map compares by identity, so a look-up needs the same
  // record and not merely an equal name.
  return new Map(
    Array.from('子丑寅卯辰巳午未申酉戌亥', (name) => {
      const palace = new Palace(branch(name), PalaceLayerEnum.BEN_MING);
      palace.starInfoList = held.get(name) ?? [];
      return [palace.dizhi, palace];
    }),
  );
}

const found = (ming: string, text: string) =>
  detectPatterns(palacesOf(text), { mingPalaceDizhi: branch(ming) });

/** A record as: name level ＋strengthened －spoilt */
const brief = (ming: string, text: string) =>
  found(ming, text).map(({ name, level, bonus = [], breaking = [] }) =>
    [name, level, ...bonus.map((one) => `＋${one}`), ...breaking.map((one) => `－${one}`)].join(
      ' ',
    ),
  );

describe('each pattern, with 命宫 and the stars that make it', () => {
  // A row holds the branch of 命宫, the stars and the expected records. A row without expected
  // records is a near miss: seen from 子, 天府 in 卯 and 天相 in 未 both lie outside 三方四正, which is 子, 辰,
  // 午 and 申.
  it.each<[string, string, ...string[]]>([
    ['子', '子 紫微', '紫微入命 neutral －无辅弼（孤君无臣）'],
    ['子', '子 紫微，午 右弼', '紫微入命 good'],
    ['子', '子 紫微，午 右弼，申 文曲', '紫微入命 excellent ＋再会昌曲'],
    [
      '寅',
      '寅 紫微 天府 地劫，午 左辅，申 右弼 天钺',
      '紫微入命 good ＋左辅右弼同会（君臣辅佐） －紫微遇空劫（破贵气）',
      '紫府同宫 good ＋左辅右弼同会 －紫府宫坐空劫',
      '君臣庆会 good ＋魁钺贵人加照 －地空/地劫会照（紫微忌空劫）',
    ],
    ['寅', '申 紫微 天府', '紫府同宫 good'],
    ['子', '子 天府 擎羊，辰 天相', '府相朝垣 good －命宫煞星坐守'],
    ['子', '卯 天府，未 天相'],
    ['子', '子 太阳，辰 天梁，申 文昌科，午 禄存', '阳梁昌禄 excellent ＋再会化科'],
    ['子', '子 太阳陷，辰 天梁，申 文昌，午 禄存', '阳梁昌禄 good －太阳落陷（阳梁失辉）'],
    [
      '子',
      '辰 贪狼庙 火星 陀罗，申 铃星',
      '火贪格 good ＋贪狼庙旺 －又见羊陀（破横发之力）',
      '铃贪格 good ＋贪狼庙旺 －又见羊陀（破横发之力）',
    ],
    ['子', '丑 武曲禄 擎羊，未 贪狼'],
    ['丑', '酉 贪狼，卯 武曲禄 擎羊', '武贪格 good ＋武曲化禄 －武贪宫见羊陀'],
    ['子', '子 七杀 地空，辰 破军权，申 贪狼', '杀破狼 caution ＋三方有化禄或化权 －命坐空劫'],
    ['子', '子 天机，辰 太阴 擎羊，申 天同，午 天梁 火星 铃星', '机月同梁 good －煞星过多'],
    ['子', '卯 廉贞忌 天相 禄存', '廉贞天相格 caution ＋见禄 －廉贞化忌'],
    ['子', '卯 武曲权 七杀', '武曲七杀 good ＋武曲化权'],
    ['子', '巳 天同 天梁 火星', '天同天梁格 neutral －煞星同坐'],
    ['子', '丑 太阳 太阴', '日月同宫 excellent'],
    ['子', '亥 太阳 太阴'],
    ['子', '亥 太阴庙，丑 太阳不', '日月夹命 good ＋太阴庙旺 －日月落陷（夹命无光）'],
    ['子', '申 巨门 太阳', '巨日同宫 good'],
    ['丑', '寅 巨门忌 太阳', '巨日同宫 caution ＋寅宫太阳庙旺，巨门得日光 －巨门化忌（口舌官非）'],
    ['午', '午 巨门权', '石中隐玉 excellent ＋巨门化禄/化权'],
    ['未', '未 文昌，丑 太阳 太阴', '日月同宫 excellent', '明珠出海 excellent ＋再会昌曲'],
    ['未', '未 天同，丑 太阳 太阴', '日月同宫 excellent'],
    [
      '子',
      '亥 右弼 文昌 天钺，丑 左辅 文曲 天魁',
      '辅弼夹命 excellent',
      '昌曲夹命 excellent',
      '魁钺夹命 good',
    ],
    ['子', '辰 禄存，申 天马'],
    ['子', '子 禄存，午 天马', '禄马交驰 excellent'],
    [
      '子',
      '子 禄存 地空 文昌科，辰 太阴权，申 天机禄',
      '双禄朝垣 good －命坐空劫（双禄遇空，财来财去）',
      '三奇加会 excellent',
      '科权双会 good',
    ],
    ['子', '午 天同忌', '天同化忌入迁 caution'],
    [
      '子',
      '子 巨门忌，亥 陀罗 火星 地劫，丑 擎羊 铃星 地空',
      '石中隐玉 caution －巨门化忌（玉藏深泥）',
      '巨门化忌入命 caution',
      '羊陀夹忌 caution',
      '火铃夹命 caution',
      '空劫夹命 caution',
    ],
    ['子', '子 廉贞，辰 七杀，申 擎羊', '廉杀羊 caution'],
    ['子', '子 铃星，辰 文昌 陀罗，申 武曲', '铃昌陀武 caution'],
    ['午', '午 擎羊', '马头带箭 caution'],
    ['午', '午 擎羊，戌 破军', '马头带箭 good ＋再会杀破（武职大贵）'],
  ])('命宫 %s: %s', (ming, text, ...expected) => {
    // Compares the whole list, so an extra pattern or a changed order fails the row too.
    expect(brief(ming, text)).toEqual(expected);
  });
});

it('words the conditions as they are met in this chart', () => {
  const requiredOf = (ming: string, text: string) =>
    found(ming, text).map((one) => one.required[0]);
  // 火星 shares 辰 with 贪狼 while 铃星 stands in 申, so the same detector words its first condition in
  // two ways.
  expect(requiredOf('子', '辰 贪狼 火星，申 铃星')).toEqual(['贪狼同宫火星', '贪狼三方会照铃星']);
  expect(requiredOf('寅', '寅 紫微 天府')).toEqual(['紫微独坐命宫', '紫微天府同入命宫']);
  expect(requiredOf('丑', '酉 贪狼，卯 武曲')).toEqual(['武曲贪狼对宫拱照']);
  expect(requiredOf('子', '未 太阳忌 太阴')).toEqual(['太阳太阴同入未宫']);
  expect(requiredOf('未', '丑 太阳忌')).toEqual(['太阳化忌坐迁宫']);
});

it('lists strengthening and spoiling conditions only for patterns that have some', () => {
  const [lone] = found('寅', '寅 紫微，午 左辅');
  expect(lone).toMatchObject({ bonus: [], breaking: [] });
  // 天魁 and 天钺 stand the other way round than in the table above; the pattern forms on either side.
  const [flanked] = found('子', '亥 天魁，丑 天钺');
  // Tests the keys and not the values, so a field that is present but `undefined` would fail.
  expect(Object.keys(flanked ?? {})).not.toContain('bonus');
  expect(Object.keys(flanked ?? {})).not.toContain('breaking');
});

describe('on an arranged chart', () => {
  beforeAll(() => configure());

  it('finds the patterns of a birth', () => {
    const chart = arrange(solarBirth([1954, 6, 11, 8, 30]));
    const context = { mingPalaceDizhi: present(chart.getBenmingPalace()).dizhi };
    // The names come in the order of `DETECTORS`; moving a detector there changes this list.
    expect(detectPatterns(chart.getPalaceMap(), context).map(({ name }) => name)).toEqual([
      '紫微入命',
      '紫府同宫',
      '府相朝垣',
      '君臣庆会',
      '武贪格',
      '廉贞天相格',
      '禄马交驰',
      '双禄朝垣',
    ]);
  });
});

it('leaves warnings out of the summary', () => {
  const patterns = found('子', '子 紫微 左辅，亥 火星，丑 铃星');
  expect(patterns.map(({ name }) => name)).toEqual(['紫微入命', '火铃夹命']);
  // 火铃夹命 was found but has the level `caution`, so one entry remains and no separator appears.
  expect(getPatternsSummary(patterns)).toBe(`紫微入命：${patterns[0]?.description}`);
  // A map without palaces has no 命宫, which gives no patterns and therefore an empty text.
  expect(getPatternsSummary(detectPatterns(new Map(), { mingPalaceDizhi: branch('子') }))).toBe('');
});
