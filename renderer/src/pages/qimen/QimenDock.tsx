import { buildChartForSource, factsForChart, type QimenChart } from '@vondrel/qimen';
import { useCallback } from 'react';
import { type QimenTab, useActions, useApp, useReadApp } from '../../app';
import { isSameHour, noteConfigOf, shownCaseUid } from '../../app/tabs/qimenTabs';
import { marksOf } from '../../charts/qimen/sameBoard';
import { AI_CHART_ITEM, AiChartDock } from '../../dock/aiChart/AiChartDock';
import { type DockItem, RightDock } from '../../dock/RightDock';
import {
  HELP_ITEM,
  STUDY_ITEM,
  StudyDock,
  StudyHelp,
  useStudyEntry,
} from '../../dock/study/StudyDock';
import { captureQimenBoard } from '../../export/picture/captureBoard';
import { qimenHeading } from '../../export/plates/headings';
import { qimenPlateHtml } from '../../export/plates/plateHtml';
import { readSetting } from '../../settings/table';
import { shortHash } from '../../study/cases/plateFollowing';
import { loadLater } from '../../ui/loadLater';
import { plateInfoOf } from './plateInfo';

const NoteDrawer = loadLater(async () => (await import('../../dock/notes/NoteDrawer')).NoteDrawer);

const PANELS = [
  { key: 'notes', icon: 'icons/pizhu.png', label: '批注（导出件含盘面）', short: '批注' },
  STUDY_ITEM,
  { ...AI_CHART_ITEM, label: 'AI 解析（服务端奇门口径）' },
  HELP_ITEM,
] as const;

interface QimenDockProps {
  tab: QimenTab;
  chart: QimenChart | null;
  compact: boolean;
}

/** The panels beside a board. Which one is open is a setting. */
export function QimenDock({ tab, chart, compact }: QimenDockProps) {
  const open = useApp((app) => readSetting(app.settings, 'qimen.dock'));
  const readApp = useReadApp();
  const { setSettingValue } = useActions();
  const close = useCallback(() => setSettingValue('qimen.dock', 'none'), [setSettingValue]);
  const hasStudy = useStudyEntry();
  const { question, askTime } = tab;
  const caseOf = useCallback(
    () =>
      chart && {
        name: question.trim() || '奇门盘例',
        gender: 'male' as const,
        bornDate: askTime,
        qimenText: factsForChart(chart, readApp().settings),
        qimenMarks: marksOf(chart),
      },
    [chart, question, askTime, readApp],
  );
  const shown = PANELS.filter(({ key }) => key !== 'study' || hasStudy);
  const items = shown.map((panel): DockItem => ({
    ...panel,
    active: panel.key === open,
    onClick: () => setSettingValue('qimen.dock', panel.key === open ? 'none' : panel.key),
  }));
  const saving = compact ? '标签上的「存」' : '右上角「保存案例」';
  return (
    <RightDock items={items}>
      {open === 'notes' && (
        <NoteDrawer
          uid={shownCaseUid(tab)}
          name={tab.name}
          scopeKey={noteScopeOf(tab)}
          unsavedHint={
            tab.savedUid
              ? `这一局还没有保存：${savedBoardText(tab)}就能接着写；要给这一局写批注，请另起一盘保存。`
              : `当前奇门案例还没有保存。请先点${saving}，保存后即可在这里添加批注。`
          }
          captureCharts={chart ? captureQimenBoard : async () => []}
          plateHtml={() => (chart ? qimenPlateHtml(factsForChart(chart, readApp().settings)) : '')}
          heading={qimenHeading(plateInfoOf(tab, chart))}
          onClose={close}
        />
      )}
      <StudyDock isOpen={open === 'study'} plateId={tab.id} caseOf={caseOf} onClose={close} />
      <AiChartDock isOpen={open === 'aichart'} plateId={tab.id} caseOf={caseOf} onClose={close} />
      <StudyHelp open={open === 'help'} focus="qimen" onClose={close} />
    </RightDock>
  );
}

/** Names the board to which a half-written note belongs. Every hour has its own one. */
function noteScopeOf(tab: QimenTab): string {
  const { id, askTime, baseAskTime } = tab;
  const config = noteConfigOf(tab);
  const cast = config && buildChartForSource({ askTime, config });
  return [
    id,
    ...(askTime === baseAskTime ? [] : [askTime]),
    ...(cast ? [shortHash(marksOf(cast))] : []),
  ].join(' ');
}

/** Says which board the case of the tab has, and how to get back to it. */
function savedBoardText({ askTime, baseAskTime, savedAskTime = baseAskTime }: QimenTab): string {
  const [board, way] = isSameHour(askTime, savedAskTime)
    ? ['按另一套取局口径排的盘', '从档案库再打开这条案例']
    : [` ${savedAskTime} 的盘`, '回到那个时辰'];
  return `案例存的是${board}，批注跟着那一局。${way}`;
}
