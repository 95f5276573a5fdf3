/**
 * Day counts of the civil calendar: Julian before October 1582, Gregorian from the 15th of that
 * month, which follows the 4th.
 */

const REFORM = 1582 * 372 + 10 * 31 + 15;

const MONTH_DAYS = [31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31];

/** The Julian day that begins at noon of the date. */
export function julianDayNumber(year: number, month: number, day: number): number {
  const gregorian = year * 372 + month * 31 + day >= REFORM;
  if (month <= 2) {
    month += 12;
    year -= 1;
  }
  const century = Math.floor(year / 100);
  const leapDays = gregorian ? 2 - century + Math.floor(century / 4) : 0;
  return (
    Math.floor(365.25 * (year + 4716)) + Math.floor(30.6001 * (month + 1)) + day + leapDays - 1524
  );
}

export function isLeapYear(year: number): boolean {
  if (year >= 1600 && year % 100 === 0) return year % 400 === 0;
  return year % 4 === 0;
}

/** 21 for October 1582. */
export function daysOfMonth(year: number, month: number): number {
  if (year === 1582 && month === 10) return 21;
  if (month === 2 && isLeapYear(year)) return 29;
  return MONTH_DAYS[month - 1] ?? 0;
}

/** The civil date of a Julian day number: year, month and day. */
export function dateOfJulianDay(julianDay: number): [year: number, month: number, day: number] {
  let rest = julianDay;
  if (rest >= 2299161) {
    const century = Math.floor((rest - 1867216.25) / 36524.25);
    rest += 1 + century - Math.floor(century / 4);
  }
  rest += 1524;
  const year = Math.floor((rest - 122.1) / 365.25);
  rest -= Math.floor(365.25 * year);
  const month = Math.floor(rest / 30.601);
  const day = rest - Math.floor(30.601 * month);
  return month > 13 ? [year - 4715, month - 13, day] : [year - 4716, month - 1, day];
}
