import { useCallback, useLayoutEffect, useRef } from 'react';

/** Returns a function that stays the same and calls the `fn` of the last render. */
export function useStable<Args extends unknown[], Result>(
  fn: (...args: Args) => Result,
): (...args: Args) => Result {
  const latest = useRef(fn);
  useLayoutEffect(() => {
    latest.current = fn;
  });
  return useCallback((...args: Args) => latest.current(...args), []);
}
