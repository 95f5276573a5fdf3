import type { MergedTab } from '@vondrel/bridge';
import { useEffect, useEffectEvent } from 'react';
import { type ChartTab, type LiuYaoTab, type QimenTab, useActions, useReadApp } from '../app';
import { mergeGroupOf } from '../app/tabs/mergeGroup';
import { reportError } from '../lib/reportError';
import { isDialogOpen } from '../ui/isDialogOpen';

/**
 * Handles tabs from floating windows that were dropped while a page of another kind was open, and
 * opens their page. If their own page is open, its strip inserts them where they were dropped.
 */
export function QimenMergeBridge() {
  const readApp = useReadApp();
  const actions = useActions();
  const take = useEffectEvent(({ tab, panType }: MergedTab) => {
    const { page, tabs, qimenTabs, liuyaoTabs } = readApp();
    const group = mergeGroupOf(tab);
    if (page === group) return;
    try {
      if (group === 'qimen') actions.insertQimenTab(tab as QimenTab, qimenTabs.length);
      else if (group === 'liuyao') actions.insertLiuYaoTab(tab as LiuYaoTab, liuyaoTabs.length);
      else {
        const chart = tab as ChartTab;
        actions.insertTab({ ...chart, panType: panType ?? chart.panType }, tabs.length);
      }
      if (!isDialogOpen()) actions.setPage(group);
    } catch (error) {
      reportError('标签未能放回主窗口', error);
    }
  });
  useEffect(() => desk.window.onMergeTab((merged) => take(merged)), []);
  return null;
}
