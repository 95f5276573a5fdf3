import { expect, test } from 'vitest';
import type { PersonInput } from '../birth/types';
import { birthTexts } from './birthTexts';

const born: PersonInput = {
  name: '甲',
  gender: 'male',
  dateType: 'solar',
  year: 2020,
  month: 5,
  day: 23,
  hour: 8,
  minute: 5,
};

test.each<[Partial<PersonInput>, entered: string, other: string | null]>([
  [{}, '2020-05-23 08:05', '农历 2020年闰四月初一辰时'],
  [
    { dateType: 'lunar', month: 4, day: 1, isLeap: true },
    '农历 2020年闰四月初一辰时',
    '公历 2020-05-23 08:05',
  ],
  // The next lunar day begins at midnight, and the sun of the birthplace doesn't matter here.
  [{ hour: 23 }, '2020-05-23 23:05', '农历 2020年闰四月初一子时'],
  [{ hour: 0, longitude: 87.6 }, '2020-05-23 00:05', '农历 2020年闰四月初一子时'],
  [{ isHourUnknown: true }, '2020-05-23', '农历 2020年闰四月初一'],
  [{ month: 2, day: 30 }, '2020-02-30 08:05', null],
  // The leap month has 29 days, and 2021 has none.
  [{ dateType: 'lunar', month: 4, day: 30, isLeap: true }, '农历 2020-04-30 08:05', null],
  [{ dateType: 'lunar', year: 2021, month: 4, isLeap: true }, '农历 2021-04-23 08:05', null],
])('%j', (change, entered, other) => {
  expect(birthTexts({ ...born, ...change })).toEqual({ entered, other });
});
