/*
 * Checks the conversion of a birth to a local `Date`, including an hour that the local clock never
 * showed.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { toSolarDate } from './toSolarDate';

// Otherwise the time zone set below would leak into later tests.
afterEach(() => vi.unstubAllEnvs());

const hour = { hour: 10, minute: 30 };

test.each([
  [{ year: 2026, month: 2, day: 10, dateType: 'solar', isLeap: false, ...hour }, [2026, 1, 10]],
  // 春节 2026, and the first day of the leap sixth month of 2025.
  [{ year: 2026, month: 1, day: 1, dateType: 'lunar', isLeap: false, ...hour }, [2026, 1, 17]],
  [{ year: 2025, month: 6, day: 1, dateType: 'lunar', isLeap: true, ...hour }, [2025, 6, 25]],
] as const)('%j in local time', (value, [year, month, day]) => {
  // `Date` counts months from 0, so February is 1 in the expected values.
  expect(toSolarDate(value)).toEqual(new Date(year, month, day, 10, 30));
});

test('an hour that summer time skipped is no moment, and never the next hour', () => {
  vi.stubEnv('TZ', 'Asia/Shanghai');
  const night = {
    year: 1986,
    month: 5,
    day: 4,
    minute: 30,
    dateType: 'solar',
    isLeap: false,
  } as const;
  expect(toSolarDate({ ...night, hour: 1 }).getHours()).toBe(1);
  // Clocks jumped from 2:00 to 3:00 that night, and a plain `Date` would turn 2:30 into 3:30.
  expect(toSolarDate({ ...night, hour: 2 }).getTime()).toBeNaN();
});
