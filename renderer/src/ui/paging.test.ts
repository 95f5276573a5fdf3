/*
 * Checks which page numbers are offered around the current page, and how a typed page number is
 * read and limited.
 */
import { expect, test } from 'vitest';
import { jumpTarget, pageNumbers } from './paging';

test.each([
  [4, 7, '1 2 3 4 5 6 7'],
  [4, 8, '1 … 3 4 5 … 8'],
  [8, 8, '1 … 7 8'],
  [6, 12, '1 … 5 6 7 … 12'],
  [1, 12, '1 2 … 12'],
  [3, 12, '1 2 3 4 … 12'],
])('page %i of %i offers %s', (page, pageCount, expected) => {
  const shown = pageNumbers(page, pageCount).map((number) => number ?? '…');
  expect(shown.join(' ')).toBe(expected);
});

test('a jump beyond the last page goes to an existing one', () => {
  // Entries and results pair up by position: '3.9' is rounded down to 3, '99' is limited to 5, and
  // '0' and '-4' are raised to 1.
  const entries = ['3.9', '４', '0', '99', '-4', '', ' ', 'x'];
  expect(entries.map((entry) => jumpTarget(entry, 5))).toEqual([
    3,
    4,
    1,
    5,
    1,
    undefined,
    undefined,
    undefined,
  ]);
});
