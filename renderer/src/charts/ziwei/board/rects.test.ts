/*
 * Takes one registry through a series of renders, so each expectation depends on the rectangles
 * that the earlier ones left behind.
 */
import { expect, it } from 'vitest';
import { RectRegistry } from './rects';

const palace = (left: number) => ({
  dizhi: '子',
  left,
  right: left + 100,
  top: 0,
  bottom: 80,
  cx: left + 50,
  cy: 40,
});
const star = { dizhi: '子', starName: '太阳', x: 10, y: 20, width: 16, height: 32 };
const chip = { ...star, left: 2, right: 18, top: 4, bottom: 36 };

it('asks for another render only if a rectangle was added, moved or removed', () => {
  const registry = new RectRegistry();
  const draw = (left: number, withStar: boolean) => {
    registry.registerPalace(palace(left));
    if (withStar) registry.registerStar(chip);
    return registry.settle();
  };
  expect(draw(10, true)).toBe(true);
  expect(draw(10, true)).toBe(false);
  // A move of 0.4 is within the tolerance of 0.5 but is still stored, so the next step to 11
  // measures 0.6 and counts as a change.
  expect(draw(10.4, true)).toBe(false);
  expect(draw(11, true)).toBe(true);
  // The palace stays put; the star is pruned because it was not registered before `settle`.
  expect(draw(11, false)).toBe(true);
  expect([...registry.stars.keys()]).toEqual([]);
  expect(draw(11, false)).toBe(false);
});
