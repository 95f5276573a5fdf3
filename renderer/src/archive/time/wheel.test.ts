/*
 * Tests the plain functions behind the wheel field without rendering it: dragging, stepping
 * through options, counting wheel turns and matching typed text.
 */
import { expect, test } from 'vitest';
import { cleanTyped, draggedTo, isDrag, nearestOption, optionAt, turnCounter } from './wheel';

const hours = Array.from({ length: 24 }, (_, hour) => String(hour));
const years = Array.from({ length: 200 }, (_, step) => String(1900 + step));
/**
 * Here '-5' stands between '5' and '6', so neither the order nor the sign can be taken from a
 * plain range.
 */
const lunarMonths = ['1', '2', '3', '4', '5', '-5', '6', '7', '8', '9', '10', '11', '12'];

test('a drag changes the option every eight pixels and stops at the ends', () => {
  // 4 / 8 rounds up to one step and 12 / 8 to two. 500 pixels would be 63 steps, but the list ends
  // at '23'.
  const distances = [3, 4, 8, -8, 12, 80, 500, -500];
  expect(distances.map((distance) => draggedTo(hours, '12', distance)).join()).toBe(
    '12,13,13,11,14,22,23,0',
  );
  expect([3, -3, 4].map(isDrag)).toEqual([false, false, true]);
});

test('a value that is not in the list counts as the first option', () => {
  expect([optionAt(hours, '99', 1), optionAt(hours, '99', -1)]).toEqual(['1', '0']);
});

test.each([
  ['notches of a wheel', [100, 100, 100, -100], 400, 0, [1, 1, 1, -1]],
  ['quick notches', [100, 100, 100], 20, 0, [1, 1, 1]],
  ['the small moves of a touchpad', [4, 8, 8, 8, 8, 8, 8], 16, 0, [1, 0, 0, 1, 0, 0, 1]],
  ['a touchpad that turns back', [8, 8, -8, -8], 16, 0, [1, 0, -1, 0]],
  ['sideways scrolling', [0, 0], 400, 0, [0, 0]],
])('%s', (_what, deltas, pause, start, turns) => {
  // A new counter for each row, because it remembers the distance and time of earlier events.
  const turn = turnCounter();
  expect(deltas.map((delta, index) => turn(delta, start + index * pause))).toEqual(turns);
});

test.each([
  [years, '1850', false, '1900'],
  [years, '2150', false, '2099'],
  [years, '１９９０年', false, '1990'],
  [lunarMonths, '5', true, '5'],
  [lunarMonths, '-5', true, '-5'],
  [lunarMonths, '-5', false, '5'],
  [lunarMonths, '5-', true, '5'],
  [lunarMonths, '-', true, undefined],
  [lunarMonths, '五', true, undefined],
  [['10', '20'], '15', false, '10'],
])('typing into %j: %s', (options, text, allowNegative, match) => {
  // '15' is 5 away from both '10' and '20', so the first one is expected.
  expect(nearestOption(options, cleanTyped(text, allowNegative))).toBe(match);
});
