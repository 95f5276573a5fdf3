import { useEffect, useEffectEvent } from 'react';
import { useActions, useReadApp } from '../../app';
import { isUnsavedCast, sanitizeLiuYaoTabs } from '../../app/tabs/liuyaoTabs';
import { draftOf, findDraft, keepDraft, onDraftsTyped } from '../../lib/drafts';

/** Hexagrams whose window was closed around them. The first version kept a list under this very key. */
const PREFIX = 'casts';

/** Nobody can ask before a window closes: what would be lost with it waits for the main window. */
export function useKeptCasts(): void {
  const readApp = useReadApp();
  useEffect(() => {
    const keep = () => {
      for (const tab of readApp().liuyaoTabs) {
        if (isUnsavedCast(tab)) keepDraft(`${PREFIX}:${tab.id}`, tab);
      }
    };
    window.addEventListener('pagehide', keep);
    return () => window.removeEventListener('pagehide', keep);
  }, [readApp]);
}

/** Takes them to the other hexagrams of the main window. */
export function useReturnedCasts(): void {
  const readApp = useReadApp();
  const { insertLiuYaoTab } = useActions();
  const take = useEffectEvent((key: string) => {
    for (const cast of sanitizeLiuYaoTabs([draftOf(key)].flat())) {
      insertLiuYaoTab(cast, readApp().liuyaoTabs.length);
    }
    keepDraft(key, null);
  });
  useEffect(() => {
    const isCast = (key: string) => key.startsWith(PREFIX);
    for (let key; (key = findDraft(isCast));) take(key);
    return onDraftsTyped((key, draft) => {
      if (draft && isCast(key)) take(key);
    });
  }, []);
}
