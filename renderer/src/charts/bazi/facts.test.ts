/*
 * Checks the texts, order and keys of the facts built from one fixed birth at one fixed moment.
 * `beforeAll` builds the chart once, and the tests share it and only read it. `cell` makes a
 * target as the table would, and `factsOf` describes it against that chart. The last tests give
 * stems and branches straight to the relation builder, so that they can use pillars other than
 * those of the birth.
 */
import { beforeAll, expect, it, test, vi } from 'vitest';
import type { PersonInput } from '../../birth/types';
import { type BaziCase, buildBaziCase, pickedLuckText } from './baziCase';
import { buildBaziCellFacts } from './cellFacts';
import { luckOf } from './luck';
import { readBazi } from './readBazi';
import { buildBaziRelationFacts } from './relationFacts';
import { buildBaziRelLines } from './relations';
import type { BaziCellTarget, BaziRow } from './targets';

/** 庚午 辛巳 壬午 甲辰 */
const PERSON: PersonInput = {
  name: '张三',
  gender: 'male',
  year: 1990,
  month: 5,
  day: 17,
  hour: 8,
  minute: 30,
  dateType: 'solar',
};
/**
 * Lies before 立春, so the expected 流年 is still 乙巳 of 2025 although the date is in 2026.
 */
const NOW = new Date('2026-01-10T12:00:00');
const LABELS = ['年柱', '月柱', '日柱', '时柱', '大运', '流年', '流月'];
/**
 * Not yet set when the `test.each` tables are evaluated, so their rows must not use it.
 */
let baziCase: BaziCase;

beforeAll(() => {
  baziCase = buildBaziCase(PERSON, {}, NOW)!;
});

/**
 * Leaves `shown` out, so the facts come from the columns of `baziCase`, with the luck of `NOW`.
 * Tests of a picked year add it themselves.
 */
const cell = (row: BaziRow, colIdx: number, text: string, subIdx?: number): BaziCellTarget => ({
  kind: 'bazi-cell',
  row,
  colIdx,
  colLabel: LABELS[colIdx] ?? '',
  text,
  subIdx,
});
const factsOf = (target: BaziCellTarget) => buildBaziCellFacts(target, baziCase, 'p1');

it('describes a chart, with the luck of today', () => {
  const { oneLiner, facts, columns } = baziCase;
  expect(oneLiner).toBe(
    '八字：庚午 辛巳 壬午 甲辰 · 日主壬水 · 月令巳（火） · 五行 金2 木1 水1 火3 土1',
  );
  // Checks the order as well as the names, because the facts are sent as JSON.
  expect(Object.keys(facts).join(' ')).toBe('fate gender calendar today dayunFlags bazi');
  expect(facts.dayunFlags.join(' ')).toBe('大运 流年 大运甲申 流年乙巳 食神 伤官');
  expect(facts.bazi).toMatchObject({
    currentDayun: '甲申（28-37岁 · 2017-2026）',
    currentLiunian: '乙巳（2025年 · 36岁）',
  });
  // The years before luck starts are the first period in the calendar's list, and `caseOf` cuts
  // them off.
  expect(facts.bazi.dayun).toHaveLength(9);
  expect(columns.map(({ name }) => name)).toEqual(LABELS);
});

it('names the luck that is picked on the board', () => {
  // 2200 lies beyond the ninth and last decade: the third covers 2017-2026, so the ninth ends in
  // 2086.
  const [picked, unknown] = [2032, 2200].map((year) =>
    pickedLuckText(PERSON, {}, { year, month: 0 }),
  );
  expect(picked).toBe('大运 乙酉 38-47岁 · 2027-2036，流年 2032 壬子，流月 壬寅（立春起）');
  expect(unknown).toBe('');
});

// A lunar month has at most 30 days, so day 31 makes the calendar throw. `desk` is stubbed because
// the error is logged through it.
it('is null for a birth that the calendar does not know', () => {
  const write = vi.fn();
  vi.stubGlobal('desk', { log: { write } });
  expect(buildBaziCase({ ...PERSON, dateType: 'lunar', day: 31 }, {})).toBeNull();
  expect(write.mock.calls[0]?.[1]).toContain('八字事实构建失败');
});

// Each row holds a target, its subtitle, its first two fact lines and its cache key without the
// chart's prefix. 庚 in 巳 has index 2 but is expected as 中气, which shows that position and written
// order are kept apart.
test.each<[BaziCellTarget, string, string, string, string]>([
  [cell('gan', 2, '壬'), '日柱 · 阳水', '壬（阳水）· 日柱', '十神：比肩', '日柱_gan_壬'],
  [cell('zhi', 1, '巳'), '月柱 · 火', '巳（火）· 月柱', '藏干：丙、戊、庚', '月柱_zhi_巳'],
  [
    cell('hidden', 1, '庚', 2),
    '月柱 · 巳之藏干（中气）',
    '庚（金）· 巳中藏中气',
    '副星（该藏干对日主的十神）：偏印',
    '月柱_hidden_庚',
  ],
  [cell('tenGod', 0, '偏印'), '年柱 · 庚', '偏印 · 年柱（庚）', '本柱：庚午', 'tenGod_偏印'],
  [
    cell('subTenGod', 1, '偏印', 2),
    '月柱 · 藏干庚（中气）',
    '偏印 · 月柱（巳中藏庚）',
    '该藏干五行：金',
    'tenGod_偏印',
  ],
  [
    cell('xingYun', 0, '胎'),
    '日干壬 → 午（年柱）',
    '星运：胎（以日干壬对年柱地支午）',
    '本柱：庚午 · 十神偏印',
    'zhangsheng_胎',
  ],
  [
    cell('ziZuo', 2, '胎'),
    '日柱 壬午（本柱）',
    '自坐：胎（以本柱天干壬对本柱地支午）',
    '本柱：壬午 · 十神比肩',
    'zhangsheng_胎',
  ],
  [
    cell('naYin', 3, '覆灯火'),
    '时柱 甲辰 · 纳音',
    '纳音：覆灯火（时柱 甲辰）',
    '纳音五行：火',
    'nayin_覆灯火',
  ],
])('describes a cell: %o', (target, subtitle, first, second, key) => {
  const facts = factsOf(target);
  expect(facts).toMatchObject({
    title: target.text,
    subtitle,
    cacheKey: `p1_bazi_${key}`,
    vocabKey: target.text,
  });
  expect(facts?.factLines.slice(0, 2)).toEqual([first, second]);
  // The dot does not match a line break, so the brief must have exactly two lines: a text that
  // ends in 。 and its source.
  expect(facts?.brief).toMatch(/^.+。\n（出处：可查《.+）$/);
});

