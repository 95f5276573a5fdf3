/*
 * Times the calendar on births scattered over a century: one cold call, then medians of
 * conversion, eight characters with luck cycles, and the search back from four pillars. The tests
 * share the prepared births, which are built before any clock starts.
 */
import { test } from 'vitest';
import { figure, medianMs } from '../../../scripts/bench/figure';
import { Solar } from '../src';

const DAYS = 36525;

/**
 * Days in mixed order over a century. None repeats, because the step and `DAYS` have no common
 * factor.
 */
const dayOf = (run: number) => (run * 15_013) % DAYS;

const births = Array.from({ length: 4000 }, (_, run) =>
  new Solar(1920, 1, 1, run % 24, 17).next(dayOf(run)),
);
const birth = (run: number) => births[run % births.length] as Solar;

/**
 * Adding up the list lengths makes the call ask every luck period for its years.
 */
function wholeCycle(solar: Solar, sect: number): number {
  const luck = solar.getLunar().getEightChar(sect).getYun(1, 2);
  return luck.getDaYunList().reduce((sum, daYun) => sum + daYun.getLiuNianList().length, 0);
}

// The first test of the file: nothing has been computed yet.
test('first call', () => {
  const start = performance.now();
  wholeCycle(new Solar(1988, 5, 20, 23, 30), 2);
  figure(
    'calendar, first eight characters and luck cycle, cold',
    performance.now() - start,
    'ms',
    30,
  );
});

test('solar to lunar', () => {
  const intl = new Intl.DateTimeFormat('en-u-ca-chinese', { timeZone: 'UTC' });
  const batch = 100;
  const dates = births.map((s) => Date.UTC(s.year, s.month - 1, s.day));
  const perDate = (convert: (i: number) => unknown) =>
    medianMs(200, (run) => {
      // One conversion is too short to time, so a run takes a hundred: run 3 converts 300 to 399,
      // and the indexes wrap around the births.
      for (let i = run * batch; i < (run + 1) * batch; i++) convert(i);
    }) / batch;
  const reference = perDate((i) => intl.formatToParts(dates[i % dates.length]));
  const own = perDate((i) => birth(i).getLunar());
  // The bound is a twentieth of the time Intl took on the same machine: 0.02 ms there allows 1 µs
  // here.
  figure('solar to lunar', own * 1000, 'µs', (reference * 1000) / 20);
  figure("solar to lunar, times faster than Intl's Chinese calendar", reference / own, '×');
});

test('eight characters', () => {
  const median = medianMs(1000, (run) => wholeCycle(birth(run), (run % 2) + 1));
  figure('eight characters with ten luck periods and their years', median, 'ms', 1);
});

test('search by four pillars', () => {
  const median = medianMs(200, (run) => {
    // Pillars taken from a real birth give the search a date to find; working them out is part of
    // the measured time.
    const eightChar = birth(run).getLunar().getEightChar(2);
    return Solar.fromBaZi(
      eightChar.getYear(),
      eightChar.getMonth(),
      eightChar.getDay(),
      eightChar.getTime(),
    );
  });
  figure('Solar.fromBaZi', median, 'ms', 10);
});
