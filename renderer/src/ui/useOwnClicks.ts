import { useLayoutEffect, useRef } from 'react';
import type { MouseEvent } from 'react';

type AnyMouseEvent = Pick<MouseEvent, 'preventDefault' | 'stopPropagation'>;

function keepAway(event: AnyMouseEvent): void {
  event.preventDefault();
  event.stopPropagation();
}

/**
 * Stops a double click from acting twice when its first click opens or closes a dialog or menu.
 * After opening, the second click would hit a button or the mask and answer a question that nobody
 * has read. After closing, it would open or delete what is behind the dialog.
 */
export function useOwnClicks() {
  const hasBegun = useRef(false);
  useLayoutEffect(() => keepSecondHalfFromBelow, []);
  return {
    onMouseDownCapture(event: MouseEvent): void {
      hasBegun.current ||= event.detail !== 2;
      if (!hasBegun.current) keepAway(event);
    },
    onClickCapture(event: MouseEvent): void {
      if (!hasBegun.current && event.detail === 2) keepAway(event);
    },
  };
}

/** Ignores the second half of a double click on the whole page, until the next single press. */
function keepSecondHalfFromBelow(): void {
  const end = new AbortController();
  for (const name of ['mousedown', 'click', 'dblclick'] as const) {
    const hear = (event: globalThis.MouseEvent) => {
      if (event.detail > 1) keepAway(event);
      else if (name === 'mousedown') end.abort();
    };
    window.addEventListener(name, hear, { capture: true, signal: end.signal });
  }
}
