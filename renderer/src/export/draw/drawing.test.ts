/*
 * Plays pointer input against a fresh drawing and checks the resulting shapes, crop and selection.
 * The presses pass no time stamps, so two clicks in a row fall within the time limit of a double
 * click.
 */
import { beforeEach, expect, test } from 'vitest';
import { createDrawing, type Drawing } from './drawing';
import type { Point } from './shapes';

let drawing: Drawing;
beforeEach(() => {
  drawing = createDrawing();
});

const at = (x: number, y: number): Point => ({ x, y });
/**
 * With a single point this is a click, since the pointer never moves away from the start.
 */
function drag(...points: readonly Point[]) {
  const [start, ...others] = points;
  drawing.press(start!);
  others.forEach(drawing.move);
  drawing.release();
}
const shapes = () => drawing.get().shapes;

// The 7 pixels are below `DRAG_MIN` and the 4 pixels below `CROP_MIN`. The crop is dragged from
// its bottom right corner, yet its box starts at the top left.
test('a short drag draws nothing, and a short crop drag keeps the last crop', () => {
  drag(at(0, 0), at(7, 0));
  expect(shapes()).toHaveLength(0);
  drawing.chooseTool('crop');
  drag(at(60, 80), at(10, 20));
  drag(at(0, 0), at(4, 0));
  expect(drawing.get().cropRect).toEqual({ x: 10, y: 20, w: 50, h: 60 });
});

test('a shape ends at the last move and keeps the settings with which it was drawn', () => {
  drawing.set({ color: '#0000FF' });
  drag(at(0, 0), at(50, 50), at(30, 40));
  drawing.set({ color: '#000000' });
  expect(shapes()).toMatchObject([{ type: 'arrow', x2: 30, y2: 40, color: '#0000FF' }]);
});

test('the eraser removes the topmost shape at each position', () => {
  drawing.chooseTool('line');
  for (const color of ['#111111', '#222222', '#333333']) {
    drawing.set({ color });
    drag(at(0, 0), at(100, 0));
  }
  drawing.chooseTool('eraser');
  // The press removes the third line and the move the second one.
  drag(at(50, 0), at(51, 0));
  expect(shapes()).toMatchObject([{ color: '#111111' }]);
});

test('a right click removes a shape that is being moved', () => {
  drag(at(0, 0), at(100, 0));
  drag(at(50, 0));
  // This second press counts as a double click, so it selects the line and starts moving it.
  drawing.press(at(50, 0));
  drawing.move(at(50, 30));
  expect(shapes()).toMatchObject([{ y1: 30, y2: 30 }]);
  // Removing the shape also ends its move, so the next `move` has nothing to put back.
  drawing.undo();
  drawing.move(at(50, 60));
  drawing.release();
  expect(shapes()).toEqual([]);
});

test('an empty text adds nothing and does not change an existing text', () => {
  const type = (textValue: string) => {
    drawing.set({ textValue });
    drawing.commitText();
  };
  drawing.chooseTool('text');
  drag(at(10, 50));
  type('  ');
  expect(shapes()).toHaveLength(0);
  drag(at(10, 50));
  type(' 甲 ');
  drag(at(15, 45));
  // The first click waits for a possible second one, which then opens the box with the existing
  // text.
  drag(at(15, 45));
  expect(drawing.get().textValue).toBe(' 甲 ');
  type('');
  expect(shapes()).toMatchObject([{ text: ' 甲 ' }]);
  drawing.end();
});

test.each([
  [50, '甲', 50],
  [290, '甲', 280],
  [290, '贪狼化忌', 220],
  [100, '贪狼化忌入田宅宫而冲子女宫其象如何', 0],
])('a text that starts at %i of 300 pixels is moved into view: %s', (x, textValue, x1) => {
  // At size 20, one character is 20 pixels wide, so it can start at 280 at most, and four at 220.
  // The longest text exceeds the room and starts at 0. Its y rises from 5 to the font size.
  drawing.set({ room: 300 });
  drawing.chooseTool('text');
  drag(at(x, 5));
  drawing.set({ textValue });
  drawing.commitText();
  expect(shapes()).toMatchObject([{ x1, y1: 20 }]);
});

test('stepBack ends one thing at a time: the text box, the crop, the selection', () => {
  drag(at(0, 0), at(100, 0));
  drag(at(50, 0));
  drag(at(50, 0));
  drawing.set({ textInput: at(5, 5) });
  expect(drawing.get().moveSel).toBe(0);
  // The elements are evaluated from left to right, so the state is read after the step back.
  expect([drawing.stepBack(), drawing.get().textInput, drawing.get().moveSel]).toEqual([
    true,
    null,
    0,
  ]);
  expect([drawing.stepBack(), drawing.get().moveSel]).toEqual([true, null]);
  expect(drawing.stepBack()).toBe(false);
});
