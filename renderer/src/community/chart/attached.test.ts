/*
 * Checks how attached births and boards are read, above all that unusable input gives null instead
 * of an exception.
 */
import type { FateInfo } from '@vondrel/bridge';
import { buildLiuYaoChart } from '@vondrel/liuyao';
import { afterEach, expect, test, vi } from 'vitest';
import { personOfFate, readSnapshot } from './attached';

/**
 * The two dates differ on purpose: only the lunar one has a time, and their months are 7 and 6, so
 * a mix-up would show.
 */
const FATE: FateInfo = {
  fateName: '',
  gender: 1,
  dateType: 0,
  leapMonth: 0,
  solarDate: '1990-07-06',
  lunarDate: '1990-06-15 08:30',
  eightChar: '',
  remark: '',
};

test('reads the birth attached to a topic', () => {
  // Without a time, hour and minute become 0; the empty `fateName` becomes '命盘'.
  const day = { year: 1990, month: 7, day: 6, hour: 0, minute: 0 };
  const solar = { ...day, name: '命盘', gender: 'male', dateType: 'solar', isLeap: false };
  expect(personOfFate(FATE)).toEqual(solar);
  expect(personOfFate({ ...FATE, dateType: 1, leapMonth: 1, gender: 0 })).toMatchObject({
    gender: 'female',
    dateType: 'lunar',
    isLeap: true,
    month: 6,
    hour: 8,
    minute: 30,
  });
});

// In turn: no date, no month, month zero, text without numbers, and a year that isn't a number.
test.each(['', '1990', '1990-00-06', '公历', 'x-1-2'])('reads no birth from %j', (solarDate) => {
  expect(personOfFate({ ...FATE, solarDate })).toBeNull();
});

afterEach(() => void vi.restoreAllMocks());
test('ignores a board that cannot be drawn', () => {
  const complaints = vi.spyOn(console, 'error').mockImplementation(() => {});
  const chart = buildLiuYaoChart({ askTime: '2024-02-10 10:30', method: 'TIME' });
  expect(readSnapshot('LIUYAO', JSON.stringify(chart))?.kind).toBe('LIUYAO');
  // Broken JSON, then valid JSON without a usable board.
  const unreadable = ['{', 'null', '{}', '{"palaces":[]}', '{"palaces":[null]}'];
  const read = unreadable.flatMap((json) => [
    readSnapshot('LIUYAO', json),
    readSnapshot('QIMEN', json),
  ]);
  expect(new Set(read)).toEqual(new Set([null]));
  // Five texts read as two kinds make ten logged errors.
  expect(complaints).toHaveBeenCalledTimes(unreadable.length * 2);
  expect(readSnapshot('BAZI', '{}')).toBeNull();
});
