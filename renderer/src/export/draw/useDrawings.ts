import { useWindowValue } from '../../lib/useWindowValue';
import type { Drawing } from './drawing';

/** Drawings by the board they belong to. */
export type Drawings = Map<string, Drawing>;

/** The places where 画板 is open: a page with all its boards, or a single tab. */
const OPENED = new Map<string, Drawings>();

/**
 * The drawings of a place while 画板 is open there, and a function that opens or closes it. Only
 * closing discards them.
 */
export function useDrawings(
  place: string,
): [drawings: Drawings | undefined, draw: (isOn: boolean) => void] {
  const [drawings, change] = useWindowValue(OPENED, place);
  return [drawings, (isOn) => change(isOn ? new Map() : undefined)];
}
