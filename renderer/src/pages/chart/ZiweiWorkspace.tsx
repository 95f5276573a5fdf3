/*
 * Puts a 紫微 chart into the common frame, with its plate, the explanations on hover and a dock that
 * has the timeline alone. The chart hook supplies the birth chart, the chart on display and the
 * time layer; the plate and the timeline change that layer through the same setLayer, so they stay
 * in step. If there is no chart, a message takes the place of both plate and dock.
 */
import { lazy, Suspense } from 'react';
import { type ChartTab, useActions, useApp } from '../../app';
import type { ZiweiStudyHover } from '../../charts/ziwei/board/palace/useStudyHover';
import { PAN_TYPE_TEXT } from '../../charts/ziwei/plateStyle';
import type { LayerKey } from '../../charts/ziwei/types';
import { type DockItem, RightDock } from '../../dock/RightDock';
import { useBoardStudy } from '../../study/board/useBoardStudy';
import { ChartFrame } from './ChartFrame';
import { TimelinePanel } from './layers/TimelinePanel';
import { useOpenedRecord } from './useOpenedRecord';
import { useZiweiChart, type ZiweiChart } from './useZiweiChart';
import { ZiweiPlate } from './ZiweiPlate';

/**
 * React's lazy expects a default export, so the named one is wrapped. Until it has loaded,
 * Suspense shows nothing in its place.
 */
const ZiweiStudy = lazy(async () => {
  const module = await import('../../study/board/ZiweiStudy');
  return { default: module.ZiweiStudy };
});

const LAYER_TEXT: Readonly<Record<LayerKey, string>> = {
  benming: '本命盘',
  daxian: '大限',
  liunian: '流年',
  liuyue: '流月',
  liuri: '流日',
  liushi: '流时',
};

export function ZiweiWorkspace({ tab, compact }: { tab: ChartTab; compact: boolean }) {
  const panType = useApp((app) => app.panType);
  const chart = useZiweiChart(tab);
  const { studyOn, popup } = useBoardStudy<ZiweiStudyHover>(tab.id);
  // Runs without a chart too, and then gets null.
  useOpenedRecord(tab, chart?.birth ?? null);
  const layer = LAYER_TEXT[chart?.layer.layer ?? 'benming'];
  return (
    <ChartFrame labels={['紫微斗数', PAN_TYPE_TEXT[panType], layer]} compact={compact}>
      {chart ? (
        <>
          <ZiweiPlate {...chart} studyOn={studyOn} popup={popup} />
          {studyOn && (
            <Suspense>
              <ZiweiStudy popup={popup} chart={chart.shown} tab={tab} />
            </Suspense>
          )}
          <Dock chart={chart} />
        </>
      ) : (
        <p className="chart-refused selectable">
          历法中没有这个出生时间，排不出命盘。请核对出生日期后重新添加。
        </p>
      )}
    </ChartFrame>
  );
}

/**
 * Which panel is open is kept in the app state, not here. The timeline stays mounted and is merely
 * folded, also when the state names some other panel.
 */
function Dock({ chart: { birth, layer, setLayer } }: { chart: ZiweiChart }) {
  const open = useApp((app) => app.rightDock);
  const { setRightDock } = useActions();
  const items: DockItem[] = [
    {
      key: 'timeline',
      label: '时间维度',
      short: '时间',
      icon: 'icons/icon-clock.png',
      active: open === 'timeline',
      // A second click on the same button closes the dock.
      onClick: () => setRightDock(open === 'timeline' ? 'none' : 'timeline'),
    },
  ];
  return (
    <RightDock items={items}>
      <TimelinePanel
        chart={birth}
        layer={layer}
        onLayerChange={setLayer}
        folded={open !== 'timeline'}
        onFold={() => setRightDock('none')}
      />
    </RightDock>
  );
}
