/*
 * Steps solar and lunar dates over the ends of months and years, in both directions. A leap month
 * is negative in the input as well as in the result, so -4 follows 4 and precedes 5.
 */
import { expect, test } from 'vitest';
import { shiftDay } from './shiftDay';

type Ymd = [year: number, month: number, day: number];

// 2024 is a leap year, so 366 days from its first day reach 1 January 2025.
test.each<['solar' | 'lunar', Ymd, number, Ymd]>([
  ['solar', [2024, 2, 28], 1, [2024, 2, 29]],
  ['solar', [2024, 2, 28], 2, [2024, 3, 1]],
  ['solar', [2025, 1, 1], -1, [2024, 12, 31]],
  ['solar', [2024, 1, 1], 366, [2025, 1, 1]],
  // 2020 has a 闰四月 of 29 days after a 四月 of 30.
  ['lunar', [2020, 4, 30], 1, [2020, -4, 1]],
  ['lunar', [2020, -4, 29], 1, [2020, 5, 1]],
  ['lunar', [2020, 5, 1], -1, [2020, -4, 29]],
  ['lunar', [2020, -4, 1], -1, [2020, 4, 30]],
  // 1900 had a 闰八月.
  ['lunar', [1900, 8, 30], 1, [1900, -8, 1]],
  // 腊月 of 2024 has 29 days.
  ['lunar', [2024, 12, 29], 1, [2025, 1, 1]],
  ['lunar', [2025, 1, 1], -1, [2024, 12, 29]],
])('%s %o by %i days', (dateType, [year, month, day], delta, expected) => {
  const date = shiftDay({ dateType, year, month, day }, delta);
  expect([date.year, date.month, date.day]).toEqual(expected);
});
