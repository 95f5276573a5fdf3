import { useEffect, useEffectEvent } from 'react';
import { type LiuYaoTab, useActions, useReadApp } from '../../app';
import { sanitizeLiuYaoTabs } from '../../app/tabs/liuyaoTabs';
import { tabsToReopen } from '../../app/tabs/lostByClosing';
import { draftOf, findDraft, keepDraft } from '../../lib/drafts';
import { reportError } from '../../lib/reportError';
import { isDialogOpen } from '../../ui/isDialogOpen';

/**
 * A closing window can't ask whether to save. The main window opens the boards that would be lost.
 */
export function useReturnedTabs(): void {
  const readApp = useReadApp();
  const actions = useActions();
  const { insertTab, insertQimenTab, insertLiuYaoTab } = actions;
  const openCast = useEffectEvent((tab: LiuYaoTab) =>
    insertLiuYaoTab(tab, readApp().liuyaoTabs.length),
  );
  const openLeft = useEffectEvent(async () => {
    const left = await desk.window.getLeftTabs();
    const before = readApp();
    for (const { tabs, qimenTabs, liuyaoTabs } of left.map(tabsToReopen)) {
      for (const tab of tabs) insertTab(tab, readApp().tabs.length);
      for (const tab of qimenTabs) insertQimenTab(tab, readApp().qimenTabs.length);
      liuyaoTabs.forEach(openCast);
    }
    desk.window.leftTabsAdopted(left.length);
    // A dialog may belong to the board below it, so that one stays.
    if (!isDialogOpen()) return;
    if (before.activeTabId) actions.setActiveTabId(before.activeTabId);
    if (before.activeQimenTabId) actions.setActiveQimenTabId(before.activeQimenTabId);
    if (before.activeLiuYaoTabId) actions.setActiveLiuYaoTabId(before.activeLiuYaoTabId);
  });
  useEffect(() => {
    takeKeptCasts().forEach(openCast);
    // One after another, because the next one must not get the same tabs.
    let last = Promise.resolve();
    return desk.window.onTabsLeft(() => {
      last = last
        .then(openLeft)
        .catch((error: unknown) => reportError('独立窗口的标签未能取回', error));
    });
  }, []);
}

/**
 * Builds before 1.0.0 kept the unsaved hexagrams of closed windows as drafts. The main window may
 * have been closed at that time.
 */
function takeKeptCasts(): LiuYaoTab[] {
  const casts: LiuYaoTab[] = [];
  for (let key; (key = findDraft((each) => each.startsWith('casts')));) {
    casts.push(...sanitizeLiuYaoTabs([draftOf(key)].flat()));
    keepDraft(key, null);
  }
  return casts;
}
