import { expect, test } from 'vitest';
import { toSolarDate } from './toSolarDate';

const hour = { hour: 10, minute: 30 };

test.each([
  [{ year: 2026, month: 2, day: 10, dateType: 'solar', isLeap: false, ...hour }, [2026, 1, 10]],
  // 春节 2026, and the first day of the leap sixth month of 2025.
  [{ year: 2026, month: 1, day: 1, dateType: 'lunar', isLeap: false, ...hour }, [2026, 1, 17]],
  [{ year: 2025, month: 6, day: 1, dateType: 'lunar', isLeap: true, ...hour }, [2025, 6, 25]],
] as const)('%j in local time', (value, [year, month, day]) => {
  expect(toSolarDate(value)).toEqual(new Date(year, month, day, 10, 30));
});
