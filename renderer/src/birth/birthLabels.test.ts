/*
 * Checks the labels and option lists for births at their edges, such as leap months, hours outside
 * the day and years outside 1900 to 2099.
 */
import { expect, test } from 'vitest';
import {
  legalZhiOf,
  lunarDayLabel,
  lunarMonthLabel,
  shichenOf,
  yearOptionsOf,
} from './birthLabels';

test('lunar months and days have their names', () => {
  expect([1, 10, 11, 12, -4, -11].map(lunarMonthLabel).join()).toBe(
    '正月,十月,冬月,腊月,闰四月,闰冬月',
  );
  expect([1, 10, 19, 20, 21, 30, 31].map(lunarDayLabel).join()).toBe(
    '初一,初十,十九,二十,廿一,三十,31',
  );
});

test('a stem pairs with the branches of its own polarity', () => {
  const pairs = ['甲', '癸', ''].map((gan) => legalZhiOf(gan).map(({ name }) => name));
  expect(pairs.map((names) => names.join(''))).toEqual([
    '子寅辰午申戌',
    '丑卯巳未酉亥',
    '子丑寅卯辰巳午未申酉戌亥',
  ]);
});

test('each hour has its branch', () => {
  // One is added before halving, so 23 and 0 share 子, and 1 and 2 share 丑. Fractions are cut off,
  // and -1 wraps round to 23. Blank texts need their own case, because `Number` would turn them
  // into 0.
  const hours = [23, 0, '0', 1, 2, '22', 22.9, -1, '', ' ', 'x', Number.NaN];
  expect(hours.map(shichenOf).join()).toBe('子,子,子,丑,丑,亥,亥,子,,,,');
});

test('a year outside the usual range is added at its end of the list', () => {
  const ends = ['1850', '2000', '2150', '0', ''].map((year) => {
    const options = yearOptionsOf(year);
    return [options.length, options[0], options.at(-1)].join();
  });
  expect(ends).toEqual([
    '201,1850,2099',
    '200,1900,2099',
    '201,1900,2150',
    '200,1900,2099',
    '200,1900,2099',
  ]);
});
