/*
 * Checks which years are listed for a stem, a branch or both, with 2026 passed in as the current
 * year so that the results do not depend on the clock.
 */
import { expect, test } from 'vitest';
import { yearsOfGanZhi } from './ganZhiYears';

test('a pair occurs every sixty years, and both ends of the range are included', () => {
  const rows = yearsOfGanZhi('甲', '子', 2026);
  expect(rows.map(({ year, age, future }) => [year, age, future])).toEqual([
    [1924, 102, false],
    [1984, 42, false],
    [2044, -18, true],
  ]);
  // 2026 itself is 丙午. 1906 and 2086 are the ends of the range.
  expect(yearsOfGanZhi('丙', '午', 2026).map(({ year }) => year)).toEqual([1906, 1966, 2026, 2086]);
});

test('a branch selects the years of an animal, a stem those with the same last digit', () => {
  const rats = yearsOfGanZhi('', '子', 2026);
  // From 1906 to 2086 the 子 years run from 1912 to 2080, twelve apart: 168 / 12 + 1 = 15.
  expect(rats).toHaveLength(15);
  expect(rats.every(({ zodiac, year }) => zodiac === '鼠' && year % 12 === 4)).toBe(true);
  expect(yearsOfGanZhi('庚', '', 2026).every(({ year }) => year % 10 === 0)).toBe(true);
});
