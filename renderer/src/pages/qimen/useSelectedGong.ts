import { useReducer } from 'react';

/** The selected palace of each tab, kept until the window is closed. */
const UI_STATE = new Map<string, number>();

export function useSelectedGong(
  tabId: string,
): [gong: number | undefined, select: (gong: number | undefined) => void] {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  return [
    UI_STATE.get(tabId),
    (gong) => {
      if (gong === undefined) UI_STATE.delete(tabId);
      else UI_STATE.set(tabId, gong);
      redraw();
    },
  ];
}
