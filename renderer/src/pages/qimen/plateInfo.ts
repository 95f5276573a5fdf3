import type { QimenChart } from '@vondrel/qimen';
import type { QimenTab } from '../../app';

/** What headings and captions say of a board. */
export function plateInfoOf({ category, askTime }: QimenTab, chart: QimenChart | null) {
  const { dayGanZhi, hourGanZhi } = chart?.timeInfo ?? {};
  const ganZhiTime = dayGanZhi && hourGanZhi ? `${dayGanZhi}日 ${hourGanZhi}时` : undefined;
  return { category, askTime, juLabel: chart?.ju.label, ganZhiTime };
}
