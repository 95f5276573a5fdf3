/**
 * Shapes that are drawn over a board, in pixels from the drawing's top left corner. Later shapes
 * are above earlier ones.
 */
export interface Point {
  x: number;
  y: number;
}

export interface Box extends Point {
  w: number;
  h: number;
}

export interface TextFont {
  family: string;
  size: number;
  bold: boolean;
}

interface SpannedShape {
  type: 'arrow' | 'line' | 'rect' | 'ellipse';
  /** The point where the user started to draw. */
  x1: number;
  y1: number;
  x2: number;
  y2: number;
  color: string;
  width: number;
  /** Only for rectangles and ellipses. */
  filled: boolean;
}

interface FreehandShape {
  type: 'freehand';
  points: readonly Point[];
  color: string;
  width: number;
}

export interface TextShape {
  type: 'text';
  /** The left end of the baseline. */
  x1: number;
  y1: number;
  text: string;
  color: string;
  font: TextFont;
}

export type DrawingShape = SpannedShape | FreehandShape | TextShape;

export function boxBetween(a: Point, b: Point): Box {
  return {
    x: Math.min(a.x, b.x),
    y: Math.min(a.y, b.y),
    w: Math.abs(b.x - a.x),
    h: Math.abs(b.y - a.y),
  };
}

/** The bounding box of a shape. That of a text is estimated with one square for each character. */
export function boundsOf(shape: DrawingShape): Box {
  if (shape.type === 'text') {
    const { x1, y1, text, font } = shape;
    return { x: x1, y: y1 - font.size, w: text.length * font.size, h: font.size };
  }
  if (shape.type === 'freehand') {
    const xs = shape.points.map(({ x }) => x);
    const ys = shape.points.map(({ y }) => y);
    const least = { x: Math.min(...xs), y: Math.min(...ys) };
    return boxBetween(least, { x: Math.max(...xs), y: Math.max(...ys) });
  }
  return boxBetween({ x: shape.x1, y: shape.y1 }, { x: shape.x2, y: shape.y2 });
}

/** Returns a copy that is moved by `dx` and `dy`. */
export function movedBy(shape: DrawingShape, dx: number, dy: number): DrawingShape {
  if (shape.type === 'freehand') {
    return { ...shape, points: shape.points.map(({ x, y }) => ({ x: x + dx, y: y + dy })) };
  }
  const start = { x1: shape.x1 + dx, y1: shape.y1 + dy };
  if (shape.type === 'text') return { ...shape, ...start };
  return { ...shape, ...start, x2: shape.x2 + dx, y2: shape.y2 + dy };
}

export const centerOf = ({ x, y, w, h }: Box): Point => ({ x: x + w / 2, y: y + h / 2 });

export function startOf(shape: DrawingShape): Point {
  return shape.type === 'freehand' ? shape.points[0]! : { x: shape.x1, y: shape.y1 };
}

/** Maps a point to its place on the changed board, and tells by what factor the board has grown. */
export type Carry = (p: Point) => Point & { scale: number };

export function carriedShape(shape: DrawingShape, carry: Carry): DrawingShape {
  const { x: x1, y: y1, scale } = carry(startOf(shape));
  if (shape.type === 'text') {
    return { ...shape, x1, y1, font: { ...shape.font, size: shape.font.size * scale } };
  }
  const width = shape.width * scale;
  if (shape.type === 'freehand') return { ...shape, width, points: shape.points.map(carry) };
  const { x: x2, y: y2 } = carry({ x: shape.x2, y: shape.y2 });
  return { ...shape, x1, y1, x2, y2, width };
}

export const carriedBox = ({ x, y, w, h }: Box, carry: Carry): Box =>
  boxBetween(carry({ x, y }), carry({ x: x + w, y: y + h }));

export const distance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y);

function distToSeg(p: Point, a: Point, b: Point): number {
  const [dx, dy] = [b.x - a.x, b.y - a.y];
  const length2 = dx * dx + dy * dy;
  if (length2 === 0) return distance(p, a);
  const t = Math.min(1, Math.max(0, ((p.x - a.x) * dx + (p.y - a.y) * dy) / length2));
  return distance(p, { x: a.x + t * dx, y: a.y + t * dy });
}

/** The distance at which a click still hits a shape. */
const TOL = 6;

const isWithin = (p: Point, { x, y, w, h }: Box, by: number) =>
  p.x >= x - by && p.x <= x + w + by && p.y >= y - by && p.y <= y + h + by;

export function hitShape(shape: DrawingShape, p: Point): boolean {
  if (shape.type === 'freehand') {
    const { points } = shape;
    return points.some((point, i) => i > 0 && distToSeg(p, points[i - 1]!, point) <= TOL);
  }
  if (shape.type === 'arrow' || shape.type === 'line') {
    return distToSeg(p, { x: shape.x1, y: shape.y1 }, { x: shape.x2, y: shape.y2 }) <= TOL;
  }
  const box = boundsOf(shape);
  if (shape.type === 'ellipse') {
    if (box.w === 0 || box.h === 0) return false;
    const [rx, ry] = [box.w / 2, box.h / 2];
    const across = (p.x - box.x - rx) / (rx + TOL);
    const down = (p.y - box.y - ry) / (ry + TOL);
    return across * across + down * down <= 1;
  }
  if (!isWithin(p, box, TOL)) return false;
  // An empty rectangle is hit only on its outline.
  if (shape.type === 'text' || shape.filled) return true;
  const beside = [p.x - box.x, p.x - box.x - box.w, p.y - box.y, p.y - box.y - box.h];
  return beside.some((gap) => Math.abs(gap) <= TOL);
}

/** The index of the topmost shape at this point, or −1. */
export const hitTest = (shapes: readonly DrawingShape[], p: Point): number =>
  shapes.findLastIndex((shape) => hitShape(shape, p));
