/*
 * Exercises dates, whose calendar jumps from 4 to 15 October 1582, and the search for solar terms
 * around a date. The tables feed short texts through one parser and compare the formatted result,
 * so a failing row shows both dates in readable form. The second suite shares one map of terms,
 * taken from a single morning in February 2024.
 */
import { describe, expect, it } from 'vitest';
import { JieQi, Solar, SolarMonth } from './index';

const at = (text: string) => {
  // Parts left out of the text become 0, so a bare date means midnight. A minus sign counts as a
  // separator, which rules out negative years.
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0] = text
    .split(/[- :]/)
    .map(Number);
  return new Solar(year, month, day, hour, minute, second);
};

describe('Solar', () => {
  it.each([
    [[1582, 10, 10], 'wrong solar year 1582 month 10 day 10'],
    [[2024, 13, 1], 'wrong month 13'],
    [[2024, 1, 32], 'wrong day 32'],
    [[2024, 1, 1, 24], 'wrong hour 24'],
    [[2024, 1, 1, 0, 60], 'wrong minute 60'],
    [[2024, 1, 1, 0, 0, -1], 'wrong second -1'],
    [[2024, Number.NaN, 1], 'wrong month NaN'],
  ])('refuses %j', (fields, message) => {
    // The time parts get no default here, so a missing one reaches the constructor as undefined
    // and its own default applies.
    const [year = 0, month = 0, day = 0, hour, minute, second] = fields;
    expect(() => new Solar(year, month, day, hour, minute, second)).toThrow(new Error(message));
  });

  it('accepts a day beyond its month and counts it into the next', () => {
    // February 2023 has 28 days, so day 30 lies two days past its end and counts as 2 March. The
    // fields keep 30 until the lunar conversion normalises them.
    const day = new Solar(2023, 2, 30);
    expect(day.toYmd()).toBe('2023-02-30');
    expect(day.subtract(new Solar(2023, 3, 2))).toBe(0);
    expect(day.getLunar().solar.toYmd()).toBe('2023-03-02');
  });

  // Julian days begin at noon, so a whole number reads 12:00 and a half reads midnight. Fractions
  // go to the nearest second: 0.4 s before midnight becomes 00:00:00, 0.6 s before it 23:59:59.
  it.each([
    [2451545, '2000-01-01 12:00:00'],
    [2299160.5, '1582-10-15 00:00:00'],
    [2299159.5, '1582-10-04 00:00:00'],
    [2460676.5 - 0.4 / 86400, '2025-01-01 00:00:00'],
    [2460676.5 - 0.6 / 86400, '2024-12-31 23:59:59'],
    [1721057.5, '0000-01-01 00:00:00'],
  ])('reads Julian day %d', (julianDay, expected) => {
    const solar = Solar.fromJulianDay(julianDay);
    expect(solar.toYmdHms()).toBe(expected);
    // Four digits allow a difference of 0.00005 days, about 4.3 seconds, which covers the rounding
    // to whole seconds.
    expect(solar.getJulianDay()).toBeCloseTo(julianDay, 4);
  });

  // Day steps skip the missing dates: five days from 30 September are 1, 2, 3, 4 and 15 October.
  // Year and month steps that land in the gap move ten days on, so the 10th becomes the 20th; a
  // day beyond the month's end is cut to its last day.
  it.each<[string, (solar: Solar) => Solar, string]>([
    ['1582-10-04', (s) => s.next(1), '1582-10-15'],
    ['1582-10-15', (s) => s.next(-1), '1582-10-04'],
    ['1582-09-30', (s) => s.next(5), '1582-10-15'],
    ['1582-11-01', (s) => s.next(-1), '1582-10-31'],
    ['1500-02-28', (s) => s.next(1), '1500-02-29'],
    ['1581-10-10', (s) => s.nextYear(1), '1582-10-20'],
    ['1582-09-05', (s) => s.nextMonth(1), '1582-10-15'],
    ['1582-08-31', (s) => s.nextMonth(2), '1582-10-31'],
    ['1582-10-04 23:00', (s) => s.nextHour(2), '1582-10-15 01:00'],
    ['2024-02-29', (s) => s.nextYear(1), '2025-02-28'],
    ['2024-01-31', (s) => s.nextMonth(1), '2024-02-29'],
    ['2024-01-31', (s) => s.nextMonth(-14), '2022-11-30'],
    ['2024-03-01 00:30', (s) => s.nextHour(-1), '2024-02-29 23:30'],
    ['2024-03-01 00:30', (s) => s.nextHour(25), '2024-03-02 01:30'],
    ['2024-03-01 00:00', (s) => s.nextHour(-24), '2024-02-29 00:00'],
    ['2024-03-01 00:00', (s) => s.nextHour(-25), '2024-02-28 23:00'],
  ])('steps from %s', (from, step, to) => {
    expect(step(at(from)).toYmdHms()).toBe(at(to).toYmdHms());
  });

  it('compares moments with and without seconds', () => {
    const early = at('2024-03-01 10:00:00');
    const late = at('2024-03-01 10:00:01');
    // The two moments differ by one second. Only isBefore sees it; the other two answer as for the
    // same minute.
    expect([early.isBefore(late), late.isAfter(early), late.isEqual(early)]).toEqual([
      true,
      false,
      true,
    ]);
    expect(early.isBefore(early)).toBe(false);
    // Seconds are dropped before subtracting: 23:50 to 00:10 is 20 minutes, though only 19 full
    // minutes have passed.
    expect(at('2024-03-02 00:10').subtractMinute(at('2024-03-01 23:50:59'))).toBe(20);
  });

  it('writes its text forms', () => {
    const solar = at('2024-03-05 07:08:09');
    expect([
      solar.toYmdHms(),
      solar.toYmdDesc(),
      solar.toYyyyMmDdHhMmSs(),
      solar.toMmDd(),
      solar.solatFormat(),
      new Solar(987, 3, 5).toString(),
    ]).toEqual([
      '2024-03-05 07:08:09',
      '2024年03月05日',
      '2024-3-5 7:8:9',
      '3/5',
      '2024/3/5 7:8',
      '987-03-05 00:00:00',
    ]);
  });

  it('drops the milliseconds, also in the Date that it is given', () => {
    const reading = new Date(1988, 6, 1, 12, 30, 15, 999);
    expect(Solar.fromDate(reading).toYmdHms()).toBe('1988-07-01 12:30:15');
    // The caller's own Date is changed by the conversion, so code that still needs its
    // milliseconds must read them first.
    expect(reading.getMilliseconds()).toBe(0);
  });

  it('steps months back over the year', () => {
    expect(new SolarMonth(2024, 1).next(-13)).toEqual(new SolarMonth(2022, 12));
  });
});

