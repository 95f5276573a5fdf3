import { useLayoutEffect, useRef } from 'react';
import type { MouseEvent } from 'react';

type AnyMouseEvent = Pick<MouseEvent, 'preventDefault' | 'stopPropagation'>;

function keepAway(event: AnyMouseEvent): void {
  event.preventDefault();
  event.stopPropagation();
}

/**
 * Keeps a dialog or menu and what lies below it apart when somebody double-clicks. The second half
 * of the double click that opened it would meet the area beside it or a button, and close or answer
 * what nobody has read; that of the one that closed it would open or delete what lay behind.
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

/** Until the next press that begins anew. */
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
