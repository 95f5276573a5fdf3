import { useSyncExternalStore } from 'react';
import type { Drawing, DrawingState } from './drawing';

/**
 * Reads a part of the drawing's state. The component renders only when that part changes, not on
 * every move of the pointer.
 */
export const useDrawing = <Value>(
  { get, subscribe }: Drawing,
  select: (state: DrawingState) => Value,
): Value => useSyncExternalStore(subscribe, () => select(get()));
