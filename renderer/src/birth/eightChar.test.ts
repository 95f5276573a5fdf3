import { expect, test } from 'vitest';
import { eightCharOf } from './eightChar';
import type { PersonInput } from './types';

const lichun: PersonInput = {
  name: '',
  gender: 'male',
  year: 1984,
  month: 2,
  day: 4,
  hour: 23,
  minute: 30,
  dateType: 'solar',
};

// 立春 came at 23:19 that night, on a 戊辰 day.
test.each([
  ['the day is kept', lichun, 'false', '甲子 丙寅 戊辰 壬子'],
  ['the day moves on', lichun, 'true', '甲子 丙寅 己巳 甲子'],
  // By the sun of 乌鲁木齐 it is 21:06.
  ['with a place', { ...lichun, longitude: 87.617 }, 'false', '甲子 丙寅 戊辰 壬子'],
  [
    'by the lunar date',
    { ...lichun, month: 1, day: 3, dateType: 'lunar' as const },
    'false',
    '甲子 丙寅 戊辰 壬子',
  ],
])('晚子时, %s', (_, person, splitzi, expected) => {
  const eightChar = eightCharOf(person, { 'mingpan.bazi.splitzi': splitzi });
  expect(eightChar.getPillars().join(' ')).toBe(expected);
});
