import { useEffect, useMemo, useState } from 'react';
import { useActions, useApp } from '../../app';
import { boardKey } from '../../app/tabs/boardKey';
import { readSetting } from '../../settings/table';
import type { CaseCtx } from '../../study/cases/caseCtx';
import { loadLater } from '../../ui/loadLater';
import type { Visit } from './StudyPanel';

export const StudyHelp = loadLater(
  async () => (await import('../help/StudyHelpPanel')).StudyHelpPanel,
);
const StudyPanel = loadLater(async () => (await import('./StudyPanel')).StudyPanel);

/** The panel's button in the dock. */
export const STUDY_ITEM = {
  key: 'study',
  icon: 'icons/ai.png',
  label: 'AI 研习（可注入书籍与技能）',
  short: 'AI',
} as const;

export const HELP_ITEM = {
  key: 'help',
  icon: 'icons/help-icon.png',
  label: '帮助 · AI 研习使用教程',
  short: '帮助',
} as const;

export const useStudyEntry = (): boolean =>
  useApp((app) => readSetting(app.settings, 'mingpan.study.showStudy'));

interface StudyDockProps {
  isOpen: boolean;
  /** The id of the tab beside the panel. */
  plateId: string;
  /** Builds the case from the board. A new function means that the board has changed. */
  caseOf: () => CaseCtx | null;
  onClose: () => void;
}

/**
 * The panel AI 研习. It is created when it is first opened and then stays, even while it is closed.
 * A closed panel does no work when the board changes.
 */
export function StudyDock({ isOpen, plateId, caseOf, onClose }: StudyDockProps) {
  const isOffered = useStudyEntry();
  const [isNeeded, setNeeded] = useState(isOpen);
  if (isOpen && !isNeeded) setNeeded(true);
  const visit = useVisit(plateId, isOpen);
  const currentCase = useMemo(() => (isOpen ? caseOf() : null), [isOpen, caseOf]);
  const board = useApp((app) => boardKey(app, plateId));
  return (
    isOffered &&
    isNeeded && (
      <StudyPanel
        visit={visit}
        isOpen={isOpen}
        plateId={plateId}
        draftKey={`question:${board}`}
        currentCase={currentCase}
        onClose={onClose}
      />
    )
  );
}

/**
 * The visit to the tab beside the panel. A new one begins with each change of tab, and with each
 * `studyIntent` of another component.
 */
function useVisit(plateId: string, isOpen: boolean): Visit {
  // An intent for the study page must not be taken here while that page is still loading.
  const handed = useApp((app) => (app.page === 'study' ? null : app.studyIntent));
  const { setStudyIntent } = useActions();
  const [visit, setVisit] = useState({ plateId, count: 0, intent: handed, wasOpened: isOpen });
  if (visit.plateId !== plateId || (handed && handed !== visit.intent)) {
    setVisit({ plateId, count: visit.count + 1, intent: handed, wasOpened: isOpen });
  } else if (isOpen && !visit.wasOpened) {
    setVisit({ ...visit, wasOpened: true });
  }
  useEffect(() => {
    if (handed) setStudyIntent(null);
  }, [handed, setStudyIntent]);
  return visit;
}
