import { useEffect, useMemo, useState } from 'react';
import { type StudyIntent, useActions, useApp } from '../../app';
import { readSetting } from '../../settings/table';
import type { CaseCtx } from '../../study/cases/caseCtx';
import { loadLater } from '../../ui/loadLater';

export const StudyHelp = loadLater(
  async () => (await import('../help/StudyHelpPanel')).StudyHelpPanel,
);
const StudyPanel = loadLater(async () => (await import('./StudyPanel')).StudyPanel);

/** What opens it from the rail of a dock. */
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
  /** The tab beside it. */
  plateId: string;
  /** Makes the case on its board; another function only when there is another board. */
  caseOf: () => CaseCtx | null;
  onClose: () => void;
}

/**
 * The study panel of a dock. It comes with its first opening and then stays, folded or not; folded it
 * costs a board nothing.
 */
export function StudyDock({ isOpen, plateId, caseOf, onClose }: StudyDockProps) {
  const isOffered = useStudyEntry();
  const [isNeeded, setNeeded] = useState(isOpen);
  if (isOpen && !isNeeded) setNeeded(true);
  const [intent, generation] = useTakenIntent();
  // Back on a tab after another one, the conversation about that one is over as well.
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

/** What another part of the page hands over: each time the panel begins anew with it. */
function useTakenIntent(): [StudyIntent | null, number] {
  // On the way to the study page this one stands until the other is loaded.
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
