export interface Point {
  x: number;
  y: number;
}

/** A card in a drawing, by its centre. */
export interface Rect {
  cx: number;
  cy: number;
  w: number;
  h: number;
}

/**
 * The point where a line from a card's centre to `towards` leaves the card and the margin around
 * it.
 */
export function edgePointOf({ cx, cy, w, h }: Rect, towards: Point, margin = 0): Point {
  const dx = towards.x - cx;
  const dy = towards.y - cy;
  if (dx === 0 && dy === 0) return { x: cx, y: cy };
  const toSide = (w / 2 + margin) / Math.abs(dx);
  const toEnd = (h / 2 + margin) / Math.abs(dy);
  const part = Math.min(toSide, toEnd);
  return { x: cx + dx * part, y: cy + dy * part };
}
