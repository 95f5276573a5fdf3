/*
 * Checks heights that shrink or enlarge the board, and one that is NaN.
 */
import { expect, test } from 'vitest';
import { windowZoomOf } from './useWindowZoom';

test.each([
  [905, 100],
  [700, 73],
  [1200, 139],
  [152, 1],
  [Number.NaN, 100],
])('a window with a height of %d shows %d%%', (height, zoom) => {
  expect(windowZoomOf(height)).toBe(zoom);
});
