import { expect, test } from 'vitest';
import { tornPlace } from './tornPlace';

// The left one of two screens, with a system bar at the top.
const SCREEN = { availLeft: 0, availTop: 30, availWidth: 1920, availHeight: 1050 };

test.each([
  ['under the pointer', [500, 200], [420, 188]],
  ['whole at the right and lower edge', [1900, 1000], [820, 320]],
  ['whole at the left and upper edge', [10, 35], [0, 30]],
  ['on the other screen', [2000, 40], [1920, 28]],
])('the window of a torn-off tab opens %s', (_where, [x = 0, y = 0], [left, top]) => {
  expect(tornPlace({ x, y }, SCREEN)).toEqual({ x: left, y: top });
});
