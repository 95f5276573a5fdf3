/*
 * Guards the closing of one tab or a run of tabs with a shared question. Both paths collect the
 * tabs concerned, ask about the unsaved casts among them, and close only on consent.
 */
import { type LiuYaoTab, useActions, useReadApp } from '../../app';
import { isUnsavedCast } from '../../app/tabs/liuyaoTabs';
import { type CloseMode, tabsOfRun } from '../../app/tabs/tabList';
import { useDialog } from '../../ui/DialogProvider';

/** Closes hexagrams. It asks first if an unsaved cast would be lost. */
export function useClosing() {
  // The tabs are read at the time of the click, not at render.
  const readApp = useReadApp();
  const { closeLiuYaoTab, closeLiuYaoTabs } = useActions();
  const { confirm } = useDialog();

  const agreed = async (tabs: readonly LiuYaoTab[]) => {
    const lost = tabs.filter(isUnsavedCast);
    // Nothing to lose counts as consent, so no dialog appears.
    if (lost.length === 0) return true;
    const names = lost.map(({ name }) => `「${name}」`).join('\n');
    return confirm(`摇出来的卦还没有保存，关闭后找不回来：\n${names}\n\n确定关闭吗？`, '关闭卦盘');
  };
  return {
    close: async (id: string) => {
      if (await agreed(readApp().liuyaoTabs.filter((tab) => tab.id === id))) closeLiuYaoTab(id);
    },
    closeBatch: async (anchorId: string, mode: CloseMode) => {
      const closed = tabsOfRun(readApp().liuyaoTabs, anchorId, mode);
      if (await agreed(closed)) closeLiuYaoTabs(anchorId, mode);
    },
  };
}