// 戊 comes second in 巳 as written yet is 余气; 辰 is the ordinary case, where the written order
// already goes by strength.
test.each([
  ['巳', 1, 1, '戊', '余气', '丙、庚、戊'],
  ['辰', 3, 2, '癸', '余气', '戊、乙、癸'],
])('in %s, the hidden stems go from 本气 to 余气', (_zhi, colIdx, at, gan, position, order) => {
  const lines = factsOf(cell('hidden', colIdx, gan, at))?.factLines;
  expect(lines?.[0]).toContain(`藏${position}`);
  expect(lines).toContain(`地支藏干：${order}（本气→余气）`);
});

it('lists where a concept stands in the whole chart', () => {
  expect(factsOf(cell('tenGod', 0, '偏印'))?.factLines).toContain(
    '同盘所见：年柱天干、月柱藏干庚、大运藏干庚、流年藏干庚',
  );
  expect(factsOf(cell('xingYun', 0, '胎'))?.factLines).toContain(
    '同盘所见：年柱星运、日柱星运、日柱自坐',
  );
  expect(factsOf(cell('naYin', 3, '覆灯火'))?.factLines).toContain(
    '同盘所见：时柱（甲辰）、流年（乙巳）',
  );
});

it('describes the picked year, with its own cache key', () => {
  // The indexes count from 0 within a decade: 2007 plus 7 is 2014, a 甲午 year. Index 8 of the third
  // decade is 2017 plus 8, so 2025, the year of `NOW`, and its key has no pillar added.
  const { ec, yun, pillarCols } = readBazi(PERSON, {}, NOW);
  const shownFor = (dyIdx: number, lnIdx: number) => [
    ...pillarCols,
    ...luckOf(ec, yun, { dyIdx, lnIdx, lyIdx: 0 }).columns,
  ];
  // The second decade begins in 2007.
  const in2014 = factsOf({ ...cell('gan', 5, '甲'), shown: shownFor(2, 7) });
  expect(in2014?.factLines).toContain('同柱：甲午');
  expect(in2014?.cacheKey).toBe('p1_bazi_流年甲午_gan_甲');
  const present = factsOf({ ...cell('gan', 5, '乙'), shown: shownFor(3, 8) });
  expect(present?.cacheKey).toBe('p1_bazi_流年_gan_乙');
});

/** The relations of four pillars, each as its title, name and key. */
function relationsOf(pillars: string) {
  // Splits the pairs into a list of stems and a list of branches. Below, cutting 12 characters off
  // the key leaves the part that tells relations apart, such as 0_1_he.
  const [gans, zhis] = [0, 1].map((at) => pillars.split(' ').map((pair) => pair.charAt(at)));
  return buildBaziRelLines(gans ?? [], zhis ?? []).map((line) => {
    const facts = buildBaziRelationFacts(line, baziCase, 'p1');
    return [facts.subtitle, facts.title, facts.vocabKey, facts.cacheKey.slice(12)].join(' ');
  });
}

it('names relations, and gives each a key of its own', () => {
  // 甲子 and 己丑 combine in both their stems and their branches.
  const relations = relationsOf('甲子 己丑 甲午 丁酉');
  expect(relations).toEqual(
    expect.arrayContaining([
      '甲己天干五合 合 天干五合 0_1_he',
      '子丑六合 合 六合 0_1_he_zhi',
      '子午六冲 冲 六冲 0_2_chong',
      '甲午：干生支（木生火） 干生支 干生支 t2_shengdown',
      '丁酉：干克支（火克金） 盖头 盖头 t3_kedown',
      '甲子：支生干（水生木） 支生干 支生干 t0_shengup',
    ]),
  );
  // The key is the last word of each text. A set drops duplicates, so equal sizes mean that no two
  // relations share a key.
  expect(new Set(relations.map((text) => text.split(' ').at(-1))).size).toBe(relations.length);
});

it('describes both pillars of a relation', () => {
  const [line] = buildBaziRelLines(['庚', '辛', '壬', '甲'], ['午', '巳', '午', '辰']).filter(
    ({ type, i, j }) => type === 'sheng' && i === 0 && j === 2,
  );
  // Arrays must match in full here, so an added, missing or moved fact line or keyword fails the
  // test.
  expect(buildBaziRelationFacts(line!, baziCase, 'p1')).toMatchObject({
    factLines: [
      '金生水（庚生壬）',
      '柱位：年柱 ↔ 日柱',
      '年柱：庚午（庚）',
      '日柱：壬午（壬）',
      '日主：壬（水）',
    ],
    keywords: ['生', '年柱', '日柱', '庚', '壬', '天干'],
  });
});
