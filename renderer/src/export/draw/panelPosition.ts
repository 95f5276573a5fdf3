import type { Point } from './shapes';

const PALETTE_POS_KEY = 'vdl.palette.pos';

/** So that the panel can always be taken hold of. */
export function clampPanelPos({ x, y }: Point, width: number): Point {
  return {
    x: Math.max(8, Math.min(innerWidth - width - 22, x)),
    y: Math.max(8, Math.min(innerHeight - 56, y)),
  };
}

/** Where the user left it, in this window or in one before; null when it was never moved. */
export function readPanelPos(): Point | null {
  try {
    const { x, y } = JSON.parse(localStorage.getItem(PALETTE_POS_KEY) ?? '') as Partial<Point>;
    return Number.isFinite(x) && Number.isFinite(y) ? { x: x!, y: y! } : null;
  } catch {
    return null;
  }
}

export function storePanelPos(position: Point): void {
  try {
    localStorage.setItem(PALETTE_POS_KEY, JSON.stringify(position));
  } catch {
    // It then stands in its usual place the next time.
  }
}
