/** The size of a window for a torn-off tab. */
export const FLOAT_SIZE = { width: 1100, height: 760 };
/** The pointer's position in the new window, on its title bar. */
const GRIP = { x: 80, y: 12 };

/** The visible part of a screen; `availLeft` and `availTop` are missing in the types of the DOM. */
export interface ScreenRoom {
  availLeft: number;
  availTop: number;
  availWidth: number;
  availHeight: number;
}

/**
 * The position of the new window when a tab is dropped outside: with its title bar under the
 * pointer, and completely on the screen. A page knows only the size of its own screen, so on
 * another one only the title bar is sure to be visible.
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
