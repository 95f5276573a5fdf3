import { memo } from 'react';
import type { StudyIntent } from '../../app';
import { useAiModel } from '../../study/ai/useAiModel';
import type { CaseCtx } from '../../study/cases/caseCtx';
import { useLocalMaterials } from '../../study/materials/useLocalMaterials';
import { useMaterialChoice } from '../../study/materials/useMaterialChoice';
import { useStudyCatalogue } from '../../study/materials/useStudyCatalogue';
import { BoardConversation } from './BoardConversation';

/** A visit to one tab. */
export interface Visit {
  count: number;
  /** What another component has passed to the panel. */
  intent: StudyIntent | null;
  /** The panel was open during this visit. */
  wasOpened: boolean;
}

interface StudyPanelProps {
  visit: Visit;
  isOpen: boolean;
  /** The id of the tab beside the panel. */
  plateId: string;
  /** Unsent questions about this board are kept under it. */
  draftKey: string;
  /** The case on the board; null while the panel is closed. */
  currentCase: CaseCtx | null;
  onClose: () => void;
}

/**
 * AI 研习 beside a board. Each visit to a tab has its own conversation with its own draft, so that
 * nothing of one client can appear beside another. Memoized, so that a closed panel doesn't render
 * when the board changes.
 */
export const StudyPanel = memo(function StudyPanel({ visit, ...board }: StudyPanelProps) {
  const { count, intent, wasOpened } = visit;
  const catalogue = useStudyCatalogue();
  const materials = useMaterialChoice(board.plateId, catalogue);
  const model = useAiModel();
  const local = useLocalMaterials(model.isByok, materials);
  const tools = { catalogue, materials, model, local };
  return wasOpened && <BoardConversation key={count} {...board} {...tools} intent={intent} />;
});
