/*
 * Converts solar, lunar and leap-month births to a solar moment and compares the text, seconds
 * included.
 */
import { expect, test } from 'vitest';
import { toSolar } from './toSolar';

const clock = { hour: 10, minute: 30 };

test.each([
  [{ year: 2026, month: 2, day: 10, dateType: 'solar', isLeap: false, ...clock }, '2026-02-10'],
  // 春节 2026, and the first day of the leap sixth month of 2025.
  [{ year: 2026, month: 1, day: 1, dateType: 'lunar', isLeap: false, ...clock }, '2026-02-17'],
  [{ year: 2025, month: 6, day: 1, dateType: 'lunar', isLeap: true, ...clock }, '2025-07-25'],
] as const)('%j is a moment of %s', (value, day) => {
  expect(toSolar(value)?.toYmdHms()).toBe(`${day} 10:30:00`);
  // The day is valid but has no hour 24, so the caught error becomes undefined.
  expect(toSolar({ ...value, hour: 24 })).toBeUndefined();
});
