/*
 * Shows the plate of a 紫微 chart, or a message if the birth time gives no chart. One popup object
 * links the two parts: the plate reports to it what the pointer is on, and the explanation, loaded
 * separately, is rendered from it.
 */
import type { ChartTab } from '../../app';
import type { MingpanProps } from '../../charts/ziwei/board/Mingpan';
import type { ZiweiStudyHover } from '../../charts/ziwei/board/palace/useZiweiStudyHover';
import { useBoardStudy } from './explain/useBoardStudy';
import { loadLater } from '../../ui/loadLater';
import type { ZiweiChart } from './useZiweiChart';
import { ZiweiPlate } from './ZiweiPlate';

const ZiweiStudy = loadLater(async () => (await import('./explain/ZiweiStudy')).ZiweiStudy);

interface ZiweiBoardProps extends Pick<MingpanProps, 'isHidden' | 'onHide'> {
  tab: ChartTab;
  chart: ZiweiChart | null;
}

export function ZiweiBoard({ tab, chart, ...middle }: ZiweiBoardProps) {
  // Must stay above the early return, since hooks have to run in the same order on every render.
  const { studyOn, popup } = useBoardStudy<ZiweiStudyHover>(tab.id);
  if (!chart) {
    return (
      <p className="chart-refused selectable">
        历法中没有这个出生时间，排不出命盘。请核对出生日期后重新添加。
      </p>
    );
  }
  return (
    <>
      <ZiweiPlate {...chart} {...middle} studyOn={studyOn} popup={popup} />
      {studyOn && <ZiweiStudy popup={popup} chart={chart.shown} tab={tab} />}
    </>
  );
}
