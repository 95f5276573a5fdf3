/*
 * Lays out the buttons and panels beside a hexagram. The setting liuyao.dock holds the key of the
 * open panel: a button writes it, each panel compares itself with it, and closing writes none. The
 * study and AI panels get the chart through a callback that builds the case when called.
 */
import { buildLiuYaoFacts, type LiuYaoChart } from '@vondrel/liuyao';
import { Activity, useCallback } from 'react';
import { useActions, useApp } from '../../../app';
import { AI_CHART_ITEM, AiChartDock } from '../../../dock/aiChart/AiChartDock';
import { type DockItem, RightDock } from '../../../dock/RightDock';
import {
  HELP_ITEM,
  STUDY_ITEM,
  StudyDock,
  StudyHelp,
  useStudyEntry,
} from '../../../dock/study/StudyDock';
import { readSetting } from '../../../settings/table';
import { loadLater } from '../../../ui/loadLater';
import { GuaCiPanel } from './GuaCiPanel';

/**
 * Loads the notes panel's module separately, because it is not needed until that panel is opened.
 */
const CaseNotes = loadLater(async () => (await import('./CaseNotes')).CaseNotes);

/**
 * The keys are the values stored in the setting and compared in the JSX below, so a renamed key
 * must change in both places. None of them may be none, which stands for a closed dock.
 */
const PANELS = [
  { key: 'notes', icon: 'icons/pizhu.png', label: '批注 · 反馈（同页）', short: '批注' },
  STUDY_ITEM,
  { ...AI_CHART_ITEM, label: 'AI 解析（服务端六爻口径）' },
  {
    key: 'guaci',
    icon: 'icons/zhanbu-icon.png',
    label: '卦辞 · 爻辞 · 彖象（原文）',
    short: '卦辞',
  },
  HELP_ITEM,
] as const;

interface LiuYaoDockProps {
  chart: LiuYaoChart;
  showNaYin: boolean;
  flash: (text: string) => void;
}

/** The panels beside a hexagram. Which one is open is a setting. */
export function LiuYaoDock({ chart, showNaYin, flash }: LiuYaoDockProps) {
  const open = useApp((app) => readSetting(app.settings, 'liuyao.dock'));
  const { setSettingValue } = useActions();
  const chooseDock = (key: string) => setSettingValue('liuyao.dock', key);
  const close = useCallback(() => setSettingValue('liuyao.dock', 'none'), [setSettingValue]);
  const hasStudy = useStudyEntry();
  const plateId = useApp((app) => app.activeLiuYaoTabId);
  // The facts are built only when a panel calls this. The callback changes with the chart or
  // showNaYin, so it does not return facts of an earlier hexagram.
  const liuyaoCase = useCallback(
    () => ({
      name: chart.question?.trim() || '六爻卦例',
      gender: 'male' as const,
      bornDate: chart.timeInfo.solar,
      liuyaoText: buildLiuYaoFacts(chart, { showNaYin }),
      liuyaoChart: chart,
    }),
    [chart, showNaYin],
  );
  const shown = PANELS.filter(({ key }) => key !== 'study' || hasStudy);
  const items = shown.map((panel): DockItem => ({
    ...panel,
    active: panel.key === open,
    // With notes open, a click on notes writes none, and a click on guaci writes guaci, which
    // replaces it.
    onClick: () => chooseDock(panel.key === open ? 'none' : panel.key),
  }));
  return (
    <RightDock items={items}>
      {open === 'notes' && <CaseNotes chart={chart} onClose={close} flash={flash} />}
      {/* Hidden and not unmounted, so that the panel keeps its state. */}
      <Activity mode={open === 'guaci' ? 'visible' : 'hidden'}>
        <GuaCiPanel chart={chart} onClose={close} />
      </Activity>
      <StudyDock isOpen={open === 'study'} plateId={plateId} caseOf={liuyaoCase} onClose={close} />
      <AiChartDock
        isOpen={open === 'aichart'}
        plateId={plateId}
        caseOf={liuyaoCase}
        onClose={close}
      />
      <StudyHelp open={open === 'help'} focus="liuyao" onClose={close} />
    </RightDock>
  );
}
