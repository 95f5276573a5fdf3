import { useReducer } from 'react';
import type { Drawing } from './drawing';

/** Drawings by the board they belong to. */
export type Drawings = Map<string, Drawing>;

/** The places where 画板 is open: a page with all its boards, or a single tab. */
const opened = new Map<string, Drawings>();

/**
 * The drawings of a place while 画板 is open there, and a function that opens or closes it. Only
 * closing discards them: they are still there when the user returns from another page.
 */
export function useDrawings(
  place: string,
): [drawings: Drawings | undefined, draw: (isOn: boolean) => void] {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const draw = (isOn: boolean) => {
    if (isOn) opened.set(place, new Map());
    else opened.delete(place);
    redraw();
  };
  return [opened.get(place), draw];
}
