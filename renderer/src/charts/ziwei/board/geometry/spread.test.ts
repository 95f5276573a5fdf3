/*
 * Checks how lines that join the same two palaces are parted, from plain numbers up to finished
 * segments. The early cases take one step each: the gap for a cell, the offsets, a line's axis and
 * rank, the sideways move and the return to a border. The last case runs these steps together
 * through `spreadLine`. The clipping and snapping cases share one rectangle of 100 × 60, whose
 * centre is (150, 80).
 */
import { describe, expect, it } from 'vitest';
import type { ZihuaLine } from '../../types';
import {
  clipLineToRectBorder,
  innerAxisOf,
  offsetSpreadSegment,
  snapSpreadEndpointToBorder,
  spreadLine,
  zihuaSpreadGap,
  zihuaSpreadOffsets,
  zihuaSpreadSlots,
} from './spread';

const line = (from: string, to: string): ZihuaLine => ({ from, to, hua: 'lu', type: 'inner' });
const rect = { left: 100, right: 200, top: 50, bottom: 110 };

// The shorter side times 0.055, held between 3.5 and 9: 50 gives 2.75 and is raised, 300 gives
// 16.5 and is cut.
it.each([
  [0, 100, 3.5],
  [50, 50, 3.5],
  [100, 200, 5.5],
  [400, 300, 9],
  [NaN, 100, 3.5],
  [Infinity, 100, 5.5],
])('parts lines of a %d × %d cell by %d', (width, height, gap) => {
  expect(zihuaSpreadGap(width, height)).toBeCloseTo(gap);
});

it.each([
  [0, 9, [0]],
  [1, 9, [0]],
  [NaN, 9, [0]],
  [2, 9, [-4.5, 4.5]],
  [3, 4, [-4, 0, 4]],
  [3.9, 4, [-4, 0, 4]],
  [2, Infinity, [0, 0]],
])('centres %d lines with gap %d', (count, gap, offsets) => {
  // With a step of 0 the first of two offsets is -0.5 × 0, which is -0; `toEqual` tells that from
  // 0, and adding 0 drops the sign.
  expect(zihuaSpreadOffsets(count, gap).map((offset) => offset + 0)).toEqual(offsets);
});

describe('axes', () => {
  // `innerAxisOf` compares the characters by code unit, not by their order round the board: 午
  // sorts before 子, so 子午 is the reversed direction.
  it.each(['子午', '未丑', '申寅', '酉卯', '辰戌', '巳亥'])('runs backwards from %s', (pair) => {
    const there = innerAxisOf(line(pair.charAt(0), pair.charAt(1)));
    const back = innerAxisOf(line(pair.charAt(1), pair.charAt(0)));
    expect([there.reversed, back.reversed]).toEqual([true, false]);
    expect(there.key).toBe(back.key);
  });

  it('ranks the lines of an axis together, whatever their direction', () => {
    const lines = [line('午', '子'), line('卯', '酉'), line('子', '午')];
    expect(zihuaSpreadSlots(lines)).toEqual([
      { rank: 0, count: 2, reversed: false },
      { rank: 0, count: 1, reversed: false },
      { rank: 1, count: 2, reversed: true },
    ]);
  });
});

it('keeps a segment without length or without a real offset', () => {
  const p = { x: 3, y: 4 };
  const q = { x: 13, y: 4 };
  expect(offsetSpreadSegment(p, p, 5)).toEqual({ start: p, end: p });
  expect(offsetSpreadSegment(p, q, NaN)).toEqual({ start: p, end: q });
  expect(offsetSpreadSegment(p, q, 2)).toEqual({ start: { x: 3, y: 6 }, end: { x: 13, y: 6 } });
});

// Only the size of the distance counts, not its sign: from x = 110 the left border is 10 behind
// and the right one 90 ahead, so the left one wins.
it.each([
  ['no direction', { x: 150, y: 80 }, { x: 0, y: 0 }, null],
  ['nearest side ahead', { x: 190, y: 80 }, { x: 1, y: 0 }, { x: 200, y: 80 }],
  ['nearest side behind', { x: 110, y: 80 }, { x: 1, y: 0 }, { x: 100, y: 80 }],
  ['past the rectangle', { x: 150, y: 200 }, { x: 1, y: 0 }, null],
  ['from outside', { x: 150, y: 200 }, { x: 0, y: -5 }, { x: 150, y: 110 }],
])('clips a line: %s', (_, p, dir, hit) => {
  expect(clipLineToRectBorder(rect, p, dir)).toEqual(hit);
});

// (120, 70) is 20 from the top and 20 from the left; such a tie goes to the level border.
it.each([
  ['equally far from two sides', { x: 120, y: 70 }, { x: 120, y: 50 }],
  ['nearer to an upright side', { x: 195, y: 80 }, { x: 200, y: 80 }],
  ['above', { x: 130, y: 20 }, { x: 130, y: 50 }],
  ['beside', { x: 20, y: 90 }, { x: 100, y: 90 }],
  ['beyond a corner', { x: 250, y: 130 }, { x: 200, y: 110 }],
  ['not a number', { x: NaN, y: 90 }, { x: NaN, y: 90 }],
])('snaps a point to the border: %s', (_, p, at) => {
  expect(snapSpreadEndpointToBorder(rect, p)).toEqual(at);
});

it('lays lines of both directions side by side, one gap apart, on the borders', () => {
  const upper = { left: 0, right: 100, top: 0, bottom: 100 };
  const lower = { left: 0, right: 100, top: 300, bottom: 400 };
  const [down, up] = zihuaSpreadSlots([line('午', '子'), line('子', '午')]);
  const top = { x: 50, y: 100 };
  const bottom = { x: 50, y: 300 };
  // Cells of 100 give a gap of 5.5, so the offsets are -2.75 and 2.75. The upward line has the
  // opposite normal; if its offset were not negated, both lines would lie at x = 52.75.
  const first = spreadLine({ start: top, end: bottom }, upper, lower, down!);
  const second = spreadLine({ start: bottom, end: top }, lower, upper, up!);
  expect(first.start).toEqual({ x: 52.75, y: 100 });
  expect(first.end).toEqual({ x: 52.75, y: 300 });
  expect(second.start).toEqual({ x: 47.25, y: 300 });
  expect(second.end).toEqual({ x: 47.25, y: 100 });
});
