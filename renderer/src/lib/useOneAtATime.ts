import { useLayoutEffect, useRef, useState } from 'react';

/**
 * Runs one action at a time and ignores calls while one is running. The next can start once the
 * page has rendered the last result, so that a key pressed before that doesn't repeat the action.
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
