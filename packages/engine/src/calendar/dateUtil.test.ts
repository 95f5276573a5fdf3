/*
 * Checks true solar time and the small date text helpers against fixed expected values, with the
 * edges of their input: longitudes out of range, texts without a time, and the last days of a
 * sign.
 */
import { describe, expect, it } from 'vitest';
import {
  formatEightChar,
  formatToDateDesc,
  getAge,
  getConstellation,
  getShengxiaoChar,
  LocalDateUtil,
  parseDateTime,
  Solar,
} from './index';

describe('true solar time', () => {
  it.each([
    [new Solar(2023, 11, 1, 12), 120, '2023-11-1 12:16:25'],
    [new Solar(2023, 2, 11, 12), 116.4, '2023-2-11 11:31:0'],
    [new Solar(2024, 1, 1, 0, 10), 116.4, '2023-12-31 23:51:55'],
    // China's summer time began that night at 02:00, so its clocks never showed 02:30.
    [new Solar(1986, 5, 4, 2, 30), 120, '1986-5-4 2:33:21'],
  ])('of %s at %d°', (clock, longitude, expected) => {
    const { year, month, day, hour, minute, second } = LocalDateUtil.calculateTrueSolarTime(
      clock,
      longitude,
    );
    // The parts are joined without padding, so `11:31:0` means second 0.
    expect(`${year}-${month}-${day} ${hour}:${minute}:${second}`).toBe(expected);
  });

  it('takes longitudes up to 180° and refuses the rest by name', () => {
    const clock = new Solar(2024, 6, 1, 12);
    const format = (longitude: number) =>
      LocalDateUtil.formatTrueSolarTime(LocalDateUtil.calculateTrueSolarTime(clock, longitude));
    // Clock time belongs to 120°, and a degree is four minutes. −180° lies 300° west, 20 hours
    // back to 16:00 the day before; 180° lies 60° east, 4 hours on. The other two minutes are the
    // equation of time.
    expect(format(-180)).toBe('2024-05-31 16:02');
    expect(format(180)).toBe('2024-06-01 16:02');
    for (const longitude of [180.5, -181, Number.NaN, Number.POSITIVE_INFINITY]) {
      expect(() => format(longitude)).toThrow(`经度越界：${longitude}（`);
    }
  });
});

describe('date texts', () => {
  it('reads a date text', () => {
    expect(parseDateTime('2024-01-05 13:45:59')).toEqual({
      year: 2024,
      month: 1,
      day: 5,
      hours: 13,
      minutes: 45,
      seconds: 0,
    });
    expect(parseDateTime('2024-01-05')).toBeUndefined();
    // A text without a time can't be parsed and gives 0, while a year still to come is raised to
    // 1.
    expect([getAge('2024-01-05'), getAge('9999-01-01 00:00')]).toEqual([0, 1]);
  });

  it('writes a date text out', () => {
    expect(formatToDateDesc('生于 2024-01-05 03:45:00。')).toBe('生于 2024年01月05日 03时。');
  });

  it.each([
    [1, 1, '摩羯座'],
    [1, 20, '水瓶座'],
    [6, 21, '双子座'],
    [12, 21, '射手座'],
    [12, 22, '摩羯座'],
  ])('gives the sign of %d/%d', (month, day, sign) => {
    // The bounds are the last days of each sign, so 21 June is still 双子座. 22 December lies past
    // the last entry and falls back to 摩羯座.
    expect(getConstellation(month, day)).toBe(sign);
  });

  it('gives the animal of a year and splits eight characters', () => {
    // The index is the year less 4, modulo 12: 2024 gives 4, and −1 gives −5, which wraps to 7.
    expect([2024, 1900, -1].map(getShengxiaoChar)).toEqual(['龙', '鼠', '羊']);
    expect(formatEightChar('甲子乙丑丙寅丁卯')).toEqual({ top: '甲子乙丑', bottom: '丙寅丁卯' });
    expect(formatEightChar('甲子乙丑丙寅丁')).toEqual({ top: '甲子乙丑丙寅丁', bottom: '' });
  });
});
