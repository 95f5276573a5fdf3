/*
 * Checks that a tab's fields alone decide its strip, and that null falls back to the chart strip.
 */
import { expect, test } from 'vitest';
import { mergeGroupOf } from './mergeGroup';

test.each([
  [{ person: { name: '张三' } }, 'chart'],
  [{ askTime: '2024-03-01 10:00', config: {} }, 'qimen'],
  [{ askTime: '2024-03-01 10:00', chart: { benGua: { name: '水雷屯' } } }, 'liuyao'],
  [null, 'chart'],
])('%j belongs to the tab strip %s', (tab, group) => {
  expect(mergeGroupOf(tab)).toBe(group);
});
