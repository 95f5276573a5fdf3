/*
 * Checks the text output, the reading of stored charts, the default titles and the sorting of
 * classical texts. Most cases derive from one chart, which they copy with parts left out and pass
 * through JSON, as a stored chart would be.
 */
import { buildLiuYaoChart, type LiuYaoChart } from '@vondrel/liuyao';
import { expect, test } from 'vitest';
import { readStoredChart } from '../../charts/liuyao/storedChart';
import { nextDefaultTitle } from './cases/defaultTitle';
import { guaCiKinds } from './dock/guaCiKind';
import { chartText, movingNames } from './guaTexts';
import { shenShaAll } from './shenSha';

/**
 * A fixed time makes the cast repeatable. Year branch 5, month 1 and day 1 give 7, the upper 艮;
 * hour branch 6 makes 13, which leaves 5 by 8, the lower 巽, and 1 by 6, so 初爻 moves.
 */
const CHART = buildLiuYaoChart({ askTime: '2024-02-10 10:30', method: 'TIME' });

test('the copied text of a hexagram', () => {
  // Lines without a mark end in two spaces, which must stay: the empty last field is still joined.
  expect(chartText(CHART)).toBe(`占问：（未填写）
时间：2024-02-10 10:30（正月初一）
干支：甲辰 丙寅 甲辰 己巳（旬空 寅卯）
本卦：山风蛊（巽·归魂）
变卦：山天大畜（艮·二世）
六爻  玄武  兄弟丙寅  应
五爻  白虎  父母丙子  
四爻  螣蛇  妻财丙戌  
三爻  勾陈  官鬼辛酉  世
二爻  朱雀  父母辛亥  
初爻  青龙  妻财辛丑  ×动  →  父母甲子`);
});

test('adds what charts from before 1.0.0 lack', () => {
  const { 卦体系: body, ...groups } = CHART.shenSha;
  const { movingPositions: _, ...old } = { ...CHART, shenSha: groups };
  const stored = readStoredChart(JSON.stringify(old));
  expect(movingNames(stored)).toBe('初爻');
  expect(shenShaAll(stored)).toEqual(shenShaAll(CHART));
  expect(shenShaAll(stored).slice(-2)).toEqual(body);
});

test('a chart that lacks the day can be shown', () => {
  const { dayGanZhi: _, xunKong: __, ...timeInfo } = CHART.timeInfo;
  const stored = readStoredChart(JSON.stringify({ ...CHART, timeInfo }));
  expect(chartText(stored)).toContain('（旬空 ）');
});

// JSON drops a key whose value is undefined, so benGua is absent from the stored text.
test.each<[string, Partial<Record<keyof LiuYaoChart, unknown>>]>([
  ['no hexagram', { benGua: undefined }],
  ['no time', { timeInfo: {} }],
  ['five lines', { yaoList: CHART.yaoList.slice(1) }],
])('refuses a stored chart with %s', (_, part) => {
  expect(() => readStoredChart(JSON.stringify({ ...CHART, ...part }))).toThrow('不完整');
});

test('the next title counts on from the highest number', () => {
  expect(nextDefaultTitle(['测3', ' 测10 ', '测 12', '测12a', '财运'])).toBe('测11');
  expect(nextDefaultTitle(['测03'])).toBe('测4');
  expect(nextDefaultTitle([])).toBe('测1');
});

test('the paragraphs after 文言曰 belong to it', () => {
  const lines = [
    '乾：元，亨，利，贞。',
    '初九：潜龙，勿用。',
    '象曰：潜龙勿用，阳在下也。',
    '用九:见群龙无首，吉。',
    '彖曰：大哉乾元',
    '文言曰：元者，善之长也',
    '初九曰：“潜龙勿用。”何谓也？',
    '君子以成德为行',
  ];
  // 初九曰 has no colon after 初九, so it is no line text and falls to 文言.
  expect(guaCiKinds(lines)).toEqual('guaci yao xiang yao tuan wenyan wenyan wenyan'.split(' '));
});
