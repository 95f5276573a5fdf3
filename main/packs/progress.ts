/*
 * Hands each progress report, synchronously, to the listeners of that moment; a function that is
 * added twice is still called once.
 */
import type { PackProgress, Unsubscribe } from '@vondrel/bridge';

type Listener = (progress: PackProgress) => void;

const listeners = new Set<Listener>();

export function onPackProgress(listener: Listener): Unsubscribe {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function tellProgress(progress: PackProgress): void {
  for (const listener of listeners) listener(progress);
}
