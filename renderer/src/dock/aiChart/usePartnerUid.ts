import { useReducer } from 'react';

/** 乙方 of each tab, kept until the window is closed. */
const CHOSEN = new Map<string, string>();

/**
 * The person with whom the chart of this tab is compared. Each tab has its own, so that the next
 * client isn't compared with the previous one's partner.
 */
export function usePartnerUid(tabId: string): [uid: string, choose: (uid: string) => void] {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  return [
    CHOSEN.get(tabId) ?? '',
    (uid) => {
      CHOSEN.set(tabId, uid);
      redraw();
    },
  ];
}
