/*
 * Checks the search from four pillars back to dates, mostly by round trip: a known moment is
 * turned into pillars, and the search must lead back to it. `Solar.fromBaZi` counts its cycles
 * back from the current date, so the tests whose result depends on that set the clock with `today`
 * first, and `afterEach` restores it. `parseEightChar` is given a range of years instead.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { parseEightChar, Solar } from './index';

const pillarsOf = (solar: Solar, sect: number) => {
  const eightChar = solar.getLunar().getEightChar(sect);
  return [
    eightChar.getYear(),
    eightChar.getMonth(),
    eightChar.getDay(),
    eightChar.getTime(),
  ] as const;
};
const texts = (found: Solar[]) => found.map((solar) => solar.toYmdHms());

describe('searching dates by their four pillars', () => {
  afterEach(() => {
    vi.useRealTimers();
  });

  // Fakes `Date` alone and leaves other timers running. 04:00 UTC is noon in UT+8, so the local
  // date there is the one given.
  const today = (text: string) => {
    vi.useFakeTimers({ toFake: ['Date'] });
    vi.setSystemTime(new Date(`${text}T04:00:00Z`));
  };

  it('lists the matches of each cycle, newest first, all with the same pillars', () => {
    today('2026-06-01');
    const pillars = pillarsOf(new Solar(1988, 2, 15, 22), 2);
    const found = Solar.fromBaZi(...pillars, 2, 1600);
    expect(texts(found)[0]).toBe('1988-02-15 22:00:00');
    expect(found.length).toBeGreaterThan(1);
    for (const solar of found) expect(pillarsOf(solar, 2)).toEqual(pillars);
    // The texts are padded with zeros, so sorting them as strings sorts them by time.
    expect(texts(found)).toEqual(texts(found).sort().reverse());
  });

  it('gives 00:00 before 23:00 for a 子 hour, by the sect', () => {
    today('2026-06-01');
    // Under sect 1, 23:00 on 6 January already has the day pillar of the 7th, so both moments
    // share these pillars. Under sect 2 it keeps its own day, and only midnight is left.
    const early = pillarsOf(new Solar(2000, 1, 7, 0), 1);
    expect(texts(Solar.fromBaZi(...early, 1, 1950))).toEqual([
      '2000-01-07 00:00:00',
      '2000-01-06 23:00:00',
    ]);
    expect(texts(Solar.fromBaZi(...early, 2, 1950))).toEqual(['2000-01-07 00:00:00']);
    const late = pillarsOf(new Solar(2000, 1, 7, 23), 2);
    expect(texts(Solar.fromBaZi(...late, 2, 1950))).toEqual(['2000-01-07 23:00:00']);
  });

  it.each([
    ['between the lunar new year and a later 立春', '2025-02-01', new Solar(2024, 5, 5, 10)],
    ['between 立春 and a later lunar new year', '2024-02-07', new Solar(2024, 2, 5, 10)],
    ['of last year', '2025-06-01', new Solar(2024, 11, 5, 10)],
    ['in the hour of 立春, before it', '2025-06-01', new Solar(2024, 2, 4, 16)],
    ['in the hour of 立春, after it', '2025-06-01', new Solar(2024, 2, 4, 16, 59)],
  ])('finds a recent birth %s', (_, day, birth) => {
    // The day decides where the newest cycle starts. On 2025-02-01 the lunar year is already 2025
    // but the year pillar is still that of 2024, so a birth in May 2024 is lost if the two are
    // mixed up.
    today(day);
    expect(texts(Solar.fromBaZi(...pillarsOf(birth, 2), 2))[0]).toBe(birth.toYmdHms());
  });

  it('finds nothing for what is no pillar', () => {
    // 甲 never pairs with 丑 in the sixty-cycle, and `?` is no branch.
    expect(Solar.fromBaZi('甲丑', '丙子', '戊午', '戊午')).toEqual([]);
    expect(Solar.fromBaZi('己卯', '丙子', '戊午', '戊?')).toEqual([]);
  });

  const search = (solar: Solar, starYear: number, endYear: number) => {
    const [year, month, day, time] = pillarsOf(solar, 2).map((pair) => pair.split(''));
    return parseEightChar({
      yearGan: year?.[0] ?? '',
      yearZhi: year?.[1] ?? '',
      monthGan: month?.[0] ?? '',
      monthZhi: month?.[1] ?? '',
      dayGan: day?.[0] ?? '',
      dayZhi: day?.[1] ?? '',
      hourGan: time?.[0] ?? '',
      hourZhi: time?.[1] ?? '',
      starYear,
      endYear,
    });
  };

  // 立春 2024 falls at 16:27, within the 申 hour: both sides of it have pillars of their own.
  it.each([
    new Solar(2024, 2, 4, 15, 0),
    new Solar(2024, 2, 4, 16, 59),
    new Solar(1999, 12, 31, 23, 30),
    new Solar(1950, 1, 1, 0, 10),
  ])('finds %s again within its years', (solar) => {
    const found = search(solar, solar.year, solar.year + 59);
    // The search tries only set clock times within a double hour, so the minute of the birth need
    // not come back; date and pillars must.
    expect(found.toYmd()).toBe(solar.toYmd());
    expect(pillarsOf(found, 2)).toEqual(pillarsOf(solar, 2));
  });

  it('refuses pillars that the years do not have', () => {
    // 2024 is a 甲辰 year and the one before it is 1964, so 1970 to 1990 holds none.
    expect(() => search(new Solar(2024, 5, 5, 10), 1970, 1990)).toThrow('八字日期不在指定范围内');
  });
});
