/*
 * Checks the pop-up of a palace on a real board and on one that cannot be read, then the number
 * rows for a normal palace, the centre and an empty object.
 */
import { buildChartForSource, materializeQimenConfig, type QimenChart } from '@vondrel/qimen';
import { expect, test, vi } from 'vitest';
import { qimenGongHoverOf } from './hover';
import { palaceNumberRowsOf } from './numbers';

const BOARD = buildChartForSource({
  askTime: '2026-02-10 10:30',
  config: materializeQimenConfig({}),
});

test('where the centre lodges there are five responses, and a tomb is no omen', () => {
  const hover = qimenGongHoverOf(BOARD, 2);
  // Five entries less the three that are shown leave 2 for more.
  expect(hover).toMatchObject({ gua: '坤', element: '土', more: 2, omens: [] });
  expect(hover?.lines.map(({ layer }) => layer)).toEqual(['十干克应', '干×门', '干×星']);
});

test('a board that cannot be read has no pop-up', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const broken = { palaces: [{ gong: 1, tianGan: '戊' }] } as unknown as QimenChart;
  expect(qimenGongHoverOf(broken, 1)).toBeUndefined();
  expect(warn).toHaveBeenCalledOnce();
});

test.each([
  [{ gua: '坎', gong: 1, element: '水' }, ['坎 6', '坎 1', '水 1、6']],
  [{ gua: '中', gong: 5, element: '土' }, ['—', '5', '土 5、10']],
  [{}, ['—', '—', '—']],
])('the numbers of %j', (palace, values) => {
  // 坎 is sixth in the 先天 order and first in the 后天 order. The centre has no 先天 number, and its 后天
  // number stands without a trigram.
  expect(palaceNumberRowsOf(palace).map(({ value }) => value)).toEqual(values);
});
