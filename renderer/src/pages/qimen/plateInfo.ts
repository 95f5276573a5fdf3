import { type QimenChart, qimenTabName } from '@vondrel/qimen';
import type { QimenTab } from '../../app';
import { QIMEN_PLATE_KIND } from '../../export/plates/composeTitle';
import { qimenShareSubtitle } from '../../export/plates/headings';
import { type BoardCaption, questionCaption } from '../../export/share/caption';

/** The details of a board for headings and captions. */
export function plateInfoOf(tab: QimenTab, chart: QimenChart | null) {
  const { category, question, askTime } = tab;
  const juLabel = chart?.ju.label;
  const { dayGanZhi, hourGanZhi } = chart?.timeInfo ?? {};
  const ganZhiTime = dayGanZhi && hourGanZhi ? `${dayGanZhi}日 ${hourGanZhi}时` : undefined;
  // The default name only repeats the others.
  const repeated = [question, qimenTabName({ question, juLabel, askTime })];
  const name = repeated.includes(tab.name) ? undefined : tab.name;
  return { name, category, question, askTime, juLabel, ganZhiTime };
}

/** The text below a shared picture of the board. The title of a case often names the client. */
export function qimenCaption(tab: QimenTab, chart: QimenChart | null): BoardCaption {
  const title = qimenShareSubtitle({ ...plateInfoOf(tab, chart), name: undefined });
  return questionCaption(QIMEN_PLATE_KIND, { title });
}
