import type { ZihuaLine } from '../../types';
import { centerOf, clampNum, type Point, type Rect, type Segment } from './shapes';

const ZIHUA_SPREAD_MIN = 3.5;
const ZIHUA_SPREAD_MAX = 9;
const ZIHUA_SPREAD_RATIO = 0.055;

/** Below this a direction component or a length counts as zero. */
const TINY = 1e-9;
/** How far beyond an edge's end a crossing still counts as on the edge. */
const EDGE_SLACK = 1e-6;

/** Place of a line among the lines that share its axis, in either direction. */
export interface SpreadSlot {
  rank: number;
  count: number;
  /** The line runs against its group's axis direction. */
  reversed: boolean;
}

/** Distance between neighbouring lines of one axis, for a cell of this size. */
export function zihuaSpreadGap(width: number, height: number): number {
  const base = Math.min(width, height);
  if (!Number.isFinite(base) || base <= 0) return ZIHUA_SPREAD_MIN;
  return clampNum(base * ZIHUA_SPREAD_RATIO, ZIHUA_SPREAD_MIN, ZIHUA_SPREAD_MAX);
}

/** Sideways offsets of `count` lines, centred on the line that is not moved. */
export function zihuaSpreadOffsets(count: number, gap: number): number[] {
  const n = Number.isFinite(count) ? Math.max(1, Math.trunc(count)) : 1;
  const step = Number.isFinite(gap) ? gap : 0;
  return Array.from({ length: n }, (_, i) => (i - (n - 1) / 2) * step);
}

/** The pair of palaces that a line joins, the same for both directions. */
export function innerAxisOf(line: ZihuaLine): { key: string; reversed: boolean } {
  const reversed = line.from > line.to;
  return { key: reversed ? line.to + line.from : line.from + line.to, reversed };
}

export function zihuaSpreadSlots(lines: readonly ZihuaLine[]): SpreadSlot[] {
  const sizes = new Map<string, number>();
  const ranked = lines.map((line) => {
    const { key, reversed } = innerAxisOf(line);
    const rank = sizes.get(key) ?? 0;
    sizes.set(key, rank + 1);
    return { key, rank, reversed };
  });
  return ranked.map(({ key, rank, reversed }) => ({ rank, count: sizes.get(key) ?? 1, reversed }));
}

export function offsetSpreadSegment(start: Point, end: Point, offset: number): Segment {
  const dx = end.x - start.x;
  const dy = end.y - start.y;
  const length = Math.hypot(dx, dy);
  if (offset === 0 || !Number.isFinite(offset) || length === 0) return { start, end };
  const move = { x: (-dy / length) * offset, y: (dx / length) * offset };
  return {
    start: { x: start.x + move.x, y: start.y + move.y },
    end: { x: end.x + move.x, y: end.y + move.y },
  };
}

/** Where the line through `p` crosses the border nearest to `p`, before or behind it. */
export function clipLineToRectBorder(rect: Rect, p: Point, dir: Point): Point | null {
  const crossings: { t: number; at: Point }[] = [];
  if (Math.abs(dir.x) > TINY) {
    for (const edge of [rect.left, rect.right]) {
      const t = (edge - p.x) / dir.x;
      const y = p.y + t * dir.y;
      if (y >= rect.top - EDGE_SLACK && y <= rect.bottom + EDGE_SLACK)
        crossings.push({ t, at: { x: edge, y: clampNum(y, rect.top, rect.bottom) } });
    }
  }
  if (Math.abs(dir.y) > TINY) {
    for (const edge of [rect.top, rect.bottom]) {
      const t = (edge - p.y) / dir.y;
      const x = p.x + t * dir.x;
      if (x >= rect.left - EDGE_SLACK && x <= rect.right + EDGE_SLACK)
        crossings.push({ t, at: { x: clampNum(x, rect.left, rect.right), y: edge } });
    }
  }
  let nearest: { t: number; at: Point } | null = null;
  for (const crossing of crossings) {
    if (!Number.isFinite(crossing.t + crossing.at.x + crossing.at.y)) continue;
    if (!nearest || Math.abs(crossing.t) < Math.abs(nearest.t)) nearest = crossing;
  }
  return nearest?.at ?? null;
}

/** Puts a line's end onto the border of its palace: along the line, else to the nearest point. */
export function snapSpreadEndpointToBorder(rect: Rect, p: Point, dir?: Point): Point {
  const { left, right, top, bottom } = rect;
  if (![p.x, p.y, left, right, top, bottom].every(Number.isFinite)) return p;
  if (dir) {
    const length = Math.hypot(dir.x, dir.y);
    const hit =
      Number.isFinite(length) && length > TINY ? clipLineToRectBorder(rect, p, dir) : null;
    if (hit) return hit;
  }
  const center = centerOf(rect);
  const inside = { x: clampNum(p.x, left, right), y: clampNum(p.y, top, bottom) };
  const onHorizontal = { x: inside.x, y: p.y < center.y ? top : bottom };
  const onVertical = { x: p.x < center.x ? left : right, y: inside.y };
  const withinX = inside.x === p.x;
  const withinY = inside.y === p.y;
  if (withinX && withinY)
    return distance(p, onHorizontal) <= distance(p, onVertical) ? onHorizontal : onVertical;
  if (withinX) return onHorizontal;
  return withinY ? onVertical : inside;
}

/**
 * Moves a line to its place among the lines of its axis and puts both ends back onto the borders
 * of their palaces. Lines that run the other way have the opposite normal, so their offset is
 * negated: all lines of an axis then lie side by side in one band.
 */
export function spreadLine(line: Segment, from: Rect, to: Rect, slot: SpreadSlot): Segment {
  const cell = Math.min(
    from.right - from.left,
    from.bottom - from.top,
    to.right - to.left,
    to.bottom - to.top,
  );
  const offset = zihuaSpreadOffsets(slot.count, zihuaSpreadGap(cell, cell))[slot.rank] ?? 0;
  const moved = offsetSpreadSegment(line.start, line.end, slot.reversed ? -offset : offset);
  const dir = { x: line.end.x - line.start.x, y: line.end.y - line.start.y };
  return {
    start: snapSpreadEndpointToBorder(from, moved.start, dir),
    end: snapSpreadEndpointToBorder(to, moved.end, dir),
  };
}

function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.y - b.y);
}
