/*
 * Lays out the panel for AI reports on the chart of the board, with a switch between the two
 * kinds. A reading exists for each kind on every render, whichever is shown, and the same objects
 * go to the bodies, the report list and the export, so that all of them work on the same reports.
 * The shown kind is state of this component: a click on a tab, the report list and the callback
 * given to `useReading` change it.
 */
import { Activity, useState } from 'react';
import { type CaseCtx, studyCaseSystem } from '../../study/cases/caseCtx';
import type { ReadingMode } from '../../study/report/reading';
import { isPersonSystem } from '../../study/studySystem';
import { DockPanel } from '../DockPanel';
import { AiChartBody } from './AiChartBody';
import { AiChartExport } from './AiChartExport';
import { ReportListButton } from './ReportListButton';
import { latestMode, useReading } from './useReading';
import '../../ui/Tabs.css';
import './aiChart.css';

interface AiChartPanelProps {
  isOpen: boolean;
  /** The id of the tab beside the panel, and the case on its board. */
  plateId: string;
  currentCase: CaseCtx | null;
  onClose: () => void;
}

/**
 * `Activity` keeps the state and DOM of a hidden body but cleans up its effects until it is shown
 * again. With the panel closed, both are hidden.
 */
const MODES: readonly ReadingMode[] = ['chart', 'synastry'];

/**
 * AI 解析 for the chart on the board, and 合盘 for two charts. Both keep their reports when the
 * user switches between them.
 */
export function AiChartPanel(props: AiChartPanelProps) {
  const { isOpen, plateId, currentCase, onClose } = props;
  // Worked out once, when the panel is mounted. A later change of `plateId` doesn't choose the
  // kind anew.
  const [mode, setMode] = useState(() => latestMode({ plateId, currentCase }));
  const board = { isOpen, plateId, currentCase };
  const readings = {
    chart: useReading(board, 'chart', () => setMode('chart')),
    synastry: useReading(board, 'synastry', () => setMode('synastry')),
  };
  const shown = readings[mode];
  // 甲方 of a reopened report goes before the case on the board, so the tabs suit the person of that
  // report. With neither, 'ziwei' is assumed, which doesn't disable 合盘.
  const first = shown.anchor ?? currentCase;
  const system = first ? studyCaseSystem(first) : 'ziwei';
  const tab = (key: ReadingMode, label: string, title: string, disabled = false) => (
    <button
      type="button"
      role="radio"
      className="tabs-tab"
      title={title}
      aria-checked={key === mode}
      disabled={disabled}
      onClick={() => setMode(key)}
    >
      {label}
    </button>
  );
  return (
    <DockPanel
      isOpen={isOpen}
      title="AI 解析"
      heading={
        <div className="ai-chart-modes">
          <div className="tabs" role="radiogroup" aria-label="解析方式">
            {tab('chart', '解析', '单盘解析：按当前盘面出整篇报告')}
            {isPersonSystem(system) &&
              tab(
                'synastry',
                '合盘',
                system === 'bazi' ? '合盘仅支持紫微命盘' : '合盘：当前盘面为甲方，再选一位乙方',
                system === 'bazi',
              )}
          </div>
        </div>
      }
      tools={
        <>
          <ReportListButton readings={readings} mode={mode} onMode={setMode} />
          <AiChartExport key={mode} reading={shown} currentCase={currentCase} />
        </>
      }
      closeLabel="收起 AI 解析面板（回到右侧图标条）"
      onClose={onClose}
    >
      {MODES.map((each) => (
        <Activity key={each} mode={isOpen && each === mode ? 'visible' : 'hidden'}>
          <AiChartBody
            mode={each}
            reading={readings[each]}
            plateId={plateId}
            currentCase={currentCase}
          />
        </Activity>
      ))}
    </DockPanel>
  );
}
