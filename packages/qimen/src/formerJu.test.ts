/*
 * Checks withFormerJu on one 置闰 board: a differing saved label is added to the note once and
 * survives another save, while the other cases return the very same object.
 */
import { expect, test } from 'vitest';
import { cast } from './chart.fixture';
import { withFormerJu } from './formerJu';
import type { JuInfo, QimenChart } from './types';

const board = cast('1988-07-01 10:00', { juMethod: 'ZHIRUN' });
const savedWith = (ju: Partial<JuInfo>, chart: QimenChart = board) =>
  JSON.stringify({ ...chart, ju: { ...chart.ju, ...ju } });

test('the note of a case names its former bureau, also after the case is saved again', () => {
  const opened = withFormerJu(board, savedWith({ label: '阴遁七局 中元', note: '置闰：旧注。' }));
  expect(opened.ju.label).toBe('阴遁三局 中元');
  expect(opened.ju.note).toMatch(/^置闰：.*「夏至中元」。此案例原存为「阴遁七局 中元」。$/);
  // The saved label now equals today's, so this passes only because former is read before label.
  expect(withFormerJu(board, JSON.stringify(opened))).toEqual(opened);
  expect(withFormerJu(opened, JSON.stringify(opened))).toBe(opened);
});

test.each([
  ['the same bureau', savedWith({})],
  ['another method', savedWith({ label: '阳遁一局 上元', method: 'CHAIBU' })],
  ['another hour', savedWith({ label: '阳遁一局 上元' }, cast('1988-07-01 12:00'))],
  ['no board', '{'],
  ['nothing', null],
])('a case with %s gets no such note', (_, saved) => {
  expect(withFormerJu(board, saved)).toBe(board);
});
