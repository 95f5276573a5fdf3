/*
 * Tests what a finished board says about its palaces, from hidden stems, horses and voids to
 * patterns, responses and the relations between the parts. Many cases cast a whole board with
 * castJu and read one property off it, so a failure can come from the casting as well as from the
 * rule under test. Results are in palace order, which puts palace n at index n − 1.
 */
import { expect, test } from 'vitest';
import { changShengOf, changShengOfGan } from './changSheng';
import { castJu } from './chart.fixture';
import { palaceDetailOf } from './detail';
import { ruMuBasisText, ruMuRowOf } from './jiXingRuMu';
import { palaceRelationsOf } from './palaceNotes';
import type { PalaceEdge, QimenChart, QimenInput, QimenPalace, RuMuMode } from './types';
import { defaultWangShuaiConfig } from './wangShuai';
import { yongShenGongsOf } from './yongShen';

const palacesOf = <T>(rules: Partial<QimenInput>, read: (palace: QimenPalace) => T): T[] =>
  castJu('阳1', '丙寅', rules).palaces.map(read);

// For FEI_GONG the hour stem 丙 has position 7 in QI_YI_ORDER and 值使 lands in 3, so palace 1 takes
// position 7 + 1 − 3 = 5, which is 癸.
test.each<[QimenInput['anGanMethod'], string]>([
  ['MEN_DI_PAN', '丁辛戊丙壬己乙癸庚'],
  ['FEI_GONG', '癸丁丙乙戊己庚辛壬'],
  ['GONG_FROM8', '庚辛壬癸丁丙乙戊己'],
  ['NONE', '---------'],
])('hidden stems by %s', (anGanMethod, expected) => {
  expect(palacesOf({ anGanMethod }, ({ anGan }) => anGan ?? '-').join('')).toBe(expected);
});

test('a 甲 hour leaves no hidden stem to fly', () => {
  // QI_YI_ORDER has no 甲, so the search for the hour stem fails and the palaces hold null.
  const { palaces } = castJu('阴9', '甲辰', { anGanMethod: 'FEI_GONG' });
  expect(palaces.map(({ anGan }) => anGan)).toEqual(Array(9).fill(null));
});

// Year 癸卯, month 甲子, day 甲子, hour 丙寅.
test.each<[Partial<QimenInput>, string, string]>([
  [{}, '2申 3卯 4辰', '6day,hour'],
  [{ maStars: [], kongWang: {} }, '2申 3卯 4辰', '6day,hour'],
  [{ maStars: ['year', 'day'], kongWang: { year: true, day: false } }, '4巳 8寅', '4year 6hour'],
  [{ maStars: ['day', 'ding'], kongWang: { month: true, hour: false } }, '3卯 8寅', '6month,day'],
])('horses and voids under %o', (rules, horses, voids) => {
  // Empty settings mean the same as none. A void flag left out keeps its default: with year on and
  // day off, the hour still marks palace 6.
  const { palaces } = castJu('阳1', '丙寅', rules);
  const marked = (read: (palace: QimenPalace) => string): string =>
    palaces.flatMap((palace) => (read(palace) ? [`${palace.gong}${read(palace)}`] : [])).join(' ');
  expect(marked(({ maXing }) => maXing.join(''))).toBe(horses);
  expect(marked(({ kongSources }) => kongSources.join())).toBe(voids);
  expect(palaces.map(({ kongWang }) => kongWang)).toEqual(
    palaces.map(({ kongSources }) => kongSources.length > 0),
  );
});

test.each([
  ['甲', '亥', '长生', '长生'],
  ['乙', '午', '长生', '死'],
  ['乙', '亥', '死', '长生'],
  ['壬', '寅', '病', '病'],
  ['己', '酉', '长生', '死'],
])('%s at %s: %s by stem, %s by element', (gan, zhi, byGan, byElement) => {
  const element = { 甲: '木', 乙: '木', 壬: '水', 己: '土' }[gan] ?? '';
  // By stem, 乙 runs backward from 午; by element it shares the 木 cycle that starts at 亥. The
  // argument 'fire' puts earth on the fire cycle, so 己 at 酉 is 死.
  expect([changShengOfGan(gan, zhi), changShengOf(element, zhi, 'fire')]).toEqual([
    byGan,
    byElement,
  ]);
});

