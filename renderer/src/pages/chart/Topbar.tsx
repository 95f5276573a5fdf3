/*
 * Shows whose chart is open and offers what can be done with it: change the plate style, switch
 * the explanations, share, draw, open a tool or add a person. The outer component picks the active
 * tab and renders an empty bar if there is none; the inner one can therefore rely on a tab.
 * Drawing and the caption belong to the parent and are only passed through.
 */
import { useMemo, useState } from 'react';
import { type ChartTab, useActions, useApp } from '../../app';
import { AddPanDialog } from '../../archive/person/AddPanDialog';
import { ChartEntryDialogs } from '../../archive/tools/ChartEntryDialogs';
import { ToolButton } from '../../archive/tools/ToolButton';
import { birthDetails } from '../../charts/birthTexts';
import { DrawingButton } from '../../export/draw/DrawingButton';
import { captureChartArea } from '../../export/picture/captureBoard';
import type { BoardCaption } from '../../export/share/caption';
import { PlateShareEntry } from '../../export/share/PlateShareEntry';
import { PanTypeSeg } from './PanTypeSeg';
import { SteppedMark } from './SteppedMark';
import { StudySwitch, useStudySwitch } from './StudySwitch';
import './topbar.css';

interface TopbarProps {
  isDrawing: boolean;
  onDraw: () => void;
  caption: () => BoardCaption;
}

/** The name and birth of the person whose chart is open, and the buttons. */
export function Topbar(props: TopbarProps) {
  const tab = useApp((app) => app.activeTab);
  // Bound here and not in OpenChart, so that Ctrl/Cmd+E also works while no chart is open.
  const toggleStudy = useStudySwitch();
  return (
    <header className="bar chart-top">
      {tab && <OpenChart tab={tab} onToggleStudy={toggleStudy} {...props} />}
    </header>
  );
}

interface OpenChartProps extends TopbarProps {
  tab: ChartTab;
  onToggleStudy: () => void;
}

function OpenChart({ tab, onToggleStudy, isDrawing, onDraw, caption }: OpenChartProps) {
  const panType = useApp((app) => app.panType);
  const { setPanType } = useActions();
  // The dialog is mounted only while this is set, so each opening starts with fresh state. It
  // proposes the system of the open chart.
  const [isAdding, setAdding] = useState(false);
  const { name, person, shushu } = tab;
  // Worked out again only when the tab gets another person object, not on each change of style or
  // dialog.
  const details = useMemo(() => birthDetails(person), [person]);
  return (
    <>
      <div className="chart-person selectable">
        <b translate="no">{name}</b>
        <span title={details}>{details}</span>
        <SteppedMark />
      </div>
      {shushu === 'ziwei' && <PanTypeSeg value={panType} onChange={setPanType} />}
      <div className="chart-actions">
        <StudySwitch onToggle={onToggleStudy} />
        <PlateShareEntry
          target={{
            kind: shushu === 'ziwei' ? '紫微斗数' : '八字',
            caption,
            capture: captureChartArea,
          }}
        />
        <DrawingButton isDrawing={isDrawing} onDraw={onDraw} />
        <ToolButton tool="ganzhiYear" />
        <button type="button" className="btn btn-primary" onClick={() => setAdding(true)}>
          ＋ 添加档案
        </button>
      </div>
      <ChartEntryDialogs />
      {isAdding && <AddPanDialog defaultPanType={shushu} onClose={() => setAdding(false)} />}
    </>
  );
}
