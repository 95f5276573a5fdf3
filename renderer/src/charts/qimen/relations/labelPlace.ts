import type { Point, Rect } from '../../edgePoint';
import { emsOf } from './textSize';

/** The distance between a line's middle and its label, the same at every scale. */
const LABEL_DISTANCE = 14;
export const LABEL_SIZE = 11.5;

export type Line = readonly [Point, Point];

/** What a label must not cover, and the lines to which it must not seem to belong. */
interface Surroundings {
  palace: Point;
  taken: readonly Rect[];
  others: readonly Line[];
}

/**
 * Places the label beside the middle of its line, on the side away from the palace. If a card,
 * another label or another line is in the way, it takes the nearest place along the line where none
 * is.
 *
 * @param em The size of the text as it is drawn.
 */
export function labelPlace(
  text: string,
  line: Line,
  { palace, taken, others }: Surroundings,
  em: number,
): Rect {
  const [a, b] = line;
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const length = Math.hypot(dx, dy) || 1;
  const m = { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 };
  const n = { x: -dy / length, y: dx / length };
  // For a line to the palace itself this is 0 except for rounding errors.
  const inwards = n.x * (m.x - palace.x) + n.y * (m.y - palace.y) < -0.001;
  const away = inwards ? -LABEL_DISTANCE : LABEL_DISTANCE;
  const places = PLACES.map(([part, side]) => ({
    cx: a.x + dx * part + n.x * side * away,
    cy: a.y + dy * part + n.y * side * away,
    w: emsOf(text) * em,
    h: em,
  }));
  const isFree = (place: Rect) =>
    !taken.some((other) => touch(place, other)) &&
    !others.some((other) => distanceTo(other, place) <= distanceTo(line, place));
  return places.find(isFree) ?? places[0]!;
}

/** Part of the way along the line, and side: from the middle to both ends. */
const PLACES: readonly (readonly [number, number])[] = [
  0, 0.05, 0.1, 0.15, 0.2, 0.25, 0.3, 0.35, 0.4,
].flatMap((off) => [
  [0.5 + off, 1],
  [0.5 + off, -1],
  [0.5 - off, 1],
  [0.5 - off, -1],
]);

/** From a line to the middle of a label. */
function distanceTo([a, b]: Line, { cx, cy }: Rect): number {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const part = ((cx - a.x) * dx + (cy - a.y) * dy) / (dx * dx + dy * dy || 1);
  const on = Math.max(0, Math.min(1, part));
  return Math.hypot(cx - a.x - dx * on, cy - a.y - dy * on);
}

const touch = (one: Rect, other: Rect) =>
  Math.abs(one.cx - other.cx) < (one.w + other.w) / 2 &&
  Math.abs(one.cy - other.cy) < (one.h + other.h) / 2;
