import { useEffectEvent, useLayoutEffect, useRef } from 'react';

/** How long after the end of an answer a press may still have been meant for 停止. */
const STOPPING_MS = 500;

/**
 * For a button that takes the place of 停止. The returned function tells whether a press on it was
 * still meant for 停止. `place` is the conversation: whoever has turned to another one, where nothing
 * is being answered, doesn't press 停止 there.
 */
export function useJustEnded(isBusy: boolean, place?: number) {
  const endedAt = useRef(-Infinity);
  const end = useEffectEvent((answeredIn?: number) => {
    if (answeredIn !== place) return;
    endedAt.current = performance.now();
    // Whoever has pressed or typed anything since then has seen the new button. The press that has
    // ended the answer doesn't count.
    setTimeout(() => {
      for (const name of ['click', 'input'])
        window.addEventListener(name, () => (endedAt.current = -Infinity), { once: true });
    });
  });
  useLayoutEffect(() => (isBusy ? () => end(place) : undefined), [isBusy, place]);
  /** The click count of a key is 0. */
  return ({ detail, timeStamp }: { detail: number; timeStamp: number }): boolean =>
    detail > 0 && timeStamp - endedAt.current < STOPPING_MS;
}
