import { errMsg } from '@vondrel/bridge';
import { buildChartForSource } from '@vondrel/qimen';
import { useState } from 'react';
import { type QimenTab, useActions } from '../../app';
import { buildQimenCaseInput } from '../../archive/cases/caseInput';
import { useDialog } from '../../ui/DialogProvider';

/** 已存: writes the board of a saved tab over its case, without asking. */
export function useCaseUpdate(): [busyId: string | null, update: (tab: QimenTab) => Promise<void>] {
  const { alert } = useDialog();
  const { updateQimenTab } = useActions();
  const [busyId, setBusyId] = useState<string | null>(null);
  return [
    busyId,
    async (tab) => {
      if (busyId !== null) return;
      setBusyId(tab.id);
      await alert(await updateCase(tab, (savedUid) => updateQimenTab(tab.id, { savedUid })));
      setBusyId(null);
    },
  ];
}

async function updateCase(tab: QimenTab, keep: (uid: string) => void): Promise<string> {
  const chart = buildChartForSource(tab);
  if (!chart) {
    return '更新失败：这张盘现在排不出来（请检查起局时刻与取局口径），案例未改动。';
  }
  try {
    const stored = tab.savedUid ? await desk.qimen.getCase(tab.savedUid) : undefined;
    // What the user called the case, and where it was filed since, stays.
    const draft = stored
      ? { title: stored.title ?? '' }
      : { title: tab.name, question: tab.question, category: tab.category };
    const { title, uid } = await desk.qimen.saveCase(buildQimenCaseInput(tab, chart, draft));
    // A case that was deleted meanwhile is stored as a new one.
    if (uid !== tab.savedUid) keep(uid);
    return `已更新案例「${title || tab.name}」`;
  } catch (error) {
    return `更新案例失败：${errMsg(error)}`;
  }
}
