/*
 * Checks how a draft becomes a chart: one table of accepted input for the casting methods, one of
 * refusals, and a lunar date. Each case changes a few fields of a fresh draft made at a fixed
 * moment, so the results don't depend on the clock.
 */
import { expect, test } from 'vitest';
import { castDraft, type CastingDraft, newDraft } from './draft';

const NOW = new Date(2024, 1, 10, 10, 30);
const cast = (part: Partial<CastingDraft>) => castDraft({ ...newDraft(NOW), ...part });

// For 011 and 4, 11 leaves 3 by 8, which is 离, and 4 is 震; their sum 15 leaves 3 by 6, the moving
// line.
test.each<[string, Partial<CastingDraft>, string, number[]]>([
  ['时间', { method: 'TIME' }, '山风蛊', [1]],
  ['一个数', { method: 'NUMBER_1', numbers: ['38526', ''] }, '坤为地', [6]],
  ['单个 0', { method: 'NUMBER_1', numbers: ['0', ''] }, '坤为地', [6]],
  ['两个数', { method: 'NUMBER_2', numbers: ['011', '4'] }, '火雷噬嗑', [3]],
  [
    '加时辰',
    {
      method: 'NUMBER_2',
      numbers: ['11', '4'],
      addHour: true,
      // 午 is the seventh hour: 11 + 4 + 7 = 22.
      time: { ...newDraft(NOW).time, hour: '12' },
    },
    '火雷噬嗑',
    [4],
  ],
  ['手动', { method: 'MANUAL', manual: [8, 7, 7, 7, 7, 7] }, '天风姤', []],
  [
    '铜钱',
    { tosses: [6, 7, 7, 8, 8, 9].map((value) => ({ value, backs: 0, coins: [] })) },
    '山风蛊',
    [1, 6],
  ],
])('%s', (_, part, gua, moving) => {
  const chart = cast(part);
  expect([chart.benGua.name, chart.movingPositions]).toEqual([gua, moving]);
});

// The empty part keeps the default method, so its message asks for tosses.
test.each<[Partial<CastingDraft>, string]>([
  [{ method: 'NUMBER_1' }, '请输入起卦数字'],
  [{ method: 'NUMBER_2', numbers: ['11', '0'] }, '请填写两个有效数字（非 0）'],
  [{ method: 'NUMBER_2', numbers: ['', '4'] }, '请填写两个有效数字（非 0）'],
  [{ method: 'MANUAL', manual: [8, 7, 7, 0, 7, 7] }, '请选满六爻（自上而下：上爻 → 初爻）'],
  [{}, '请先摇满六爻（共六次）'],
  [{ method: 'TIME', time: { ...newDraft(NOW).time, day: '30' } }, '公历日期无效，请检查月份天数'],
])('refuses missing or wrong input with a message: %o', (part, message) => {
  expect(() => cast(part)).toThrow(message);
});

test('keeps a lunar leap month, and takes a blank question for none', () => {
  // A negative month marks the leap month.
  const time = {
    ...newDraft(NOW).time,
    mode: 'lunar' as const,
    year: '2023',
    lunarMonth: -2,
    day: '1',
  };
  const chart = cast({ method: 'TIME', question: ' \n', time });
  // The first day of the second 二月 of 2023.
  expect(chart.timeInfo).toMatchObject({ solar: '2023-03-22 10:30', lunar: '闰二月初一' });
  expect(chart.question).toBe('');
});
