/*
 * Paints the relation lines of a layout as quadratic curves with arrowheads, then their labels in
 * a second pass. Each line finds its relation again through its index into the edges, and both
 * passes take the colour from the same look, so a label matches its line. The edges must be the
 * same list from which the layout was built.
 */
import type { PalaceEdge } from '@vondrel/qimen';
import { useId } from 'react';
import { ArrowDefs, arrowOf } from '../../ArrowDefs';
import type { Point } from '../../edgePoint';
import { LABEL_SIZE } from './labelPlace';
import type { LayoutEdge } from './layout';
import { drawTypeOf, LEGEND, lookOf } from './lineLook';
import { RelationText } from './RelationText';
import { edgeTitleOf } from './relationTexts';

interface RelationLinesProps {
  lines: readonly LayoutEdge[];
  edges: readonly PalaceEdge[];
  k: number;
}

/**
 * Several types may share a colour, and the set keeps one of each for the arrowheads.
 */
const COLORS = [...new Set(LEGEND.map(({ color }) => color))];

/** Draws stronger relations above weaker ones, and all labels above the lines. */
export function RelationLines({ lines, edges, k }: RelationLinesProps) {
  // Keeps the arrowhead ids of several drawings on one page apart.
  const arrows = useId();
  // Sorts a copy, so the layout keeps its order; lines of equal layer stay in that order.
  const sorted = lines.toSorted((a, b) => lookOf(a.dominant).layer - lookOf(b.dominant).layer);
  return (
    <>
      <ArrowDefs prefix={arrows} colors={COLORS} />
      {sorted.map((line) => {
        // The layout leaves out edges without two cards, so a line's own position can't be used
        // here.
        const edge = edges[line.edgeIndex];
        const { color, width, dash } = lookOf(drawTypeOf(line, edge));
        const arrow = arrowOf(arrows, COLORS, color);
        // An end with an arrow stops 6 short, towards the control point, which is the curve's
        // direction there. An end at (300, 320) with its control point at (300, 283.5) moves to
        // (300, 314).
        const a = line.arrowAtSource ? towards(line.a, line.via, 6 * k) : line.a;
        const b = line.arrowAtTarget ? towards(line.b, line.via, 6 * k) : line.b;
        const way = `M${a.x} ${a.y}Q${line.via.x} ${line.via.y} ${b.x} ${b.y}`;
        return (
          <g key={line.key} className="qm-line" style={{ color }}>
            <title>{edgeTitleOf(line, edge)}</title>
            <path
              d={way}
              strokeWidth={width}
              strokeDasharray={dash}
              markerStart={line.arrowAtSource ? arrow : undefined}
              markerEnd={line.arrowAtTarget ? arrow : undefined}
            />
            <path d={way} className="qm-line-catch" />
          </g>
        );
      })}
      {sorted.map((line) => {
        const { color } = lookOf(drawTypeOf(line, edges[line.edgeIndex]));
        const { cx, cy, text } = line.label;
        return (
          <g key={line.key} className="qm-line" style={{ color }}>
            <RelationText x={cx} y={cy} size={LABEL_SIZE} k={k}>
              {text}
            </RelationText>
          </g>
        );
      })}
    </>
  );
}

/** The point at `distance` from `from` on the way to `to`. */
function towards(from: Point, to: Point, distance: number): Point {
  // If both points coincide, dividing by 1 instead of 0 returns the starting point rather than
  // NaN.
  const part = distance / (Math.hypot(to.x - from.x, to.y - from.y) || 1);
  return { x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part };
}
