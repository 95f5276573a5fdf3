import type { Point } from './shapes';

const PALETTE_POS_KEY = 'vdl.palette.pos';

/** Keeps the panel where the user can reach its head. */
export function clampPanelPos({ x, y }: Point, width: number): Point {
  return {
    x: Math.max(8, Math.min(innerWidth - width - 22, x)),
    y: Math.max(8, Math.min(innerHeight - 56, y)),
  };
}

/**
 * The last position of the panel, also from an earlier window. Null if the user has never moved it.
 */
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
    // The panel then appears at its default position the next time.
  }
}
