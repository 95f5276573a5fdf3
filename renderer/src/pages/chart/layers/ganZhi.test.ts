import { expect, test } from 'vitest';
import {
  calLiunian,
  liuriGanZhiList,
  liushiGanZhiList,
  liuyueGanZhiList,
  yearGanZhi,
} from './ganZhi';

test('the cycle of 60 years starts in the year 4', () => {
  expect([4, 1, 1984, 2024].map(yearGanZhi)).toEqual(['甲子', '辛酉', '甲子', '甲辰']);
  expect(calLiunian({ years: [1983] })).toEqual([{ year: 1983, text: '癸亥' }]);
});

test('the months of 1984 run from 丙寅 to 丁丑', () => {
  const months = liuyueGanZhiList(1984);
  expect(months).toHaveLength(12);
  expect([months[0], months[10], months[11]]).toEqual(['丙寅', '丙子', '丁丑']);
});

// 腊月 of 2024 begins on 2024-12-31, a 己巳 day, and ends with 丁酉 on 2025-01-28, its 29th.
test('a day that the month lacks has no pillar, and neither have its hours', () => {
  const days = liuriGanZhiList(2024, 12);
  expect(days).toHaveLength(30);
  expect([days[0], days[28], days[29]]).toEqual(['己巳', '丁酉', '—']);
  expect(liushiGanZhiList(2024, 12, 1).join('')).toBe(
    '甲子乙丑丙寅丁卯戊辰己巳庚午辛未壬申癸酉甲戌乙亥',
  );
  expect(liushiGanZhiList(2024, 12, 30)).toEqual(Array(12).fill('—'));
});

test('lists nothing without a choice', () => {
  expect([
    liuyueGanZhiList(null),
    liuriGanZhiList(2024, null),
    liushiGanZhiList(2024, 1, null),
  ]).toEqual([[], [], []]);
});
