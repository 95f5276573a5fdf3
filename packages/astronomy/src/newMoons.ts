import { seriesNewMoonMoment } from './series';
import { digitAt, fitted } from './tableDigits';
import { FIRST_MOON, MOON_DAYS, MOON_FIT } from './tables.generated';

const MONTH = 29.530588861;

/**
 * The civil day in UT+8 on which a new moon (朔) falls, in whole days from J2000. New moons are
 * numbered from that of January 2000.
 */
export function newMoonDay(moon: number): number {
  const place = moon - FIRST_MOON;
  if (place < 0 || place >= MOON_DAYS.length * 3) {
    return Math.floor(seriesNewMoonMoment(moon) + 0.5);
  }
  const three = digitAt(MOON_DAYS, Math.floor(place / 3));
  const step = Math.floor(three / 3 ** (2 - (place % 3))) % 3;
  return Math.floor(fitted(MOON_FIT, moon) + 0.5) + step - 1;
}

/** The number of the last new moon on or before a day. */
export function newMoonBefore(day: number): number {
  let moon = Math.floor((day - 5) / MONTH);
  while (newMoonDay(moon + 1) <= day) moon++;
  while (newMoonDay(moon) > day) moon--;
  return moon;
}
