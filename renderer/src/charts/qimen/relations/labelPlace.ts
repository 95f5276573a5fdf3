import type { Point, Rect } from '../../edgePoint';
import { emsOf } from './textSize';

/** The distance between a line's middle and its label, the same at every scale. */
const LABEL_DISTANCE = 14;
export const LABEL_SIZE = 11.5;

/** Start, control point and end of a curve. It is straight if its control point is the middle. */
export type Line = readonly [Point, Point, Point];

/** What a label must not cover, and the lines to which it must not seem to belong. */
interface Surroundings {
  palace: Point;
  taken: readonly Rect[];
  others: readonly Line[];
}

/**
 * Places the label beside the middle of its line, on the side away from the palace. If a card,
 * another label or another line is in the way, it takes the nearest place along the line where none
 * is, and if there is none beside the line, on it.
 *
 * @param em The size of the text as it is drawn.
 */
export function labelPlace(
  text: string,
  line: Line,
  { palace, taken, others }: Surroundings,
  em: number,
): Rect {
  const [w, h] = [emsOf(text) * em, em];
  const beside = PLACES.map(([part, side]) => {
    const on = pointAt(line, part);
    const n = normalAt(line, part);
    // For a line to the palace itself this is 0 except for rounding errors.
    const inwards = n.x * (on.x - palace.x) + n.y * (on.y - palace.y) < -0.001;
    // Long labels beside a steep line stand further away, so that it doesn't run through them.
    const reach = (Math.abs(n.x) * w + Math.abs(n.y) * h) / 2 + 5;
    const away = (inwards ? -side : side) * Math.max(LABEL_DISTANCE, reach);
    return { cx: on.x + n.x * away, cy: on.y + n.y * away, w, h };
  });
  const isFree = (place: Rect) =>
    !taken.some((other) => touch(place, other)) &&
    !others.some((other) => distanceTo(other, place) <= distanceTo(line, place));
  const upon = PLACES.map(([part]) => {
    const { x: cx, y: cy } = pointAt(line, part);
    return { cx, cy, w, h };
  });
  return [...beside, ...upon].find(isFree) ?? beside[0]!;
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

function pointAt([a, via, b]: Line, part: number): Point {
  const [first, second, third] = [(1 - part) ** 2, 2 * part * (1 - part), part ** 2];
  return {
    x: a.x * first + via.x * second + b.x * third,
    y: a.y * first + via.y * second + b.y * third,
  };
}

function normalAt([a, via, b]: Line, part: number): Point {
  const dx = (via.x - a.x) * (1 - part) + (b.x - via.x) * part;
  const dy = (via.y - a.y) * (1 - part) + (b.y - via.y) * part;
  const length = Math.hypot(dx, dy) || 1;
  return { x: -dy / length, y: dx / length };
}

const STEPS = [0, 1, 2, 3, 4, 5, 6, 7];

/** From a line to the middle of a label. */
function distanceTo(line: Line, { cx, cy }: Rect): number {
  const distances = STEPS.map((step) => {
    const a = pointAt(line, step / STEPS.length);
    const b = pointAt(line, (step + 1) / STEPS.length);
    const [dx, dy] = [b.x - a.x, b.y - a.y];
    const part = ((cx - a.x) * dx + (cy - a.y) * dy) / (dx * dx + dy * dy || 1);
    const on = Math.max(0, Math.min(1, part));
    return Math.hypot(cx - a.x - dx * on, cy - a.y - dy * on);
  });
  return Math.min(...distances);
}

const touch = (one: Rect, other: Rect) =>
  Math.abs(one.cx - other.cx) < (one.w + other.w) / 2 &&
  Math.abs(one.cy - other.cy) < (one.h + other.h) / 2;
