import { type ComponentType, useEffect, useReducer, useState } from 'react';
import type { PageKey } from '../app';
import { PAGES } from './pages';

interface LoadedPage {
  key: PageKey;
  component: ComponentType;
}

const loaded = new Map<PageKey, LoadedPage>();

export async function loadPage(key: PageKey): Promise<void> {
  loaded.set(key, { key, component: await PAGES[key].load() });
}

/** The page to render. While a new one loads, the previous one stays. */
export function useLoadedPage(key: PageKey): LoadedPage | null {
  const [shown, setShown] = useState<LoadedPage | null>(null);
  const [failure, setFailure] = useState<unknown>(null);
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const current = loaded.get(key) ?? shown;
  if (current !== shown) setShown(current);
  useEffect(() => {
    if (!loaded.has(key)) loadPage(key).then(redraw, setFailure);
  }, [key]);
  // The `ErrorBoundary` around the window catches this, like errors of rendering.
  if (failure) throw failure;
  return current;
}
