import { useEffect, useMemo, useState } from 'react';
import { type StudyIntent, useActions, useApp } from '../../app';
import { readSetting } from '../../settings/table';
import type { CaseCtx } from '../../study/cases/caseCtx';
import { loadLater } from '../../ui/loadLater';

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
  const [intent, generation] = useTakenIntent();
  // Counts the visits to tabs: when the user comes back to a tab, a new conversation begins.
  const [visit, setVisit] = useState({ plateId, count: 0 });
  if (visit.plateId !== plateId) setVisit({ plateId, count: visit.count + 1 });
  const currentCase = useMemo(() => (isOpen ? caseOf() : null), [isOpen, caseOf]);
  return (
    isOffered &&
    isNeeded && (
      <StudyPanel
        key={generation}
        isOpen={isOpen}
        plateId={`${plateId} ${visit.count}`}
        draftKey={`question:${plateId}`}
        currentCase={currentCase}
        intent={intent}
        onClose={onClose}
      />
    )
  );
}

/** Takes the `studyIntent` of another component. Each new one resets the panel. */
function useTakenIntent(): [StudyIntent | null, number] {
  // An intent for the study page must not be taken here while that page is still loading.
  const handed = useApp((app) => (app.page === 'study' ? null : app.studyIntent));
  const { setStudyIntent } = useActions();
  const [taken, setTaken] = useState({ intent: handed, generation: 0 });
  if (handed && handed !== taken.intent) {
    setTaken({ intent: handed, generation: taken.generation + 1 });
  }
  useEffect(() => {
    if (handed) setStudyIntent(null);
  }, [handed, setStudyIntent]);
  return [taken.intent, taken.generation];
}
