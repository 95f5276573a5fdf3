import type { ZihuaLine } from '../../types';
import type { Segment } from './shapes';
import { innerAxisOf } from './spread';

/** Place of a line among those that share its track. */
export interface Turn {
  count: number;
  /** Its piece in each round, counted from the line's own start. */
  turn: number;
}

/** A line that is drawn in pieces, with gaps for the other lines of its track. */
export interface PiecedLine extends Segment {
  piece: number;
  gap: number;
}

/**
 * Lines between two palaces share one track in both directions and take turns along it. Each
 * reaches its own end, so that its arrowhead has its colour. If two run the same way, the arrowhead
 * of the second one stands a piece before the tip.
 */
export function turnsOf(lines: readonly ZihuaLine[]): Turn[] {
  const axes = lines.map(innerAxisOf);
  return axes.map(({ key, reversed }, i) => {
    const count = axes.filter((other) => other.key === key).length;
    const before = axes
      .slice(0, i)
      .filter((other) => other.key === key && other.reversed === reversed).length;
    return { count, turn: count - 1 - before };
  });
}

/** The pieces of a track that are a line's own, each about `aim` long. */
export function inTurns({ start, end }: Segment, { count, turn }: Turn, aim: number): PiecedLine {
  const length = Math.hypot(end.x - start.x, end.y - start.y);
  const pieces = count * Math.max(2, Math.round(length / aim / count));
  const at = (place: number) => ({
    x: start.x + ((end.x - start.x) * place) / pieces,
    y: start.y + ((end.y - start.y) * place) / pieces,
  });
  const piece = length / pieces;
  return {
    start: at(turn),
    end: at(pieces - count + turn + 1),
    piece,
    gap: piece * (count - 1),
  };
}
