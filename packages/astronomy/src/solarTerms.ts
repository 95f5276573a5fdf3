import { seriesTermMoment } from './series';
import { FIRST_YEAR, LAST_YEAR, TERM_FIT, TERM_LEAST, TERM_SECONDS } from './tables.generated';
import { digitAt, DIGITS, fitted } from './tableDigits';

const DAY_SECONDS = 86400;

/**
 * The moment of a solar term (节气), in days from J2000 on the clock of UT+8, to the whole second.
 * Terms are numbered: 24 × Y is the winter solstice before the year Y, and each further 15° of the
 * sun adds one.
 */
export function termMoment(term: number): number {
  const year = Math.floor(term / 24);
  if (year < FIRST_YEAR || year > LAST_YEAR) {
    return Math.round(seriesTermMoment(term) * DAY_SECONDS) / DAY_SECONDS;
  }
  const position = (term - FIRST_YEAR * 24) * 2;
  const seconds =
    digitAt(TERM_SECONDS, position) * DIGITS + digitAt(TERM_SECONDS, position + 1) + TERM_LEAST;
  const fit = fitted(TERM_FIT[term - year * 24], year - 2000);
  return (Math.round(fit * DAY_SECONDS) + seconds) / DAY_SECONDS;
}
