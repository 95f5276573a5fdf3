/*
 * Checks the geometry of lines, short marks and labels against fixed pixel figures. Most cases
 * take their rectangles from one model board of four by four cells, 400 wide and 320 high, with y
 * growing downwards. A change of a distance or an angle in the geometry therefore shows up here as
 * changed figures.
 */
import { describe, expect, it } from 'vitest';
import { labelSpot } from './labelSpot';
import { innerTextPos, lineEndpoints, sanFangPoint, zihuaMarkFontSize } from './longLines';
import { markPos, SHORT_GEO, SHORT_GEO_COMPACT, shortInner, shortOuter } from './shortMarks';

const GRID: Record<string, [column: number, row: number]> = {
  巳: [0, 0], 午: [1, 0], 未: [2, 0], 申: [3, 0],
  辰: [0, 1], 酉: [3, 1], 卯: [0, 2], 戌: [3, 2],
  寅: [0, 3], 丑: [1, 3], 子: [2, 3], 亥: [3, 3],
}; // prettier-ignore

/** A board of cells 100 wide and 80 high. */
function palace(dizhi: string) {
  // An unknown branch falls back to the top left cell, the one of 巳, so a typing error in a case
  // gives wrong figures and no exception.
  const [column, row] = GRID[dizhi] ?? [0, 0];
  const left = column * 100;
  const top = row * 80;
  return { left, right: left + 100, top, bottom: top + 80, cx: left + 50, cy: top + 40 };
}
const segment = (x1: number, y1: number, x2: number, y2: number) => ({
  start: { x: x1, y: y1 },
  end: { x: x2, y: y2 },
});

/* Every figure is read off the board: the centre panel reaches from (100, 80) to (300, 240). */
it.each([
  ['午', '子', segment(150, 80, 250, 240)],
  ['子', '午', segment(250, 240, 150, 80)],
  ['未', '丑', segment(250, 80, 150, 240)],
  ['卯', '酉', segment(100, 200, 300, 120)],
  ['戌', '辰', segment(300, 200, 100, 120)],
  ['寅', '申', segment(100, 240, 300, 80)],
  ['申', '寅', segment(300, 80, 100, 240)],
  ['巳', '亥', segment(100, 80, 300, 240)],
  ['亥', '巳', segment(300, 240, 100, 80)],
])('draws %s to %s across the centre panel', (from, to, line) => {
  // For 午 to 子 the line goes down, from the bottom middle of 午 at (150, 80) to the top middle of 子
  // at (250, 240). It slants because the two cells are in different columns.
  expect(lineEndpoints(palace(from), palace(to), to)).toEqual(line);
});

it.each([
  ['子', 250, 240],
  ['午', 150, 80],
  ['卯', 100, 200],
  ['酉', 300, 120],
  ['寅', 100, 240],
  ['巳', 100, 80],
  ['申', 300, 80],
  ['亥', 300, 240],
])('touches %s at its inner side', (dizhi, x, y) => {
  expect(sanFangPoint(palace(dizhi), dizhi)).toEqual({ x, y });
});

