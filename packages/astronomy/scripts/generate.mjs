// Writes src/tables.generated.ts from the full theories. Takes some minutes:
//   node packages/astronomy/scripts/generate.mjs
import { writeFileSync } from 'node:fs';
import elpMppDeFull from 'astronomia/data/elpMppDeFull';
import vsop87Dearth from 'astronomia/data/vsop87Dearth';
import { newMoonMoment, termMoment } from './theory.mjs';

const FIRST_YEAR = 1600;
const LAST_YEAR = 2400;
const TERMS = 24;
const DAY_SECONDS = 86400;
/**
 * A digit d is the character with the code 35 + d. None of these 57 needs an escape in double
 * quotes.
 */
const FIRST_DIGIT = 35;
const DIGITS = 57;
const MONTH = 29.530588861;

const digit = (value) => String.fromCharCode(FIRST_DIGIT + value);

/** Least squares fit of a + b·x + c·x². */
function parabola(points) {
  const sums = [0, 0, 0, 0, 0];
  const right = [0, 0, 0];
  for (const [x, y] of points) {
    for (let power = 0; power < 5; power++) sums[power] += x ** power;
    for (let power = 0; power < 3; power++) right[power] += y * x ** power;
  }
  const rows = [0, 1, 2].map((i) => [sums[i], sums[i + 1], sums[i + 2], right[i]]);
  for (let i = 0; i < 3; i++) {
    for (let j = 0; j < 3; j++) {
      if (i === j) continue;
      const factor = rows[j][i] / rows[i][i];
      for (let k = i; k < 4; k++) rows[j][k] -= factor * rows[i][k];
    }
  }
  return rows.map((row, i) => Number((row[3] / row[i]).toPrecision(15)));
}

function terms() {
  const fits = [];
  const residuals = [];
  for (let term = 0; term < TERMS; term++) {
    const points = [];
    let near = (FIRST_YEAR - 2000) * 365.2424 - 9.3 + term * 15.2184;
    for (let year = FIRST_YEAR; year <= LAST_YEAR; year++) {
      const moment = termMoment(270 + 15 * term, near);
      points.push([year - 2000, moment]);
      near = moment + 365.2424;
    }
    const [a, b, c] = parabola(points);
    fits.push([a, b, c]);
    residuals.push(
      points.map(
        ([x, moment]) =>
          Math.round(moment * DAY_SECONDS) - Math.round((a + (b + c * x) * x) * DAY_SECONDS),
      ),
    );
  }
  const lowest = Math.min(...residuals.flat());
  const highest = Math.max(...residuals.flat());
  console.log(`terms: ${lowest} to ${highest} seconds from the fit`);
  if (highest - lowest >= DIGITS * DIGITS) throw new Error('a residual does not fit two digits');
  let text = '';
  for (let year = 0; year <= LAST_YEAR - FIRST_YEAR; year++) {
    for (let term = 0; term < TERMS; term++) {
      const value = residuals[term][year] - lowest;
      text += digit(Math.floor(value / DIGITS)) + digit(value % DIGITS);
    }
  }
  return { fits, lowest, text };
}

function newMoons() {
  const first = Math.ceil(((FIRST_YEAR - 2000) * 365.2425) / MONTH);
  const count = Math.floor(((LAST_YEAR - FIRST_YEAR + 1) * 365.2425) / MONTH / 3) * 3;
  const points = [];
  let near = 5.6 + first * MONTH;
  for (let moon = first; moon < first + count; moon++) {
    const moment = newMoonMoment(near);
    const midnight = Math.abs(moment + 0.5 - Math.round(moment + 0.5)) * DAY_SECONDS;
    if (midnight < 20) {
      console.log(
        `new moon ${moon}: ${midnight.toFixed(1)} s from midnight, day ${moment.toFixed(5)}`,
      );
    }
    points.push([moon, moment]);
    near = moment + MONTH;
  }
  const fit = parabola(points);
  const [a, b, c] = fit;
  let text = '';
  for (let i = 0; i < count; i += 3) {
    const steps = points.slice(i, i + 3).map(([moon, moment]) => {
      const step = Math.floor(moment + 0.5) - Math.floor(a + (b + c * moon) * moon + 0.5);
      if (Math.abs(step) > 1) throw new Error('a new moon is more than a day from the fit');
      return step + 1;
    });
    text += digit(steps[0] * 9 + steps[1] * 3 + steps[2]);
  }
  return { fit, first, text };
}

/** [power, amplitude, phase, speed, …] of every term that matters within twenty centuries. */
function shortened(series, reach, least, precision) {
  const rows = [];
  for (const [power, terms] of Object.entries(series)) {
    for (const [amplitude, ...angle] of terms) {
      if (Math.abs(amplitude) * reach ** Number(power) < least) continue;
      rows.push([Number(power), amplitude, ...angle].map((n) => Number(n.toPrecision(precision))));
    }
  }
  return rows;
}

const list = (rows) => `[\n${rows.map((row) => `  [${row.join(', ')}],\n`).join('')}]`;

const term = terms();
const moon = newMoons();
const sunSeries = shortened(vsop87Dearth.L, 2, 5e-7, 12);
const moonSeries = shortened(elpMppDeFull.L, 20, 1, 12).map((row) => row.slice(0, 6));

writeFileSync(
  new URL('../src/tables.generated.ts', import.meta.url),
  `// Written by scripts/generate.mjs from VSOP87 and ELP/MPP02. Do not edit.

/** First and last year whose 24 terms, from the winter solstice before it, are in the table. */
export const FIRST_YEAR = ${FIRST_YEAR};
export const LAST_YEAR = ${LAST_YEAR};

/** Day of each term as a + b·x + c·x², x in years from 2000. */
export const TERM_FIT: readonly (readonly [number, number, number])[] = ${list(term.fits)};

/** Two digits per term: seconds from the fit, less TERM_LEAST. */
export const TERM_LEAST = ${term.lowest};
export const TERM_SECONDS =
  "${term.text}";

/** Day of each new moon as a + b·x + c·x², x in new moons from January 2000. */
export const MOON_FIT: readonly [number, number, number] = [${moon.fit.join(', ')}];

/** One digit per three new moons; each is −1, 0 or 1 day from the fit. */
export const FIRST_MOON = ${moon.first};
export const MOON_DAYS =
  "${moon.text}";

/** Longitude of the earth: power of time, amplitude, phase, speed; time in thousands of years. */
export const SUN_SERIES: readonly (readonly [number, number, number, number])[] = ${list(sunSeries)};

/** Longitude of the moon: power of time, amplitude in seconds of arc, phase and speeds; centuries. */
export const MOON_SERIES: readonly (readonly [
  number,
  number,
  number,
  number,
  number,
  number,
])[] = ${list(moonSeries)};
`,
);
