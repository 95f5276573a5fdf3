import { useRef } from 'react';
import type { MouseEvent } from 'react';

/**
 * Keeps the second half of the double click that opened a dialog or menu away from it: it would
 * meet the area beside it or a button, and close or answer what nobody has read.
 */
export function useOwnClicks() {
  const hasBegun = useRef(false);
  const keepAway = (event: MouseEvent) => {
    event.preventDefault();
    event.stopPropagation();
  };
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
