import { useCallback, useEffect, useRef, useState } from 'react';
import { type ChartTab, type DockKey, useActions, useApp } from '../../app';
import { pickedLuckText } from '../../charts/bazi/baziCase';
import type { LuckMonth } from '../../charts/bazi/luck';
import { keptPlateSettings } from '../../charts/plateSettings';
import { AI_CHART_ITEM, AiChartDock } from '../../dock/aiChart/AiChartDock';
import { type DockItem, RightDock } from '../../dock/RightDock';
import {
  HELP_ITEM,
  STUDY_ITEM,
  StudyDock,
  StudyHelp,
  useStudyEntry,
} from '../../dock/study/StudyDock';
import type { BoardCaption } from '../../export/share/caption';
import type { CaseCtx } from '../../study/cases/caseCtx';
import { caseOfTab } from '../../study/cases/caseOfTab';
import { loadLater } from '../../ui/loadLater';
import { pickedTimeText } from './layers/pickedTime';
import { TimelinePanel } from './layers/TimelinePanel';
import { SaveFirstDialog } from './SaveFirstDialog';
import { useOpenDock } from './useOpenDock';
import type { ZiweiChart } from './useZiweiChart';

const NoteDrawer = loadLater(async () => (await import('../../dock/notes/NoteDrawer')).NoteDrawer);

const UNSAVED_HINT =
  '当前命盘还没有保存到档案库。请先点标签上的「存」（保存此盘到档案库），保存后即可在这里添加批注。';

interface ChartDockProps {
  tab: ChartTab;
  /** Null for a tab of 八字. */
  chart: ZiweiChart | null;
  /** The luck period that is picked on a 八字 board. */
  luck: LuckMonth | undefined;
  /** The user has hidden the person in the middle of the board. */
  isHidden: boolean;
  /** What belongs below the board in a document. */
  caption: () => BoardCaption;
}

/** One dock for both kinds of charts, so that its panels stay mounted when the tab changes. */
export function ChartDock({ tab, chart, luck, isHidden, caption }: ChartDockProps) {
  const open = useOpenDock();
  const { setRightDock } = useActions();
  const [isAsking, setAsking] = useState(false);
  const hasStudy = useStudyEntry();
  useNewStudyEntry(hasStudy);
  // The pillars sent to the panels follow the current settings, even if those change meanwhile.
  const settings = useApp((app) => keptPlateSettings(app.settings));
  const { birth, shown } = chart ?? {};
  const withTime = useCallback(
    (studied: CaseCtx | null): CaseCtx | null => {
      if (!studied) return null;
      if (shown) return { ...studied, isHidden, pickedTime: pickedTimeText(shown) };
      return luck
        ? { ...studied, luck, pickedTime: pickedLuckText(tab.person, settings, luck) }
        : studied;
    },
    [tab.person, settings, shown, luck, isHidden],
  );
  const caseOf = useCallback(
    () => withTime(caseOfTab(tab, birth, settings)),
    [tab, birth, settings, withTime],
  );
  // A reading speaks of the chart as it is displayed, with its time layer.
  const shownCaseOf = useCallback(
    () => withTime(caseOfTab(tab, shown, settings)),
    [tab, shown, settings, withTime],
  );
  const close = useCallback(() => setRightDock('none'), [setRightDock]);
  const item = (key: DockKey, look: Omit<DockItem, 'key' | 'active' | 'onClick'>): DockItem => ({
    ...look,
    key,
    active: key === open,
    onClick() {
      if (key === open) close();
      else if (key === 'notes' && !tab.uid) setAsking(true);
      else setRightDock(key);
    },
  });
  const items = [
    ...(chart
      ? [item('timeline', { label: '时间维度', short: '时间', icon: 'icons/icon-clock.png' })]
      : []),
    item('notes', { label: '批注', short: '批注', icon: 'icons/pizhu.png' }),
    ...(hasStudy ? [item('study', { ...STUDY_ITEM, label: 'AI 研习' })] : []),
    item('aichart', { ...AI_CHART_ITEM, label: 'AI 解析 / 合盘' }),
    item('help', HELP_ITEM),
  ];
  return (
    <>
      <RightDock items={items}>
        {/* Beside another panel it is absent, so that it slides only when the dock opens or closes. */}
        {chart && (open === 'timeline' || open === 'none') && (
          <TimelinePanel
            chart={chart.birth}
            layer={chart.layer}
            onLayerChange={chart.setLayer}
            folded={open === 'none'}
            onFold={close}
          />
        )}
        {open === 'notes' && (
          <NoteDrawer
            uid={tab.uid}
            name={tab.name}
            scopeKey={tab.id}
            unsavedHint={UNSAVED_HINT}
            isHidden={isHidden}
            boardCaption={caption}
            onClose={close}
          />
        )}
        <StudyDock isOpen={open === 'study'} plateId={tab.id} caseOf={caseOf} onClose={close} />
        <AiChartDock
          isOpen={open === 'aichart'}
          plateId={tab.id}
          caseOf={shownCaseOf}
          onClose={close}
        />
        <StudyHelp open={open === 'help'} focus={chart ? 'ziwei' : 'bazi'} onClose={close} />
      </RightDock>
      {isAsking && (
        <SaveFirstDialog
          tab={tab}
          onSaved={() => setRightDock('notes')}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  );
}

/** Opens the study panel if the user turns its entry on in another window. */
function useNewStudyEntry(hasStudy: boolean): void {
  const { setStudyIntent, setRightDock } = useActions();
  const had = useRef(hasStudy);
  useEffect(() => {
    if (hasStudy && !had.current) {
      setStudyIntent(null);
      setRightDock('study');
    }
    had.current = hasStudy;
  }, [hasStudy, setStudyIntent, setRightDock]);
}
