import { useWindowValue } from '../../lib/useWindowValue';
import type { Drawing } from './drawing';

/** Drawings by the board they belong to. */
export type Drawings = Map<string, Drawing>;

interface Place {
  /** 画板 was opened, and follows the user to other boards. */
  isOn: boolean;
  drawings: Drawings;
}

/** The places where 画板 can be opened: a page with all its boards, or a single tab. */
const PLACES = new Map<string, Place>();

/**
 * The drawings of a place if 画板 is open on this board, and a function that opens or closes it.
 * Closing discards the drawing on this board. It stays open on others that have one.
 */
export function useDrawings(
  place: string,
  board: string,
): [drawings: Drawings | undefined, draw: (isOn: boolean) => void] {
  const [known, change] = useWindowValue(PLACES, place);
  const draw = (isOn: boolean) => {
    const others = [...(known?.drawings ?? [])].filter(
      ([id, drawing]) => id !== board && drawing.get().shapes.length > 0,
    );
    change({ isOn, drawings: new Map(others) });
  };
  return [known?.isOn || known?.drawings.has(board) ? known.drawings : undefined, draw];
}
