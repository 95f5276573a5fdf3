import { type ReactNode, useRef, useState } from 'react';
import { type LiuYaoTab, useActions, useReadApp } from '../../../app';
import { SaveLiuYaoCaseDialog } from '../../../archive/cases/SaveLiuYaoCaseDialog';
import { keepFeedbackDraft } from '../feedbackDraft';
import { fallbackName } from './defaultTitle';

interface SaveCase {
  /** Asks for name and category; a saved tab updates its case. */
  handleSaveCaseForTab: (tab: LiuYaoTab) => Promise<void>;
  dialog: ReactNode;
}

export function useSaveCase(flash: (text: string) => void): SaveCase {
  const readApp = useReadApp();
  const { updateLiuYaoTab } = useActions();
  const [target, setTarget] = useState<{ tab: LiuYaoTab; name: string }>();
  const isOpen = useRef(false);

  const end = () => {
    isOpen.current = false;
    setTarget(undefined);
  };
  return {
    async handleSaveCaseForTab(tab) {
      if (isOpen.current) return;
      isOpen.current = true;
      setTarget({ tab, name: await fallbackName(tab.chart) });
    },

    dialog: target && (
      <SaveLiuYaoCaseDialog
        tab={target.tab}
        fallbackName={target.name}
        onClose={end}
        onSaved={({ uid, title, category, updated }) => {
          keepFeedbackDraft(uid, null);
          const { id } = target.tab;
          const open = readApp().liuyaoTabs.find((tab) => tab.id === id);
          if (open) {
            updateLiuYaoTab(id, { savedUid: uid, category, chart: { ...open.chart, category } });
          }
          flash(updated ? `已更新案例「${title}」` : `已保存到档案库（${title}）`);
        }}
      />
    ),
  };
}
