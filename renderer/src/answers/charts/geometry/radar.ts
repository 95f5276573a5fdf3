import { estimateLabelWidth } from './labels';
import { type Point, polarPoint } from './paths';

/** The distance of the labels from the rim. */
export const AXIS_LABEL_GAP = 14;
const SLACK = 3;
const LEAST_RADIUS = 24;
const MARGIN = 19;
const MOST_RINGS = 5;

/** The first axis points up, the others follow clockwise. */
export const axisAngle = (index: number, count: number): number => (2 * Math.PI * index) / count;

export function radarPoints(cx: number, cy: number, radius: number, count: number): Point[] {
  return Array.from({ length: count }, (_, i) => polarPoint(cx, cy, radius, axisAngle(i, count)));
}

/** The largest radius that leaves room for the labels. */
export function radarRadius(width: number, height: number, labels: readonly string[]): number {
  const limits = labels.map((label, i) => {
    const side = Math.abs(Math.sin(axisAngle(i, labels.length)));
    // Labels above and below the chart take no room at the sides.
    if (side < 0.01) return Infinity;
    return (width / 2 - estimateLabelWidth(label) - SLACK) / side - AXIS_LABEL_GAP;
  });
  return Math.max(LEAST_RADIUS, Math.min(height / 2 - MARGIN, ...limits));
}

/** The values of the rings: one for each point of a short scale, else four. */
export function radarRingValues(max: number): number[] {
  if (!(max > 0)) return [];
  const isShort = Number.isInteger(max) && max >= 2 && max <= MOST_RINGS;
  const count = isShort ? max : 4;
  return Array.from({ length: count }, (_, i) => ((i + 1) * max) / count);
}
