export interface Point {
  x: number;
  y: number;
}

const TURN = 2 * Math.PI;

/** The angle starts at the top and grows clockwise. */
export function polarPoint(cx: number, cy: number, radius: number, angle: number): Point {
  return { x: cx + radius * Math.sin(angle), y: cy - radius * Math.cos(angle) };
}

const written = ({ x, y }: Point) => `${x.toFixed(2)},${y.toFixed(2)}`;

export const toPolygonPoints = (points: readonly Point[]): string => points.map(written).join(' ');

export function linePath(points: readonly Point[]): string {
  return points.map((point, i) => `${i === 0 ? 'M' : 'L'}${written(point)}`).join('');
}

/** A curve through every point: a Catmull-Rom spline. */
export function smoothLinePath(points: readonly Point[]): string {
  if (points.length < 3) return linePath(points);
  const towards = (from: Point, before: Point, after: Point): Point => ({
    x: from.x + (after.x - before.x) / 6,
    y: from.y + (after.y - before.y) / 6,
  });
  const curves = points.slice(1).map((end, i) => {
    const start = points[i]!;
    const out = towards(start, points[i - 1] ?? start, end);
    const into = towards(end, points[i + 2] ?? end, start);
    return `C${written(out)} ${written(into)} ${written(end)}`;
  });
  return linePath(points.slice(0, 1)) + curves.join('');
}

interface Ring {
  cx: number;
  cy: number;
  outer: number;
  /** 0 for a full disc. */
  inner: number;
}

/** A slice from one angle to another. */
export function arcPath(ring: Ring, start: number, end: number): string {
  const sweep = end - start;
  if (Math.abs(sweep) < 1e-9) return '';
  if (Math.abs(sweep) < TURN - 1e-9) return slicePath(ring, start, end);
  // SVG draws nothing if an arc ends where it starts, so a full circle needs two arcs.
  const middle = start + sweep / 2;
  return `${slicePath(ring, start, middle)} ${slicePath(ring, middle, end)}`;
}

function slicePath({ cx, cy, outer, inner }: Ring, start: number, end: number): string {
  const at = (radius: number, angle: number) => {
    const { x, y } = polarPoint(cx, cy, radius, angle);
    return `${x},${y}`;
  };
  const isLong = Math.abs(end - start) > Math.PI ? 1 : 0;
  const rim = `${at(outer, start)}A${outer},${outer} 0 ${isLong} 1 ${at(outer, end)}`;
  if (inner <= 0) return `M${cx},${cy}L${rim}Z`;
  return `M${rim}L${at(inner, end)}A${inner},${inner} 0 ${isLong} 0 ${at(inner, start)}Z`;
}
