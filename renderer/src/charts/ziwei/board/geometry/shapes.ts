export interface Point {
  x: number;
  y: number;
}

export interface Segment {
  start: Point;
  end: Point;
}

/** Pixels from the top left corner of the plate, y downwards. */
export interface Rect {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

export function clampNum(value: number, low: number, high: number): number {
  if (value < low) return low;
  return value > high ? high : value;
}

export function centerOf(rect: Rect): Point {
  return {
    x: rect.left + (rect.right - rect.left) / 2,
    y: rect.top + (rect.bottom - rect.top) / 2,
  };
}
