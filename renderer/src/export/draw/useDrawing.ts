import { useSyncExternalStore } from 'react';
import type { Drawing, DrawingState } from './drawing';

/** A part of a drawing as it stands; the pointer's every step changes only what the canvas shows. */
export const useDrawing = <Value>(
  { get, subscribe }: Drawing,
  select: (state: DrawingState) => Value,
): Value => useSyncExternalStore(subscribe, () => select(get()));
