import { useSyncExternalStore } from 'react';

/** The tabs that are on their way to another window, whatever page is open meanwhile. */
let leaving: readonly string[] = [];
const listeners = new Set<() => void>();

function change(next: typeof leaving): void {
  leaving = next;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const isLeaving = (id: string): boolean => leaving.includes(id);

/** Marks a tab as leaving until the returned function is called. */
export function markLeaving(id: string): () => void {
  change([...leaving, id]);
  return () => change(leaving.filter((other) => other !== id));
}

export const useLeaving = (): readonly string[] => useSyncExternalStore(subscribe, () => leaving);
