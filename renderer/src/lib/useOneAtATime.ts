import { useLayoutEffect, useRef, useState } from 'react';

/**
 * Runs one action at a time; another one meanwhile does nothing. The next can begin when the page
 * shows what the last one did: a key pressed before that would do the same once more.
 */
export function useOneAtATime() {
  const isRunning = useRef(false);
  const [ended, setEnded] = useState(0);
  useLayoutEffect(() => {
    isRunning.current = false;
  }, [ended]);

  return async <Result>(action: () => Promise<Result>): Promise<Result | undefined> => {
    if (isRunning.current) return undefined;
    isRunning.current = true;
    try {
      return await action();
    } finally {
      setEnded((count) => count + 1);
    }
  };
}
