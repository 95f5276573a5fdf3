import { type RefObject, useEffect } from 'react';
import { useApp } from '../../app';
import { s2t } from '../../lib/chinese/convert';

/**
 * 繁體 for the texts that change in place, as most of a board's do from one layer or person to the
 * next: the window's own switch sees only what is added.
 */
export function useTraditionalTexts(page: RefObject<HTMLElement | null>, isMainWindow: boolean) {
  const isOn = useApp((app) => app.complex) && isMainWindow;
  useEffect(() => {
    if (!isOn || !page.current) return;
    const observer = new MutationObserver((changes) => {
      for (const text of new Set(changes.map(({ target }) => target as Text)))
        text.data = s2t(text.data);
      observer.takeRecords();
    });
    observer.observe(page.current, { characterData: true, subtree: true });
    return () => observer.disconnect();
  }, [isOn, page]);
}
