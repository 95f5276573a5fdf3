import type { QimenCaseRow } from '@vondrel/bridge';
import { type QimenChart, qimenTabName } from '@vondrel/qimen';
import type { QimenTab } from '../../app';
import { isSameHour, showsCase } from '../../app/tabs/qimenTabs';
import { useDialog } from '../../ui/DialogProvider';

type Stored = Pick<QimenCaseRow, 'title' | 'question' | 'askTime' | 'chartJson'>;

/** Asks before a case gets another board. Resolves to true if the user agrees. */
export function useBoardChange(): (tab: QimenTab, stored: Stored) => Promise<boolean> {
  const { confirm } = useDialog();
  return async (tab, stored) => {
    if (!stored.askTime || showsCase(tab, stored)) return true;
    const name = stored.title ? `案例「${stored.title}」` : '这条案例';
    const change = isSameHour(stored.askTime, tab.askTime)
      ? '是按另一套取局口径排的，和现在盘上的不同。'
      : `存的是 ${stored.askTime} 的盘，现在盘上是 ${tab.askTime}。`;
    return confirm(
      `${name}${change}\n\n用现在这张盘改写它吗？它的说明和批注会留着。两局都要留的话，请取消，另起一盘再保存。`,
      '改写案例',
    );
  };
}

/** The title to store with a case. A default title made from the former board is dropped. */
export function titleFor(tab: QimenTab, stored: Stored): string {
  const { title, question, askTime } = stored;
  if (!title || !askTime || showsCase(tab, stored)) return title ?? '';
  const juLabel = juLabelOf(stored.chartJson);
  return title === qimenTabName({ question, juLabel, askTime }) ? '' : title;
}

function juLabelOf(chartJson: string | null): unknown {
  try {
    return (JSON.parse(chartJson ?? '') as Partial<QimenChart> | null)?.ju?.label;
  } catch {
    return undefined;
  }
}
