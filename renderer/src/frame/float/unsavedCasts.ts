import { useEffect, useEffectEvent } from 'react';
import { useActions, useReadApp } from '../../app';
import { isUnsavedCast, sanitizeLiuYaoTabs } from '../../app/tabs/liuyaoTabs';
import { draftOf, keepDraft, onDraftTyped } from '../../lib/drafts';

/** Hexagrams whose window was closed around them. */
const CASTS_KEY = 'casts';

const waitingCasts = () => sanitizeLiuYaoTabs(draftOf(CASTS_KEY) ?? []);

/** Nobody can ask before a window closes: what would be lost with it waits for the main window. */
export function useKeptCasts(): void {
  const readApp = useReadApp();
  useEffect(() => {
    const keep = () => {
      const casts = readApp().liuyaoTabs.filter(isUnsavedCast);
      if (casts.length > 0) keepDraft(CASTS_KEY, [...waitingCasts(), ...casts]);
    };
    window.addEventListener('pagehide', keep);
    return () => window.removeEventListener('pagehide', keep);
  }, [readApp]);
}

/** Takes them to the other hexagrams of the main window. */
export function useReturnedCasts(): void {
  const readApp = useReadApp();
  const { insertLiuYaoTab } = useActions();
  const take = useEffectEvent(() => {
    const casts = waitingCasts();
    for (const cast of casts) insertLiuYaoTab(cast, readApp().liuyaoTabs.length);
    if (casts.length > 0) keepDraft(CASTS_KEY, null);
  });
  useEffect(() => {
    take();
    return onDraftTyped(CASTS_KEY, () => take());
  }, []);
}
