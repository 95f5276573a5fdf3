import { useEffect, useState } from 'react';
import type { ChartTab } from '../../app';
import type { LuckMonth } from '../../charts/bazi/luck';

/** Undefined for the luck of today. */
type PickedLuck = LuckMonth | undefined;

/** Kept outside the component, so that the board looks the same after a visit to another page. */
let kept: { tabId: string; luck: LuckMonth } | undefined;

/** The luck period that the user has picked on a 八字 board. Another chart starts with today. */
export function usePickedLuck({ id, shushu }: ChartTab): [PickedLuck, (luck: PickedLuck) => void] {
  const [held, setHeld] = useState(kept);
  useEffect(() => {
    kept = held;
  }, [held]);
  const isHeld = held?.tabId === id;
  if (held && !isHeld && shushu === 'char8') setHeld(undefined);
  return [isHeld ? held.luck : undefined, (luck) => setHeld(luck && { tabId: id, luck })];
}
