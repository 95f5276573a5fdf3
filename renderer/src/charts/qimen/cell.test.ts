import {
  buildChartForSource,
  materializeQimenConfig,
  type QimenChart,
  type QimenPalace,
} from '@vondrel/qimen';
import { expect, test } from 'vitest';
import { buildCell, elementOfStar, makeWangShuai } from './cell';
import { footerMarksOf } from './footerMarks';
import { jiLineOf, jiTipOf } from './lodging';

/**
 * Settings that are not given take their defaults from `materializeQimenConfig`. A time that
 * yields no board stops the test here, with that time in the message.
 */
function cast(askTime: string, settings = {}): QimenChart {
  const chart = buildChartForSource({ askTime, config: materializeQimenConfig(settings) });
  if (!chart) throw new Error(`no board for ${askTime}`);
  return chart;
}

/**
 * Takes the same path as the plate with 旺衰 switched on. A palace the chart lacks is passed on as
 * `undefined`.
 */
const cellOf = (chart: QimenChart, gong: number) =>
  buildCell(
    chart,
    chart.palaces.find((p) => p.gong === gong),
    gong,
    makeWangShuai(chart, true),
  );

const BOARD = cast('2026-02-10 10:30');

test('a palace of the board', () => {
  expect(cellOf(BOARD, 4)).toMatchObject({
    zhiLabel: '巳/辰',
    men: '开门',
    menShort: '开',
    isZhiShi: true,
    menGongPo: '迫',
    wsDoor: '囚',
    centerLayers: false,
    jiTip: '',
  });
  // Two stars share this palace. The short name is the last character of the whole text, hence 禽.
  expect(cellOf(BOARD, 6)).toMatchObject({ xing: '天芮天禽', xingShort: '禽', ruMuMark: '墓' });
  expect([elementOfStar('天芮天禽'), elementOfStar('禽芮'), elementOfStar('')]).toEqual([
    '土',
    '土',
    undefined,
  ]);
});

test('中门 has the 旺衰 of earth', () => {
  const flying = cast('2026-02-10 10:30', { 'qimen.defaultDish': 'feipan' });
  const gong = flying.palaces.find(({ men }) => men === '中门')?.gong ?? 0;
  expect(cellOf(flying, gong).wsDoor).toBe('死');
  // The centre of a flying plate has layers of its own and does not lodge, so it has a tip but no
  // line.
  expect(cellOf(flying, 5)).toMatchObject({
    centerLayers: true,
    jiTip: '飞盘不寄宫 · 天盘干随值符飞宫',
  });
  expect(jiLineOf(flying, true)).toBeUndefined();
});

// The last two columns are the start of the line on a 3 × 3 field. 2.5 and 0.5 are the middle of
// the top right palace, 坤; 0.5 and 2.5 that of the bottom left one, 艮. Without lodging there is no
// line. `yin_yang` is cast in August to get a 阴遁 board.
test.each([
  ['kun2', '2026-02-10 10:30', '天盘干寄自坤宫 · 寄坤宫', 2.5, 0.5],
  ['gen8', '2026-02-10 10:30', '天盘干寄自艮宫 · 寄艮宫', 0.5, 2.5],
  ['yin_yang', '2026-08-10 10:30', '天盘干寄自艮宫 · 阴遁寄艮宫', 0.5, 2.5],
  ['none', '2026-02-10 10:30', '天盘干随寄宫 · 中宫不寄（值符仍寄坤宫）', undefined, undefined],
])('the centre lodges by %s', (centerGong, askTime, tip, x1, y1) => {
  const chart = cast(askTime, { 'qimen.zhuanpan.centerGong': centerGong });
  const center = chart.palaces.find(({ gong }) => gong === 5);
  expect(jiTipOf(chart, center)).toBe(tip);
  const line = jiLineOf(chart, true);
  expect([line?.x1, line?.y1]).toEqual([x1, y1]);
  expect(jiLineOf(chart, false)).toBeUndefined();
});

test('a board that lacks parts shows what it has', () => {
  // Palace 1 has only its star and palace 9 is absent altogether. Trigram and branches then come
  // from the fixed table of palaces, and the rest stays empty.
  const old = { palaces: [{ gong: 1, xing: '天蓬' } as QimenPalace] } as QimenChart;
  expect(cellOf(old, 1)).toMatchObject({ gua: '坎', zhiLabel: '子', xing: '天蓬', wsStar: '' });
  expect(cellOf(old, 9)).toMatchObject({ gua: '离', xing: '', kongSources: [] });
  expect(footerMarksOf(old, {})).toEqual({ maText: '', kongByPillar: [] });
});

test('the bar marks the horses and voids that the tab asks for', () => {
  const settings = { 'qimen.maStars': 'day,yi', 'qimen.kongWang': 'hour,year' };
  const config = materializeQimenConfig(settings);
  const marks = footerMarksOf(cast('2026-02-10 10:30', settings), config);
  // The order of the result is not that of the settings: `day,yi` gives 驿马 first, and `hour,year`
  // gives the year first.
  expect(marks.maText).toBe('驿马亥 · 日马巳');
  expect(marks.kongByPillar.map(({ label, text }) => label + text)).toEqual(['年寅卯', '时申酉']);
});
