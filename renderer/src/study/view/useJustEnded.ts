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
    const ended = (endedAt.current = performance.now());
    // Whoever has pressed or typed anything since then has seen the new button. The press that has
    // ended the answer doesn't count, even if it is the first one since the answer before.
    setTimeout(() => {
      const forget = () => {
        if (endedAt.current === ended) endedAt.current = -Infinity;
      };
      for (const name of ['click', 'input']) window.addEventListener(name, forget, { once: true });
    });
  });
  useLayoutEffect(() => (isBusy ? () => end(place) : undefined), [isBusy, place]);
  /** The click count of a key is 0. */
  return ({ detail, timeStamp }: { detail: number; timeStamp: number }): boolean =>
    detail > 0 && timeStamp - endedAt.current < STOPPING_MS;
}
