/*
 * Checks the pure helpers of the market: counting pages, choosing the page numbers to show, and
 * naming a category.
 */
import { expect, test } from 'vitest';
import { categoryLabel } from './kinds';
import { pageWindow, totalPagesOf } from './shelfPages';

// A page size of 0 divides to Infinity; like NaN and negative totals, it must give one page.
test.each([
  [25, 12, 3],
  [24, 12, 2],
  [0, 12, 1],
  [30, 0, 1],
  [-3, 12, 1],
  [Number.NaN, 12, 1],
])('%d rows, %d on a page', (total, pageSize, pages) => {
  expect(totalPagesOf(total, pageSize)).toBe(pages);
});

// At the end the window shifts instead of shrinking.
test.each([
  [1, 10, [1, 2, 3, 4, 5, 6, 7]],
  [5, 10, [2, 3, 4, 5, 6, 7, 8]],
  [10, 10, [4, 5, 6, 7, 8, 9, 10]],
  [2, 3, [1, 2, 3]],
])('on page %d of %d', (page, totalPages, numbers) => {
  expect(pageWindow(page, totalPages)).toEqual(numbers);
});

// Blank codes and names count as missing.
test.each([
  [' ', '  ', '其他'],
  ['BAZI', undefined, 'BAZI'],
  ['BAZI', ' 八字 ', '八字'],
])('category %j with the name %j', (category, categoryDesc, label) => {
  const row = { assetType: 'BOOK', assetId: 'a', name: 'a', category, categoryDesc } as const;
  expect(categoryLabel(row)).toBe(label);
});
