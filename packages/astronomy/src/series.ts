import { deltaT } from './deltaT';
import { MOON_SERIES, SUN_SERIES } from './tables.generated';

/**
 * Shortened theories of the sun and the moon for the centuries outside the tables. They are about
 * ten seconds off the full ones. Longitudes are in radians and keep growing past a full turn, so
 * that the number of a term or a new moon identifies it. Days count from J2000.
 */

const TAU = 2 * Math.PI;
const CENTURY = 36525;
const ARC_SECOND = Math.PI / 648000;
const YEAR = 365.2422;
const MONTH = 29.530588861;
const FIRST_NEW_MOON = 5.6;
const KEPT_RESULTS = 10_000;

/** Powers of the time by which the terms of a series grow. */
const powersOf = (time: number) => [1, time, time ** 2, time ** 3, time ** 4, time ** 5];

function sunLongitude(day: number): number {
  const time = day / (10 * CENTURY);
  const powers = powersOf(time);
  let longitude = Math.PI;
  for (const term of SUN_SERIES) {
    longitude += (powers[term[0]] ?? 0) * term[1] * Math.cos(term[2] + term[3] * time);
  }
  return longitude;
}

/** Nutation in longitude, its four largest terms. */
function nutation(day: number): number {
  const time = day / CENTURY;
  const node = 2.182439 - 33.757045 * time;
  const sun = 4.895063 + 628.331967 * time;
  const moon = 3.810344 + 8399.709113 * time;
  return (
    ARC_SECOND *
    (-17.2 * Math.sin(node) -
      1.32 * Math.sin(2 * sun) -
      0.23 * Math.sin(2 * moon) +
      0.21 * Math.sin(2 * node))
  );
}

/** Light takes 8 minutes from the sun: a little more or less with the distance. */
function aberration(day: number): number {
  return -20.4898 * ARC_SECOND * (1 + 0.0167 * Math.cos(((day - 3) / 365.2596) * TAU));
}

function moonLongitude(day: number): number {
  const time = day / CENTURY;
  const powers = powersOf(time);
  let longitude = 0;
  for (const term of MOON_SERIES) {
    const angle = term[2] + (term[3] + (term[4] + term[5] * time) * time) * time;
    longitude += (powers[term[0]] ?? 0) * term[1] * Math.sin(angle);
  }
  const precession = (5028.79695 + (1.112 + 0.000077 * time) * time) * time;
  const mean = 3.81034409083 + (8399.68473007 + (-3.318952e-5 + 3.11e-8 * time) * time) * time;
  return mean + (longitude + precession) * ARC_SECOND;
}

/** The day near `day` on which the angle `error` is zero; it grows at about `speed`. */
function solve(day: number, speed: number, error: (day: number) => number): number {
  let value = error(day);
  for (let round = 0; round < 12; round++) {
    const step = -value / speed;
    day += step;
    if (Math.abs(step) < 1e-4) break;
    const next = error(day);
    speed = (next - value) / step;
    value = next;
  }
  return day;
}

/** From dynamical time to the clock of UT+8. */
function toChinaTime(day: number): number {
  return day - deltaT(2000 + day / 365.2425) / 86400 + 8 / 24;
}

/** Caches the results, because neighbouring years ask for the same terms and new moons. */
function kept(compute: (index: number) => number): (index: number) => number {
  const results = new Map<number, number>();
  return (index) => {
    let result = results.get(index);
    if (result === undefined) {
      if (results.size >= KEPT_RESULTS) results.clear();
      result = compute(index);
      results.set(index, result);
    }
    return result;
  };
}

export const seriesTermMoment = kept((term) => {
  const steps = term - 24 * 2000;
  const wanted = 1.5 * Math.PI + (steps * TAU) / 24;
  const near = (steps * YEAR) / 24 - 9.3;
  return toChinaTime(
    solve(near, TAU / YEAR, (day) => sunLongitude(day) + aberration(day) + nutation(day) - wanted),
  );
});

export const seriesNewMoonMoment = kept((moon) => {
  const wanted = moon * TAU;
  return toChinaTime(
    solve(
      FIRST_NEW_MOON + moon * MONTH,
      TAU / MONTH,
      (day) => moonLongitude(day) - sunLongitude(day) - aberration(day) - wanted,
    ),
  );
});
