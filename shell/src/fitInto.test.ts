/*
 * Each row holds a free area, a wanted window and the expected result, both as x, y, width,
 * height.
 */
import { expect, test } from 'vitest';
import { fitInto } from './fitInto';

/** A laptop at 150 % with its taskbar, and a second display to its right. */
const laptop = { x: 0, y: 0, width: 1280, height: 680 };
const second = { x: 1280, y: 30, width: 1920, height: 1050 };

// In the third row the window would end at 1100 + 480 = 1580, beyond 1280, so x becomes 1280 - 480
// = 800, and y becomes 680 - 640 = 40.
test.each([
  ['that is larger than the display', laptop, [-90, -112, 1460, 905], [0, 0, 1280, 680]],
  ['that is only too high', laptop, [200, 100, 480, 700], [200, 0, 480, 680]],
  ['over the right and lower edge', laptop, [1100, 500, 480, 640], [800, 40, 480, 640]],
  ['that fits', second, [1300, 40, 1460, 905], [1300, 40, 1460, 905]],
  ['that begins on the first display', second, [1000, 0, 1460, 905], [1280, 30, 1460, 905]],
])('a window %s', (_what, area, [x, y, width, height], fitted) => {
  const { x: left, y: top, ...size } = fitInto(area, { x, y, width, height } as typeof area);
  expect([left, top, size.width, size.height]).toEqual(fitted);
});
