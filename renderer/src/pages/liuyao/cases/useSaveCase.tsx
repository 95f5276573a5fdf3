import { type ReactNode, useState } from 'react';
import { type LiuYaoTab, useActions, useApp } from '../../../app';
import { SaveLiuYaoCaseDialog } from '../../../archive/cases/SaveLiuYaoCaseDialog';
import { useOneAtATime } from '../../../lib/useOneAtATime';
import { keepFeedbackDraft } from '../../../app/tabs/feedbackDraft';
import { fallbackName } from './defaultTitle';

interface SaveCase {
  /** Asks for a name and a category, then saves the tab as a case or updates its case. */
  handleSaveCaseForTab: (tab: LiuYaoTab) => Promise<void>;
  dialog: ReactNode;
}

export function useSaveCase(flash: (text: string) => void): SaveCase {
  const { updateLiuYaoTab } = useActions();
  const [target, setTarget] = useState<{ id: string; name: string }>();
  const runOne = useOneAtATime();
  // The current state of the tab, which the user may change before the dialog opens.
  const tab = useApp((app) => app.liuyaoTabs.find(({ id }) => id === target?.id));
  return {
    handleSaveCaseForTab: ({ id, chart }) =>
      runOne(async () => setTarget({ id, name: await fallbackName(chart) })),

    dialog: target && tab && (
      <SaveLiuYaoCaseDialog
        key={tab.id}
        tab={tab}
        fallbackName={target.name}
        onClose={() => setTarget(undefined)}
        onSaved={({ uid, title, category, updated }) => {
          keepFeedbackDraft(uid, null);
          updateLiuYaoTab(tab.id, { savedUid: uid, category, chart: { ...tab.chart, category } });
          flash(updated ? `已更新案例「${title}」` : `已保存到档案库（${title}）`);
        }}
      />
    ),
  };
}
