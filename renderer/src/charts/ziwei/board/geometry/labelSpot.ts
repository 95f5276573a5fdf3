import type { Point, Rect, Segment } from './shapes';

export interface LabelSize {
  width: number;
  height: number;
}

/** A text that labels should not cover; more weight keeps them further off. */
export interface WrittenArea extends Rect {
  weight: number;
}

/** From a point of the line to the baseline of a label over it, and of one under it. */
const OVER = -8;
const UNDER = 18;
/** Places along a line, from its middle outwards. */
const PLACES = Array.from(
  { length: 29 },
  (_, i) => 0.5 + (i % 2 ? -1 : 1) * Math.ceil(i / 2) * 0.025,
);

/**
 * Anchor of a line's label: over the middle, or further along the line or under it when that
 * covers less of what is written there.
 */
export function labelSpot(line: Segment, size: LabelSize, written: readonly WrittenArea[]): Point {
  const area = size.width * size.height;
  let best: Point = line.start;
  let least = Infinity;
  for (const lift of [OVER, UNDER]) {
    for (const place of PLACES) {
      const at = {
        x: line.start.x + (line.end.x - line.start.x) * place,
        y: line.start.y + (line.end.y - line.start.y) * place + lift,
      };
      const box = labelBox(at, size);
      const covered = written.reduce((sum, rect) => sum + overlap(box, rect) * rect.weight, 0);
      const cost = covered / area + Math.abs(place - 0.5) / 2 + (lift === UNDER ? 0.2 : 0);
      if (cost < least) {
        least = cost;
        best = at;
      }
    }
  }
  return best;
}

/** What a label covers that is centred on `at`, its baseline. */
export function labelBox(at: Point, { width, height }: LabelSize): Rect {
  return {
    left: at.x - width / 2,
    right: at.x + width / 2,
    top: at.y - height,
    bottom: at.y + height / 4,
  };
}

function overlap(a: Rect, b: Rect): number {
  const width = Math.min(a.right, b.right) - Math.max(a.left, b.left);
  const height = Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top);
  return width > 0 && height > 0 ? width * height : 0;
}
