import type { QimenChart } from '@vondrel/qimen';
import type { QimenTab } from '../../app';

/** The details of a board for headings and captions. */
export function plateInfoOf({ category, askTime }: QimenTab, chart: QimenChart | null) {
  const { dayGanZhi, hourGanZhi } = chart?.timeInfo ?? {};
  const ganZhiTime = dayGanZhi && hourGanZhi ? `${dayGanZhi}日 ${hourGanZhi}时` : undefined;
  return { category, askTime, juLabel: chart?.ju.label, ganZhiTime };
}
