/** Of a window that holds a torn-out tab. */
export const FLOAT_SIZE = { width: 1100, height: 760 };
/** From its corner to where it is held by its title. */
const GRIP = { x: 80, y: 12 };

/** The visible part of a screen; `availLeft` and `availTop` are missing in the types of the DOM. */
export interface ScreenRoom {
  availLeft: number;
  availTop: number;
  availWidth: number;
  availHeight: number;
}

/**
 * Where the window goes when the tab is let go: its title under the pointer, and the whole of it on
 * the screen. A page knows only its own screen; on another one the title alone is sure to be seen.
 */
export function tornPlace(
  pointer: { x: number; y: number },
  { availLeft, availTop, availWidth, availHeight }: ScreenRoom = window.screen as Screen &
    ScreenRoom,
): { x: number; y: number } {
  const [right, bottom] = [availLeft + availWidth, availTop + availHeight];
  const x = pointer.x - GRIP.x;
  const y = pointer.y - GRIP.y;
  const isHere =
    pointer.x >= availLeft && pointer.x < right && pointer.y >= availTop && pointer.y < bottom;
  if (!isHere) return { x, y };
  return {
    x: Math.max(availLeft, Math.min(x, right - FLOAT_SIZE.width)),
    y: Math.max(availTop, Math.min(y, bottom - FLOAT_SIZE.height)),
  };
}
