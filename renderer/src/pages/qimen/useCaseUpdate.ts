import { errMsg } from '@vondrel/bridge';
import { buildChartForSource, withFormerJu } from '@vondrel/qimen';
import { useState } from 'react';
import { type QimenTab, useActions } from '../../app';
import { buildQimenCaseInput } from '../../archive/cases/caseInput';
import { titleFor, useBoardChange } from '../../archive/cases/useBoardChange';
import { useDialog } from '../../ui/DialogProvider';

/** 已存 overwrites the saved case with the tab's board, and asks only if that was another one. */
export function useCaseUpdate(): [busyId: string | null, update: (tab: QimenTab) => Promise<void>] {
  const { alert } = useDialog();
  const agreesToBoard = useBoardChange();
  const { updateQimenTab } = useActions();
  const [busyId, setBusyId] = useState<string | null>(null);
  return [
    busyId,
    async (tab) => {
      if (busyId !== null) return;
      setBusyId(tab.id);
      const outcome = await updateCase(tab);
      if (outcome) await alert(outcome);
      setBusyId(null);
    },
  ];

  /** Resolves to the message for the user, or to undefined if the user cancels. */
  async function updateCase(tab: QimenTab): Promise<string | undefined> {
    const chart = buildChartForSource(tab);
    if (!chart) {
      return '更新失败：这张盘现在排不出来（请检查起局时刻与取局口径），案例未改动。';
    }
    try {
      const stored = tab.savedUid ? await desk.qimen.getCase(tab.savedUid) : undefined;
      if (stored && !(await agreesToBoard(tab, stored))) return undefined;
      // Keeps the stored title and category, which the user may have changed since.
      const draft = stored
        ? { title: titleFor(tab, stored) || (stored.title ? tab.name : '') }
        : { title: tab.name, question: tab.question, category: tab.category };
      const { title, uid } = await desk.qimen.saveCase(
        buildQimenCaseInput(tab, withFormerJu(chart, stored?.chartJson), draft),
      );
      updateQimenTab(tab.id, { savedUid: uid, name: title || undefined });
      return `已更新案例「${title || tab.name}」`;
    } catch (error) {
      return `更新案例失败：${errMsg(error)}`;
    }
  }
}