describe('JieQi', () => {
  // 立春 2024 falls on 02-04 at 16:27.
  const day = at('2024-02-04 10:00');
  const terms = day.getLunar().getJieqi();

  it.each([
    ['the next 节', true, JieQi.JIE, false, '立春'],
    ['the 节 before', false, JieQi.JIE, false, '小寒'],
    ['the term of the whole day', false, undefined, true, '立春'],
    ['the next term of a name', true, ['冬至'], false, '冬至'],
    ['a term beyond the map', false, ['清明'], false, undefined],
  ])('finds %s', (_, forward, names, wholeDay, expected) => {
    // At 10:00 立春 is still ahead, so looking back gives 小寒; with whole days it already counts as
    // reached.
    expect(JieQi.getNearJieQi(forward, names, wholeDay, day, terms)?.getName()).toBe(expected);
  });

  it('finds a term at its exact second in both directions', () => {
    const moment = terms.get('立春') ?? day;
    // toBe compares identity: a term at exactly the given second is found both ways, as the same
    // object that the map holds.
    expect(JieQi.getNextJie(false, moment, terms)?.getSolar()).toBe(moment);
    expect(JieQi.getPrevJie(false, moment, terms)?.getSolar()).toBe(moment);
  });

  it('marks 节 and 中气 when named', () => {
    const term = new JieQi('', day);
    term.setName('立春');
    expect([term.isJie(), term.isQi()]).toEqual([true, false]);
  });
});