describe('short marks', () => {
  it.each([
    ['子', 2, 0, segment(240, 240, 231, 219.5)],
    ['子', 2, 1, segment(260, 240, 251, 219.5)],
    ['未', 1, 0, segment(250, 80, 241, 100.5)],
    ['辰', 1, 0, segment(98, 120, 116, 129)],
    ['酉', 3, 0, segment(300, 100, 282, 109)],
    ['寅', 1, 0, segment(100, 240, 111, 225.5)],
    ['寅', 2, 1, segment(110, 240, 121, 224.5)],
    ['巳', 2, 0, segment(100, 90, 111, 105.5)],
    ['申', 2, 1, segment(290, 80, 279, 95.5)],
    ['亥', 2, 0, segment(300, 230, 289, 214.5)],
  ])('points inwards from %s, %d marks, index %d', (dizhi, count, index, mark) => {
    // Marks of one side are 20 apart and centred on it: two marks of 子, whose middle is x = 250,
    // start at 240 and 260. At a corner palace they spread along its edges instead.
    expect(shortInner(palace(dizhi), dizhi, count, index, SHORT_GEO)).toEqual(mark);
  });

  it.each([
    ['丑', 1, 0, segment(149, 319, 140, 339.5)],
    ['午', 1, 0, segment(150, 0, 141, -20.5)],
    ['卯', 2, 1, segment(0, 210, -18, 219)],
    ['戌', 1, 0, segment(400, 200, 418, 209)],
    ['寅', 2, 1, segment(0, 302, -15.5, 317.5)],
    ['申', 2, 1, segment(400, 18, 415.5, 2.5)],
  ])('points outwards from %s, %d marks, index %d', (dizhi, count, index, mark) => {
    // Tips lie outside the board, hence the negative figures at the top and left and those above
    // 400 or 320 at the right and bottom.
    expect(shortOuter(palace(dizhi), dizhi, count, index, SHORT_GEO)).toEqual(mark);
  });

  it.each(['寅', '巳', '申', '亥'])('keeps four inner marks of %s apart', (dizhi) => {
    const starts = [0, 1, 2, 3].map((i) => shortInner(palace(dizhi), dizhi, 4, i, SHORT_GEO).start);
    // The points are compared as strings because a Set tells objects apart by identity, so four
    // equal points would still count as four.
    expect(new Set(starts.map(({ x, y }) => `${x},${y}`)).size).toBe(4);
  });

  it('writes beyond the tip, also of a mark without length', () => {
    expect(markPos({ x: 0, y: 0 }, { x: 0, y: 20 }, SHORT_GEO)).toEqual({ x: 0, y: 35 });
    // A mark without length has no direction, so the text is expected straight below it, and not
    // at NaN.
    expect(markPos({ x: 7, y: 7 }, { x: 7, y: 7 }, SHORT_GEO_COMPACT)).toEqual({ x: 7, y: 11 });
  });
});

it.each([
  ['子', true, 112 + 20, 92],
  ['子', false, 112 + 20, 113],
  ['未', true, 112 + 20, 87],
  ['卯', true, 108, 76 + 30],
  ['酉', true, 76, 92 + 30],
  ['巳', true, 108 + 20, 124],
  ['亥', true, 84 - 20, 84],
])('writes the third text of a line to %s beside its end', (to, fromAbove, x, y) => {
  // Index 2 adds two steps, 20 across or 30 down. For 卯 that gives x = 100 + 8 and y = 100 - 24 +
  // 30 = 106. Only palaces at the top and bottom depend on fromAbove.
  expect(innerTextPos(to, { x: 100, y: 100 }, 2, fromAbove, 10, 15)).toEqual({ x, y });
});

it.each([
  [50, 6],
  [200, 14.8],
  [400, 20],
  [NaN, 6],
])('spaces texts of a cell of %d px by %d', (cell, size) => {
  // A cell of 50 would give 3.7 and is raised to 6, while 400 would give 29.6 and is cut to 20.
  expect(zihuaMarkFontSize(cell)).toBeCloseTo(size);
});

describe('labels of flying lines', () => {
  const line = segment(0, 100, 200, 100);
  const size = { width: 40, height: 10 };

  it('stand over the middle while nothing is written there', () => {
    // The middle place costs nothing, so no other can beat it; the baseline is 8 above the line.
    expect(labelSpot(line, size, [])).toEqual({ x: 100, y: 92 });
  });

  it('move off a star name', () => {
    const star = { left: 90, right: 110, top: 70, bottom: 110, weight: 3 };
    const { x } = labelSpot(line, size, [star]);
    // x is the middle of a label 40 wide, so its edges are at x - 20 and x + 20. Sliding along the
    // line to x = 65 costs 0.07, less than lifting the label clear of the star.
    expect(x + 20 <= 90 || x - 20 >= 110).toBe(true);
  });
});
