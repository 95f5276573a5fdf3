import { type PointerEvent, useRef } from 'react';

export interface Point {
  left: number;
  top: number;
}

interface Travel {
  x: number;
  y: number;
}

/**
 * Follows the pointer from a press on an element until its release, also outside the window.
 * Presses on buttons inside the element are ignored.
 */
export function useDrag(
  /** Returning false ends the drag before the release. */
  onMove: (travel: Travel, event: PointerEvent) => boolean | void,
  onStart = () => {},
) {
  const from = useRef<Travel | null>(null);
  const end = () => void (from.current = null);
  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (event.button !== 0) return;
      const button = (event.target as Element).closest('button');
      if (button && button !== event.currentTarget) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      from.current = { x: event.clientX, y: event.clientY };
      onStart();
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      const start = from.current;
      if (!start) return;
      const goesOn = onMove({ x: event.clientX - start.x, y: event.clientY - start.y }, event);
      if (goesOn === false) end();
    },
    onPointerUp: end,
    onPointerCancel: end,
  };
}
