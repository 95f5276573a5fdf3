import type { QimenCaseRow } from '@vondrel/bridge';
import { type QimenChart, qimenTabName } from '@vondrel/qimen';
import type { QimenTab } from '../../app';
import { isSameHour } from '../../app/tabs/qimenTabs';
import { useDialog } from '../../ui/DialogProvider';

type Stored = Pick<QimenCaseRow, 'title' | 'question' | 'askTime' | 'chartJson'>;

/** Asks before a case gets the board of another hour. Resolves to true if the user agrees. */
export function useHourChange(): (tab: QimenTab, stored: Stored) => Promise<boolean> {
  const { confirm } = useDialog();
  return async ({ askTime }, stored) => {
    if (!stored.askTime || isSameHour(stored.askTime, askTime)) return true;
    const name = stored.title ? `案例「${stored.title}」` : '这条案例';
    return confirm(
      `${name}存的是 ${stored.askTime} 的盘，现在盘上是 ${askTime}。\n\n用现在这张盘改写它吗？它的说明和批注会留着。两局都要留的话，请取消，另起一盘再保存。`,
      '改写案例',
    );
  };
}

/** The title to store with a case. A default title made from the former hour is dropped. */
export function titleFor({ askTime }: QimenTab, stored: Stored): string {
  const { title, question } = stored;
  if (!title || !stored.askTime || isSameHour(stored.askTime, askTime)) return title ?? '';
  const juLabel = juLabelOf(stored.chartJson);
  return title === qimenTabName({ question, juLabel, askTime: stored.askTime }) ? '' : title;
}

function juLabelOf(chartJson: string | null): unknown {
  try {
    return (JSON.parse(chartJson ?? '') as Partial<QimenChart> | null)?.ju?.label;
  } catch {
    return undefined;
  }
}