test('growth stages follow the branches of the palace, 寅巳申亥 first', () => {
  const stages = (rules: Partial<QimenInput>) =>
    palacesOf(rules, ({ changSheng }) => `${changSheng?.tian} ${changSheng?.di}`);
  // 坤 holds 乙 over 己 at 申 and 未, 艮 戊 over 丙 at 寅 and 丑.
  expect(stages({})[1]).toBe('胎/养 沐浴/冠带');
  expect(stages({})[7]).toBe('长生/养 长生/养');
  // Only 戊 changes: counted as water it is 病 at 寅 and 衰 at 丑, while 丙 gives the same stages by
  // stem and by element.
  expect(stages({ changShengMode: 'wuxing', changShengEarthAs: 'water' })[7]).toBe('病/衰 长生/养');
  expect(stages({})[4]).toBe('null null');
});

test.each<[gan: string, gong: number, RuMuMode, found: string | undefined]>([
  ['丙', 6, 'both', '戌 地支墓+五行墓'],
  ['丙', 6, 'wuxing', '戌 五行墓'],
  ['乙', 2, 'both', '未 五行墓'],
  ['乙', 2, 'zhi', undefined],
  ['乙', 6, 'both', '戌 地支墓'],
  ['丁', 8, 'wuxing', undefined],
  ['丁', 6, 'both', '戌 五行墓'],
  ['丁', 8, 'both', '丑 地支墓'],
  ['戊', 6, 'both', undefined],
])('%s in %i under %s: tomb %s', (gan, gong, mode, found) => {
  // The mode picks which table counts: 乙 at 未 is a tomb by element only, so it vanishes under
  // 'zhi'.
  const row = ruMuRowOf(gan, gong, mode);
  expect(row && `${row.zhi} ${ruMuBasisText(row.bases)}`).toBe(found);
});

test('bad patterns and verdicts of a whole board', () => {
  const read = ({ patterns = [], jiXiong }: QimenPalace) =>
    [...patterns.map(({ name }) => name), jiXiong].join(' ');
  expect(palacesOf({}, read)).toEqual([
    'ping',
    '门迫 入墓·乙落坤2 xiong',
    'ji', // 天任 with 休门
    '门制 ji', // 天冲 with 生门
    'ping',
    '入墓·丁落乾6 空亡 xiong',
    '门迫 xiong',
    'ji', // 龙回首
    '击刑·辛落离9 xiong',
  ]);
  // 丁 in 乾6 is in its tomb by element only, so 'zhi' drops that pattern; with the voids off too,
  // the palace goes from xiong to ping.
  expect(palacesOf({ ruMuMode: 'zhi', kongWang: { day: false, hour: false } }, read)[5]).toBe(
    'ping',
  );
  // With patterns switched off the key itself is absent, so a reader needs a default for it.
  expect(palacesOf({ showPatterns: false }, (palace) => 'patterns' in palace)).not.toContain(true);
});

test('丙 in 乾6 enters its tomb by both tables', () => {
  const { patterns } = palaceDetailOf(castJu('阳1', '丁卯'), 6);
  expect(patterns.map(({ label }) => label)).toEqual(['门迫', '入墓·丙落乾6', '空亡']);
  expect(patterns[1]?.note).toBe('三奇入墓（地支墓+五行墓）：丙奇落6宫（墓支戌），才力被掩');
});

test.each([
  ['阴9', '甲辰', ['伏吟（九星）', '伏吟（八门）']],
  ['阳1', '乙丑', ['反吟（九星）']],
  ['阳1', '丙寅', []],
] as const)('%s at %s is %o in every palace', (ju, hour, expected) => {
  for (const { patterns = [] } of castJu(ju, hour).palaces) {
    // These patterns belong to the whole board, so the palaces repeat them. At 乙丑 the leading star
    // goes from 1 to the opposite 9 but the door only to 2, so just the stars are 反吟.
    expect(patterns.map(({ name }) => name).filter((name) => /[伏反]吟/.test(name))).toEqual(
      expected,
    );
  }
});

test.each<[rules: Partial<QimenInput>, gong: number, string]>([
  [{}, 2, '乙己 乙杜门 乙天英 ji乙壬'],
  [{}, 8, '戊丙 戊开门 戊天蓬 天蓬开门'],
  [{ centerGong: 'gen8' }, 8, '戊丙 戊开门 戊天蓬 天蓬开门 ji戊壬'],
  [{ centerGong: 'none' }, 2, '乙己 乙杜门 乙天英'],
  [{}, 7, '己丁 己景门 己天芮天禽 天芮景门'],
  [{ dish: 'FEIPAN' }, 7, '乙丁 乙天英'], // 中门 has no element
])('responses under %o in %i', (rules, gong, expected) => {
  const hits = palaceDetailOf(castJu('阳1', '丙寅', rules), gong).keYingHit;
  // The prefix marks an entry from the lodged stem of the centre, here 壬: it meets 乙 in palace 2,
  // or 戊 in palace 8 under gen8.
  const keys = hits.map(({ item, from }) => (from === 'ji' ? `ji${item.key}` : item.key));
  expect(keys.join(' ')).toBe(expected);
});

