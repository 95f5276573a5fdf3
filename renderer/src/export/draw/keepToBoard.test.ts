/*
 * Checks through the public drawing handlers that shapes and the crop follow a board whose layout
 * changes. Each test calls `follow` with a first board before it draws, because that board is the
 * one from which later moves are computed.
 */
import { beforeEach, expect, test } from 'vitest';
import type { BoardLayout, Card } from './boardLayout';
import { createDrawing, type Drawing, type Tool } from './drawing';
import type { Box, Point } from './shapes';

/**
 * Without a size, it serves as a corner mark or as a plain point.
 */
const box = (x: number, y: number, w = 0, h = 0): Box => ({ x, y, w, h });
const card = (at: Box, marks: Record<string, Box>): Card => ({
  ...at,
  marks: new Map(Object.entries(marks)),
});
const board = (...cards: Card[]): BoardLayout => ({ width: 900, height: 600, cards });

let drawing: Drawing;
beforeEach(() => {
  drawing = createDrawing();
});

function draw(tool: Tool, start: Point, end: Point) {
  drawing.chooseTool(tool);
  drawing.press(start);
  drawing.move(end);
  drawing.release();
}

// The frame encloses only the first text, which moves from x = 606 to 416. Both sides of the frame
// shift by the same 190 pixels, from 602 to 412 and from 630 to 440.
test('a frame stays on its star if palaces get narrower and texts keep their size', () => {
  const palace = (x: number, width: number) =>
    board(
      card(box(x, 0, 4 * width, 500), {
        天同: box(x + 3 * width + 6, 10, 20, 40),
        地空: box(x + 3 * width + 28, 10, 20, 40),
        corner: box(x + 4 * width, 500),
      }),
    );
  drawing.follow(palace(0, 200));
  draw('rect', box(602, 6), box(630, 54));
  const [drawn] = drawing.get().shapes;
  drawing.follow(palace(50, 120));
  expect(drawing.get().shapes).toMatchObject([{ x1: 412, y1: 6, x2: 440, y2: 54, width: 3 }]);
  // Equality is exact because the keeper computes from the original shape, not from the last moved
  // one.
  drawing.follow(palace(0, 200));
  expect(drawing.get().shapes).toEqual([drawn]);
});

test('a frame follows the card where it was started, an arrow the cards at both ends', () => {
  const text = (x: number, y: number, size = 20) => ({ text: box(x + 10, y + 10, 2 * size, size) });
  const below = board(
    card(box(0, 0, 300, 100), text(0, 0)),
    card(box(0, 110, 300, 100), text(0, 110)),
  );
  const beside = board(
    card(box(400, 0, 600, 200), text(400, 0, 40)),
    card(box(0, 0, 300, 100), text(0, 0)),
  );
  drawing.follow(below);
  draw('arrow', box(10, 60), box(10, 160));
  // This starts in the gap, 5 pixels from either card, so the frame's center decides, and it lies
  // on the second card.
  draw('rect', box(5, 105), box(55, 145));
  drawing.follow(beside);
  expect(drawing.get().shapes).toMatchObject([
    // The first card is now twice as large. The arrow starts on it and ends on the second one.
    { x1: 410, y1: 110, x2: 10, y2: 50, width: 6 },
    { x1: 5, y1: -5, x2: 55, y2: 35, width: 3 },
  ]);
});

test('the selected part scrolls with the board until it is out of view', () => {
  const scrolled = (by: number) =>
    board(card(box(0, -by, 900, 1200), { text: box(100, 100 - by, 40, 20) }));
  // Positions are weighted means, so rounding removes tiny fractions.
  const chosen = () => Object.values(drawing.get().cropRect ?? {}).map(Math.round);
  drawing.follow(scrolled(0));
  draw('crop', box(50, 50), box(250, 150));
  drawing.follow(scrolled(80));
  expect(chosen()).toEqual([50, 0, 200, 70]);
  // The height is 100 again, although the part was cut to 70 before.
  drawing.follow(scrolled(40));
  expect(chosen()).toEqual([50, 10, 200, 100]);
  // The part now ends above the board, which leaves it no height.
  drawing.follow(scrolled(400));
  expect(drawing.get().cropRect).toBeNull();
});
