/*
 * Checks which points hit a shape, with pairs of points just inside and just outside the tolerance
 * of 6 pixels. Each row of the table gives a shape, a point and the expected answer.
 */
import { expect, test } from 'vitest';
import { type DrawingShape, hitShape } from './shapes';

const span = { x1: 100, y1: 100, x2: 200, y2: 160, color: '#FF0000', width: 3, filled: false };
const rect: DrawingShape = { ...span, type: 'rect' };
const ellipse: DrawingShape = { ...span, type: 'ellipse' };
/**
 * Its estimated box is three squares of 20, from (100, 80) to (160, 100). With the tolerance, x =
 * 165 still hits and y = 107 misses.
 */
const text: DrawingShape = {
  type: 'text',
  x1: 100,
  y1: 100,
  text: '看这里',
  color: '#FF0000',
  font: { family: '宋体', size: 20, bold: false },
};
const line: DrawingShape = {
  type: 'freehand',
  points: [
    { x: 0, y: 0 },
    { x: 50, y: 0 },
    { x: 50, y: 50 },
  ],
  color: '#FF0000',
  width: 3,
};

// `filled` matters only for the rectangle: an empty ellipse is hit inside as well.
test.each<[string, DrawingShape, [number, number], boolean]>([
  ['beside an arrow', { ...span, type: 'arrow', y2: 100 }, [150, 106], true],
  ['farther from it', { ...span, type: 'arrow', y2: 100 }, [150, 107], false],
  ['within an empty rectangle', rect, [150, 130], false],
  ['at its edge', rect, [150, 154], true],
  ['outside its corner', rect, [94, 94], true],
  ['within a filled one', { ...rect, filled: true }, [150, 130], true],
  ['within an empty ellipse', ellipse, [150, 130], true],
  ['at the corner of its box', ellipse, [101, 101], false],
  ['on an ellipse without height', { ...ellipse, y2: 100 }, [150, 100], false],
  ['the last character', text, [165, 90], true],
  ['below a text', text, [110, 107], false],
  ['at the second part of a freehand line', line, [55, 30], true],
  ['between its ends', line, [20, 25], false],
])('%s: %o', (_where, shape, [x, y], hit) => {
  expect(hitShape(shape, { x, y })).toBe(hit);
});
