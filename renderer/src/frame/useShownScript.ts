import { useLayoutEffect } from 'react';
import { useApp } from '../app';
import { applyGlobalComplex, stopComplexObserver } from '../lib/chinese/display';

/** Shows this window in the characters that the user has chosen. */
export function useShownScript(): void {
  const complex = useApp((app) => app.complex);
  useLayoutEffect(() => {
    applyGlobalComplex(complex);
    return stopComplexObserver;
  }, [complex]);
}
