import { useEffect, useEffectEvent } from 'react';
import { useActions, useReadApp } from '../../app';
import { isUnsavedCast, sanitizeLiuYaoTabs } from '../../app/tabs/liuyaoTabs';
import { draftOf, findDraft, keepDraft, onDraftsTyped } from '../../lib/drafts';

/**
 * Unsaved hexagrams of closed windows. The first version kept a list under the key `casts` itself.
 */
const PREFIX = 'casts';

/**
 * A closing window cannot ask whether to save. So it stores its unsaved hexagrams for the main
 * window.
 */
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

/** Opens the unsaved hexagrams of closed windows in the main window. */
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
