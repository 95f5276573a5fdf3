/*
 * Lays out the open chart: a 紫微 or 八字 board, the drawing layer over it while drawing is on, the
 * dock beside it and, unless compact, a status bar below. The chart, the picked luck period and
 * the flag that hides the person are held here, since the board changes them and the dock and the
 * captions read them. Captions are passed on as functions, so their text is made when somebody
 * asks for it.
 */
import { type Ref, type RefObject, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { type ChartTab, useApp, useReadApp } from '../../app';
import { PAN_TYPE_TEXT } from '../../charts/ziwei/plateStyle';
import type { LayerKey } from '../../charts/ziwei/types';
import { Statusbar } from '../../dock/Statusbar';
import { DrawingLayer } from '../../export/draw/DrawingLayer';
import type { Drawings } from '../../export/draw/useDrawings';
import type { BoardCaption } from '../../export/share/caption';
import { BASE_CANVAS_H } from '../../settings/appearance/fontScale';
import { BaziBoard } from './BaziBoard';
import { ChartDock } from './ChartDock';
import { readCaption, readPictureCaption } from './readCaption';
import { useOpenedRecord } from './useOpenedRecord';
import { usePickedLuck } from './usePickedLuck';
import { useZiweiChart } from './useZiweiChart';
import { ZiweiBoard } from './ZiweiBoard';

/**
 * Keyed by LayerKey, so a new time layer without a text here fails to compile.
 */
const LAYER_TEXT: Readonly<Record<LayerKey, string>> = {
  benming: '本命盘',
  daxian: '大限',
  liunian: '流年',
  liuyue: '流月',
  liuri: '流日',
  liushi: '流时',
};
const BAZI_LABELS = ['八字命理', '四柱'];

interface ChartWorkspaceProps {
  tab: ChartTab;
  compact: boolean;
  /** Set while 画板 is open. */
  drawings: Drawings | undefined;
  onDrawingEnd: () => void;
  /** Gets a function that says what belongs below a shared picture of the board. */
  caption: Ref<() => BoardCaption>;
}

/** The board of the open chart with its dock, and the status bar of the main window. */
export function ChartWorkspace(props: ChartWorkspaceProps) {
  const { tab, compact, drawings, onDrawingEnd } = props;
  const row = useRef<HTMLDivElement>(null);
  const panType = useApp((app) => app.panType);
  // Called for both kinds of tab, because a hook can't depend on the kind. The result may be null,
  // also for a 紫微 tab, and the code below allows for that.
  const chart = useZiweiChart(tab);
  const [luck, setLuck] = usePickedLuck(tab);
  useOpenedRecord(tab);
  const isZiwei = tab.shushu === 'ziwei';
  const [hidesPerson, hidePerson] = useState(false);
  // 八字 has no name on its board.
  const isHidden = isZiwei && hidesPerson;
  // Settings are read when a caption is made, so a change of settings alone need not render this
  // component.
  const readApp = useReadApp();
  const shown = () => ({ tab, chart, luck, isHidden, settings: readApp().settings });
  const pictureCaption = () => readPictureCaption(shown());
  // Without a dependency list the handle is renewed on each render. The parent's ref thus holds a
  // function that sees the present tab, chart and luck period.
  useImperativeHandle(props.caption, () => pictureCaption);
  // Without a chart the status bar falls back to 本命盘.
  const layer = LAYER_TEXT[chart?.layer.layer ?? 'benming'];
  const labels = isZiwei ? ['紫微斗数', PAN_TYPE_TEXT[panType], layer] : BAZI_LABELS;
  return (
    <>
      <div className="chart-workspace" ref={row}>
        <div className="chart-board">
          {isZiwei ? (
            <ZiweiBoard tab={tab} chart={chart} isHidden={isHidden} onHide={hidePerson} />
          ) : (
            <BaziBoard tab={tab} luck={luck} onLuck={setLuck} />
          )}
          {drawings && (
            <DrawingLayer
              board={tab.id}
              drawings={drawings}
              namePrefix={isZiwei ? '紫微斗数' : '八字'}
              caption={pictureCaption}
              onClose={onDrawingEnd}
            />
          )}
        </div>
        <ChartDock
          tab={tab}
          chart={chart}
          luck={luck}
          isHidden={isHidden}
          caption={() => readCaption(shown())}
        />
      </div>
      {!compact && <ZoomStatusbar labels={labels} row={row} />}
    </>
  );
}

function ZoomStatusbar({
  labels,
  row,
}: {
  labels: readonly string[];
  row: RefObject<HTMLElement | null>;
}) {
  // Stands until the observer first reports a size.
  const [zoom, setZoom] = useState(100);
  useEffect(() => {
    if (!row.current) return;
    const observer = new ResizeObserver(([entry]) => {
      // The zoom is the height of the row in percent of BASE_CANVAS_H: a row half as high gives
      // 50, one of equal height 100.
      if (entry) setZoom(Math.round((entry.contentRect.height / BASE_CANVAS_H) * 100));
    });
    observer.observe(row.current);
    return () => observer.disconnect();
  }, [row]);
  return <Statusbar labels={labels} zoom={zoom} />;
}
