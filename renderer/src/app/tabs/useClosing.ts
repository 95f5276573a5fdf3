/*
 * Wraps the close actions of one strip in a question to the user. The ids about to close go
 * through `lostByClosing`, and the action runs at once if nothing would be lost, otherwise only
 * after the user agrees.
 */
import { useDialog } from '../../ui/DialogProvider';
import { useActions, useReadApp } from '../AppProvider';
import { lostByClosing } from './lostByClosing';
import { type CloseMode, tabsOfRun } from './tabList';

/**
 * These are also keys of the app state, so `closeBatch` can read the tabs of its strip with them.
 */
type Strip = 'tabs' | 'qimenTabs' | 'liuyaoTabs';

/** Closes the tabs of a strip. It asks first if a board would be lost. */
export function useClosing(strip: Strip) {
  const readApp = useReadApp();
  const actions = useActions();
  const { confirm } = useDialog();
  const { close, closeRun } = {
    tabs: { close: actions.closeTab, closeRun: actions.closeTabs },
    qimenTabs: { close: actions.closeQimenTab, closeRun: actions.closeQimenTabs },
    liuyaoTabs: { close: actions.closeLiuYaoTab, closeRun: actions.closeLiuYaoTabs },
  }[strip];

  const agreed = async (closed: readonly { id: string }[]) => {
    const ids = closed.map(({ id }) => id);
    const lost = lostByClosing(ids, readApp());
    if (lost.length === 0) return true;
    // Tabs of the same name are listed once: two called 甲 give a single line 「甲」.
    const names = [...new Set(lost.map(({ name }) => `「${name}」`))].join('\n');
    return confirm(`还没有保存，关闭后找不回来：\n${names}\n\n确定关闭吗？`, '关闭标签');
  };
  return {
    close: async (id: string) => {
      if (await agreed([{ id }])) close(id);
    },
    closeBatch: async (anchorId: string, mode: CloseMode) => {
      // This list serves the question only; `closeRun` gets the anchor and the mode.
      const closed = tabsOfRun<{ id: string }>(readApp()[strip], anchorId, mode);
      if (await agreed(closed)) closeRun(anchorId, mode);
    },
  };
}