/**
 * Shortens an edge to its ends and relation types, with ← where the target acts on the subject.
 * The dominant type is appended only if it differs from the first item, so a wrong one shows up as
 * an extra word.
 */
const edgeText = ({ notes, items, dominant }: PalaceEdge): string => {
  const ends = notes[0]?.replace('边：', '').replace(' → ', '→');
  const told = items.map(({ type, direction }) => `${type}${direction === 'in' ? '←' : ''}`);
  return `${ends} ${told.join('')}${dominant === items[0]?.type ? '' : ` ${dominant}`}`;
};

test('the parts of a palace act on each other, the strongest relation first', () => {
  const chart = castJu('阳1', '丙寅');
  expect(palaceDetailOf(chart, 9).edges.map(edgeText)).toEqual([
    '天盘辛→离9宫 击刑克←',
    '地盘乙→离9宫 生',
    '伤门→离9宫 生和',
    '天辅→离9宫 生',
    '天盘辛→地盘乙 冲克',
    '伤门→天盘辛 克←',
    '天辅→天盘辛 克←',
    '伤门→地盘乙 比和',
    '天辅→地盘乙 比和',
    '伤门→天辅 比和',
  ]);
  expect(palaceRelationsOf(chart, 5).edges.map(edgeText)).toEqual([
    '天盘乙→中5宫 克',
    '地盘壬→中5宫 克←',
    '天盘乙→地盘壬 生←',
  ]);
  const { edges } = palaceDetailOf(chart, 9);
  expect(edges[0]?.notes).toEqual([
    '边：天盘辛 → 离9宫',
    '旺衰：天盘干（金）在月令子（水）下为「休」——只作状态标签，不画线',
  ]);
  expect(edges[0]?.items.map(({ note }) => note)).toEqual([
    '六仪击刑：辛（甲午）落离 9：午午自刑——天盘辛落9宫即击刑，奇门专有硬凶象',
    '离9宫（火）克天盘辛（金）：主语被对方所制',
  ]);
  // The response hangs on the element relation, here 克, so the 冲 item before it has none.
  const response = edges[4]?.items.map(({ keYing }) => keYing?.name);
  expect(response).toEqual([undefined, '虎猖狂（白虎猖狂）']);
});

test('the notes of a palace', () => {
  const chart = castJu('阳1', '丙寅');
  const config = { ...defaultWangShuaiConfig(), applyToGong: true };
  // Star and palace are both 金, yet in a 水 month the star is 旺 and the palace 休, because their
  // scales differ.
  expect(palaceRelationsOf(chart, 6, config).notes).toEqual([
    '月令 子（水）：星旺 / 门囚 / 天盘干死 / 地盘干旺',
    '宫位 乾6（金）：休（已开启「宫位随月令旺衰」）',
    '八神 九地：不论五行，只作吉凶/性情标签',
    '空亡：本宫地支 戌/亥 落旬空（不为格，仅作提示）',
  ]);
  const timeInfo = { ...chart.timeInfo, monthGanZhi: '' };
  expect(palaceRelationsOf({ ...chart, timeInfo }, 3).notes).toEqual([
    '月令：月柱干支缺失，本次无旺衰标签',
    '八神 螣蛇：不论五行，只作吉凶/性情标签',
    '值使落宫',
    '马星：卯',
  ]);
  expect(palaceRelationsOf(chart, 10).notes).toEqual(['宫 10 不在盘内（盘面不完整）']);
});

test('用神 of the day and the hour', () => {
  const found = (...given: Parameters<typeof castJu>) =>
    yongShenGongsOf(castJu(...given)).map(({ label, gan, gong }) => label + gan + gong);
  expect(found('阳1', '丙寅')).toEqual(['时干丙3']); // 甲 stands nowhere
  // Day and hour share the stem 丁 here, and its palace is listed once, as the day's.
  expect(found('阴9', '丁未')).toEqual(['日干丁6']);
});

test('skips invalid palaces in a saved board', () => {
  const chart = castJu('阴9', '丁未');
  // The palace numbered 10 carries 丁, the stem sought, so it would add a hit if its number were
  // not checked.
  const spoilt = [null, { gong: 10, tianGan: '丁' }, ...chart.palaces] as QimenChart['palaces'];
  expect(yongShenGongsOf({ ...chart, palaces: spoilt })).toEqual(yongShenGongsOf(chart));
});
