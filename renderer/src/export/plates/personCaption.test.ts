/*
 * Checks the lines below a person's board, starting from one fixed birth of which each row changes
 * or adds something.
 */
import { expect, test } from 'vitest';
import { personCaption, type ShownPerson } from './personCaption';

const person = {
  name: '王小明',
  gender: 'female',
  dateType: 'solar',
  year: 1990,
  month: 5,
  day: 20,
  hour: 10,
  minute: 30,
} as const;

// In the last row `isHidden` removes the name, the birth and also the line about the adjusted
// time, although `born` is given.
test.each<[Partial<ShownPerson>, string[]]>([
  [
    { pickedTime: '流年 2028 戊申' },
    ['王小明', '女 · 1990-05-20 10:30 · 农历 1990年四月廿六巳时', '流年 2028 戊申'],
  ],
  // The board shows another hour than that of the birth.
  [
    { born: { ...person, hour: 8 } },
    [
      '王小明',
      '女 · 1990-05-20 10:30 · 农历 1990年四月廿六巳时',
      '盘上时间已调，生于 1990-05-20 08:30',
    ],
  ],
  [
    { person: { ...person, isHourUnknown: true } },
    ['王小明', '女 · 1990-05-20 · 农历 1990年四月廿六 · 时辰不详，暂按 10:30 排盘'],
  ],
  [
    { born: { ...person, hour: 8 }, pickedTime: '流年 2028 戊申', isHidden: true },
    ['女', '流年 2028 戊申'],
  ],
])('the caption for %j', (shown, lines) => {
  // `shown` is spread last, so that a row can replace `person`.
  expect(personCaption({ name: '王小明', person, ...shown })).toEqual(lines);
});
