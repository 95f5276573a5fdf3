// The full theories behind the generated tables: VSOP87 for the sun, ELP/MPP02 for the moon,
// IAU 1980 nutation and the observed difference between dynamical and universal time.
// Far too slow for the application; used to generate its tables and to test them.
import { deltat, elp, nutation, planetposition, solar } from 'astronomia';
import elpMppDeFull from 'astronomia/data/elpMppDeFull';
import vsop87Dearth from 'astronomia/data/vsop87Dearth';

export const J2000 = 2451545;
const DAY_SECONDS = 86400;
const TAU = 2 * Math.PI;
const MOON_LIGHT_TIME = 1.28 / DAY_SECONDS;

const earth = new planetposition.Planet(vsop87Dearth);
const moon = new elp.Moon(elpMppDeFull);

/**
 * ΔT in seconds. Observations and their short prediction end in 2032; from there the curve runs
 * smoothly, in value and slope, into the long-term parabola at 2150.
 * @param {number} year decimal year
 */
export function deltaT(year) {
  const from = 2031.9;
  const to = 2150;
  if (year < from || year > to) return deltat.deltaT(year);
  const span = to - from;
  const x = (year - from) / span;
  const rest = 1 - x;
  const slopeFrom = 0.35 * span;
  const slopeTo = ((2 * 32 * (to - 1820)) / 10000) * span;
  return (
    (1 + 2 * x) * rest * rest * deltat.deltaT(from) +
    x * rest * rest * slopeFrom +
    x * x * (3 - 2 * x) * (32 * ((to - 1820) / 100) ** 2 - 20) -
    x * x * rest * slopeTo
  );
}

/** @param {number} day dynamical days from J2000 @returns {number} days from J2000 on the clock of UT+8 */
export function toChinaTime(day) {
  return day - deltaT(2000 + day / 365.2425) / DAY_SECONDS + 8 / 24;
}

/** @param {number} angle @returns {number} the same angle in (−π, π] */
function centred(angle) {
  return angle - TAU * Math.round(angle / TAU);
}

/** Apparent longitude of the sun. @param {number} day dynamical days from J2000 */
export function sunLongitude(day) {
  return solar.apparentVSOP87(earth, J2000 + day).lon;
}

/**
 * The moment of a solar term, in days from J2000 on the clock of UT+8.
 * @param {number} longitude of the sun, in degrees
 * @param {number} near dynamical days from J2000, a few days off at most
 */
export function termMoment(longitude, near) {
  const wanted = (longitude * Math.PI) / 180;
  let day = near;
  for (let step = 1; Math.abs(step) > 1e-7;) {
    const anomaly = ((day - 3) / 365.2596) * TAU;
    const speed = (TAU / 365.2422) * (1 + 0.0334 * Math.cos(anomaly));
    step = centred(wanted - sunLongitude(day)) / speed;
    day += step;
  }
  return toChinaTime(day);
}

/**
 * The moment of a new moon, in days from J2000 on the clock of UT+8.
 * @param {number} near dynamical days from J2000, a few days off at most
 */
export function newMoonMoment(near) {
  let day = near;
  let speed = TAU / 29.530588;
  let last;
  for (let step = 1; Math.abs(step) > 1e-6;) {
    const sun = sunLongitude(day) - nutation.nutation(J2000 + day)[0];
    const elongation = centred(moon.position(J2000 + day - MOON_LIGHT_TIME).lon - sun);
    if (last) speed = (elongation - last.elongation) / (day - last.day);
    last = { day, elongation };
    step = -elongation / speed;
    day += step;
  }
  return toChinaTime(day);
}
