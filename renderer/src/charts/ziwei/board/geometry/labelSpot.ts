import type { Point, Rect, Segment } from './shapes';

export interface LabelSize {
  width: number;
  height: number;
}

/** Places along a line, from its middle outwards. */
const PLACES = Array.from(
  { length: 37 },
  (_, i) => 0.5 + (i % 2 ? -1 : 1) * Math.ceil(i / 2) * 0.025,
);
/** Between a line and its label, in pixels. */
const GAP = 8;
/** Larger distances of a label from its line, in heights of the label. */
const FURTHER = [0, 0.6, 1.2, 1.8];
/** Shifts of a label to the side, in widths of the label. A short line has few places along it. */
const ASIDE = [0, -0.5, 0.5, -1, 1];

/** The costs of places other than the best one. Covering a text costs at least 1. */
const PER_PLACE = 0.4;
const PER_LIFT = 0.12;
const PER_ASIDE = 0.9;

/**
 * Anchor of a line's label, on its baseline: above the middle of the line, or the nearest place
 * where the label covers no text.
 */
export function labelSpot(line: Segment, size: LabelSize, written: readonly Rect[]): Point {
  const { start, end } = line;
  const lifts = FURTHER.flatMap((more) => [
    -GAP - more * size.height,
    GAP + (more + ASCENT) * size.height,
  ]);
  const near = written.filter((rect) => overlap(rect, surroundings(line, size)) > 0);
  let best: Point = start;
  let least = Infinity;
  const shifts = ASIDE.flatMap((aside) => lifts.map((lift, i) => ({ aside, lift, i })));
  for (const { aside, lift, i } of shifts) {
    for (const place of PLACES) {
      let cost = Math.abs(place - 0.5) * PER_PLACE + i * PER_LIFT + Math.abs(aside) * PER_ASIDE;
      if (cost >= least) continue;
      const at = {
        x: start.x + (end.x - start.x) * place + aside * size.width,
        y: start.y + (end.y - start.y) * place + lift,
      };
      const box = labelBox(at, size);
      for (const rect of near) {
        const covered = overlap(box, rect);
        if (covered > 0) cost += 1 + covered / (size.width * size.height);
      }
      if (cost < least) {
        least = cost;
        best = at;
      }
    }
  }
  return best;
}

/** The part of a character above its baseline, and the margin at each side of the text. */
const ASCENT = 0.88;
const AIR = 0.1;

/** The rectangle of a label whose baseline has its middle at `at`. */
export function labelBox(at: Point, { width, height }: LabelSize): Rect {
  const side = width / 2 + height * AIR;
  return {
    left: at.x - side,
    right: at.x + side,
    top: at.y - height * (ASCENT + AIR / 2),
    bottom: at.y + height * (1 - ASCENT + AIR / 2),
  };
}

function surroundings({ start, end }: Segment, { width, height }: LabelSize): Rect {
  const reach = GAP + height * 3;
  return {
    left: Math.min(start.x, end.x) - width * 2,
    right: Math.max(start.x, end.x) + width * 2,
    top: Math.min(start.y, end.y) - reach,
    bottom: Math.max(start.y, end.y) + reach,
  };
}

function overlap(a: Rect, b: Rect): number {
  const width = Math.min(a.right, b.right) - Math.max(a.left, b.left);
  const height = Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top);
  return width > 0 && height > 0 ? width * height : 0;
}
