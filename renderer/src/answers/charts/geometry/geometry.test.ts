/*
 * Checks the pure helpers that turn numbers and labels into ticks, rings, radii and SVG paths. The
 * expected values are exact where possible, so a change to a rounding rule or a spacing constant
 * shows up here.
 */
import { expect, test } from 'vitest';
import { pickAxisLabelIndices } from './labels';
import { arcPath, smoothLinePath } from './paths';
import { radarRadius, radarRingValues } from './radar';
import { fmtNum, niceTicks } from './scale';

// Equal ends are widened first: -5 becomes -5.5 to -4.5, and the step of 0.2 rounds that outwards
// to -5.6 and -4.4.
test.each([
  [0, 87, [0, 20, 40, 60, 80, 100]],
  [-3, 12, [-5, 0, 5, 10, 15]],
  [0, 0, [-1, -0.5, 0, 0.5, 1]],
  [0, 1, [0, 0.2, 0.4, 0.6, 0.8, 1]],
  [0, 7, [0, 2, 4, 6, 8]],
  [-5, -5, [-5.6, -5.4, -5.2, -5, -4.8, -4.6, -4.4]],
  [0, Infinity, [0, 1]],
])('the ticks of an axis from %d to %d', (min, max, ticks) => {
  expect(niceTicks(min, max)).toEqual(ticks);
});

const months = Array.from({ length: 12 }, (_, i) => `${i + 1}月`);

// "12月" needs about 28 pixels including the gap. At 20.33 every second label fits, and 11 replaces
// 10 because the two would be too close.
test.each([
  [28.67, months.map((_, i) => i)],
  [20.33, [0, 2, 4, 6, 8, 11]],
  [12, [0, 3, 6, 11]],
  [0, [0]],
])('the labels of months that are %d pixels apart', (band, indices) => {
  expect(pickAxisLabelIndices(months, band)).toEqual(indices);
});

// At a width of 500 the height is the limit: 130 - 19 = 111. At 240 it is the labels, 38 pixels
// wide each.
test('a radar leaves room for the labels beside it', () => {
  const labels = Array<string>(6).fill('四个汉字');
  expect(radarRadius(500, 260, labels)).toBe(111);
  expect(radarRadius(240, 260, labels)).toBeCloseTo(77.2, 1);
  expect([5, 100, 1, 6, 0].map(radarRingValues)).toEqual([
    [1, 2, 3, 4, 5],
    [25, 50, 75, 100],
    [0.25, 0.5, 0.75, 1],
    [1.5, 3, 4.5, 6],
    [],
  ]);
});

test('numbers in a chart are shortened', () => {
  expect([7, 12.34, 123.4, 149.6, NaN].map(fmtNum)).toEqual(['7', '12.3', '123', '150', '—']);
});

test('a full circle is drawn as two halves, and a curve goes through its points', () => {
  const ring = { cx: 0, cy: 0, outer: 10, inner: 5 };
  expect(arcPath(ring, 1, 1)).toBe('');
  expect(arcPath(ring, 0, 2 * Math.PI).match(/Z/g)).toHaveLength(2);
  const points = [0, 6, 0, 6].map((y, i) => ({ x: i * 6, y }));
  expect(smoothLinePath(points)).toBe(
    'M0.00,0.00C1.00,1.00 4.00,6.00 6.00,6.00C8.00,6.00 10.00,0.00 12.00,0.00' +
      'C14.00,0.00 17.00,5.00 18.00,6.00',
  );
});
