import { useLayoutEffect, useRef } from 'react';

/** How long after the end of an answer a press may still have been meant for 停止. */
export const STOPPING_MS = 500;

/**
 * For a button that takes the place of 停止. The returned function tells whether a press on it was
 * still meant for 停止.
 */
export function useJustEnded(isBusy: boolean): (event: { timeStamp: number }) => boolean {
  const endedAt = useRef(-Infinity);
  useLayoutEffect(() => {
    if (!isBusy) return;
    return () => {
      endedAt.current = performance.now();
      // Whoever has pressed anything since then has seen the new button.
      window.addEventListener('click', () => (endedAt.current = -Infinity), { once: true });
    };
  }, [isBusy]);
  return ({ timeStamp }) => timeStamp - endedAt.current < STOPPING_MS;
}
