import type { Point, Rect } from '../../edgePoint';
import { emsOf, MOST_GROWTH, textSizeOf } from './textSize';

/** The distance between a line's middle and its label, the same at every scale. */
const LABEL_DISTANCE = 14;
export const LABEL_SIZE = 11.5;

export interface LineLabel {
  /** One row, or one row per relation if a single one finds no free place. */
  rows: readonly string[];
  rect: Rect;
}

/**
 * Places the label beside the middle of its line, on the side away from the palace. If a card or
 * another label is in the way of the text at its largest, it tries other places.
 */
export function labelPlace(
  relations: readonly string[],
  [a, b]: readonly [Point, Point],
  palace: Point,
  taken: readonly Rect[],
  k: number,
): LineLabel {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const length = Math.hypot(dx, dy) || 1;
  const m = { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 };
  const n = { x: -dy / length, y: dx / length };
  // For a line to the palace itself this is 0 except for rounding errors.
  const inwards = n.x * (m.x - palace.x) + n.y * (m.y - palace.y) < -0.001;
  const away = inwards ? -1 : 1;
  const places = PLACES.map(([part, side, distance = LABEL_DISTANCE]) => ({
    cx: a.x + dx * part + n.x * side * away * distance,
    cy: a.y + dy * part + n.y * side * away * distance,
  }));
  const em = textSizeOf(LABEL_SIZE, k) * MOST_GROWTH;
  const labels = [[relations.join('·')], relations].flatMap((rows) => {
    const size = { w: Math.max(...rows.map(emsOf)) * em, h: rows.length * em };
    return places.map((place) => ({ rows, rect: { ...place, ...size } }));
  });
  return labels.find(({ rect }) => !taken.some((other) => touch(rect, other))) ?? labels[0]!;
}

/** Part of the way along the line, side, and distance. The first free place is taken. */
const PLACES: readonly (readonly [number, number, number?])[] = [
  [0.5, 1],
  [0.5, -1],
  [0.7, -1],
  [0.7, 1],
  [0.3, 1],
  [0.3, -1],
  [0.8, 1],
  [0.8, -1],
  [0.2, 1],
  [0.2, -1],
  [0.5, 1, 28],
  [0.5, -1, 28],
];

const touch = (one: Rect, other: Rect) =>
  Math.abs(one.cx - other.cx) < (one.w + other.w) / 2 &&
  Math.abs(one.cy - other.cy) < (one.h + other.h) / 2;
