/*
 * Turns the stored snapshot of a case into a tab, then links the tab to the case. Runs go through
 * `runOne`, and a case without a snapshot or a failed load ends in a message, without the call to
 * `onOpened`.
 */
import { errMsg } from '@vondrel/bridge';
import { useActions } from '../../../app';
import { caseCategoryForEngine } from '../../../archive/cases/categoryNames';
import { readStoredChart } from '../../../charts/liuyao/storedChart';
import { useOneAtATime } from '../../../lib/useOneAtATime';
import { feedbackDraftOf } from '../../../app/tabs/feedbackDraft';

/** Opens a saved case in a new tab. Saving that tab updates the case. */
export function useOpenCase(
  flash: (text: string) => void,
  onOpened: () => void,
): (uid: string) => Promise<void> {
  const { addLiuYaoTab, updateLiuYaoTab } = useActions();
  const runOne = useOneAtATime();
  return (uid) =>
    runOne(async () => {
      try {
        const row = await desk.liuyao.getCase(uid);
        if (!row?.chartJson) return flash('该案例没有排盘快照');
        const category = caseCategoryForEngine(row.category);
        // The category of the row replaces the one in the snapshot, because the category of a case
        // can be set without writing its chart again.
        const chart = { ...readStoredChart(row.chartJson), category };
        const { question } = chart;
        const id = addLiuYaoTab({ chart, askTime: chart.timeInfo.solar, question, category });
        const storedFeedback = row.feedback ?? '';
        // An unsaved draft wins over the stored feedback. The stored text is kept beside it, so
        // the two can be compared.
        const feedback = feedbackDraftOf(uid) ?? storedFeedback;
        updateLiuYaoTab(id, { savedUid: uid, feedback, storedFeedback });
        onOpened();
      } catch (error) {
        flash(`加载失败：${errMsg(error)}`);
      }
    });
}
