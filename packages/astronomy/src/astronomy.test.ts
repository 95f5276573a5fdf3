/*
 * Holds the calendar functions against known dates and the full theory of scripts/theory.mjs. Both
 * sides count days from J2000 on the clock of UT+8, so their results compare directly. Fixed cases
 * test the day close to midnight, and sweeps test the tables and, for the terms, the series
 * outside them.
 */
import { describe, expect, it } from 'vitest';
import { newMoonMoment, termMoment as theoryTermMoment } from '../scripts/theory.mjs';
import { dateOfJulianDay, newMoonBefore, newMoonDay, termMoment } from './index';

const J2000 = 2451545;
const DAY_SECONDS = 86400;

/**
 * J2000 is a noon, so civil days begin at a half: 0.49 is still 2000-1-1, while 0.5 is midnight
 * and gives 2000-1-2.
 */
const dayText = (day: number) => dateOfJulianDay(Math.floor(day + 0.5) + J2000).join('-');

function momentText(day: number): string {
  const seconds = Math.round((day + 0.5 - Math.floor(day + 0.5)) * DAY_SECONDS);
  return `${dayText(day)} ${new Date(seconds * 1000).toISOString().slice(11, 19)}`;
}

/** The moment by the full theory, which starts from a first guess that is a few days off. */
const fullTerm = (term: number) =>
  theoryTermMoment(270 + 15 * (term % 24), (term - 48000) * 15.21843 - 9.3);
const fullNewMoon = (moon: number) => newMoonMoment(5.6 + moon * 29.530588861);

describe('solar terms', () => {
  // Published to the second, or known for falling close to midnight.
  it.each([
    [24 * 2024 + 6, '2024-3-20 11:06:23'],
    [24 * 2025, '2024-12-21 17:20:33'],
    [24 * 1952, '1951-12-23 00:00:05'],
    [24 * 1979 + 2, '1979-1-20 23:59:57'],
    [24 * 2022, '2021-12-21 23:59:17'],
  ])('%d falls on %s', (term, expected) => {
    const [day = '', clock = ''] = expected.split(' ');
    const [shownDay = '', shownClock = ''] = momentText(termMoment(term)).split(' ');
    expect(shownDay).toBe(day);
    const seconds = (text: string) => Date.parse(`2000-01-01T${text}Z`) / 1000;
    expect(Math.abs(seconds(shownClock) - seconds(clock))).toBeLessThanOrEqual(2);
  });

  it('match the full theory within the table and stay near it outside', () => {
    const off = (term: number) => Math.abs(termMoment(term) - fullTerm(term)) * DAY_SECONDS;
    // 37 and 24 have no common factor, so the sweep reaches all 24 kinds of term. Rounding to
    // whole seconds alone accounts for up to 0.5 s.
    for (let term = 24 * 1600; term < 24 * 2401; term += 37) {
      expect(off(term), `term ${term}`).toBeLessThan(0.51);
    }
    for (const year of [1, 500, 1000, 1599, 2401, 3000, 4000, 4200]) {
      for (let term = 24 * year; term < 24 * year + 24; term += 5) {
        expect(off(term), `term ${term}`).toBeLessThan(60);
      }
    }
  });
});

describe('new moons', () => {
  it.each([
    '1914-11-18',
    '1916-2-4',
    '1920-11-11',
    '1954-2-3',
    '1955-2-22',
    '1999-1-17',
    '2012-8-17',
    '2018-11-8',
    '2027-2-6',
    '2030-2-3',
    '2057-9-29',
    '2070-3-12',
  ])('one falls on %s, minutes from midnight', (expected) => {
    const [year = 0, month = 0, day = 0] = expected.split('-').map(Number);
    const near = Date.UTC(year, month - 1, day) / 86_400_000 - 10957;
    // Five days of slack select the intended new moon even if its computed day is late, so an
    // error shows as a wrong date, not as another moon.
    const moon = newMoonBefore(near + 5);
    expect(dayText(newMoonDay(moon))).toBe(expected);
    expect(dayText(fullNewMoon(moon))).toBe(expected);
  });

  it('fall on the day of the full theory', () => {
    // These stay inside the table, and 101 is no multiple of 3, so all three places packed into a
    // digit are read.
    for (let moon = -4900; moon < 4900; moon += 101) {
      expect(newMoonDay(moon), `new moon ${moon}`).toBe(Math.floor(fullNewMoon(moon) + 0.5));
    }
  });
});
