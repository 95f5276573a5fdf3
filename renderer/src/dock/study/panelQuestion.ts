import { bookTitle, type NoteRefPayload, type RelayContext } from '@vondrel/bridge';
import { type CaseCtx, caseHasChart, isSameCase } from '../../study/cases/caseCtx';
import type { Question } from '../../study/conversation/sendQuestion';
import type { MaterialChoice } from '../../study/materials/useMaterialChoice';
import { chartContext, pickedTimeLine, ZIWEI_MARK } from '../../study/question/chartContext';
import { finishQuestion } from '../../study/question/finishQuestion';

/** Set if the panel was opened from an element of the board. */
export interface HandedFacts {
  elementFacts?: string;
  carryZiwei?: boolean;
}

interface Asked {
  text: string;
  studied: CaseCtx | undefined;
  /** The case on the board, with the time that is picked there now. */
  currentCase: CaseCtx | null;
  isReferenced: boolean;
  notes: NoteRefPayload | null;
  handed: HandedFacts;
  materials: Pick<MaterialChoice, 'books' | 'skill' | 'customSkill'>;
  /** The user's own model is told in the main process which books it has got. */
  isByok: boolean;
}

/** Builds the request for a question that is asked beside a board. */
export function panelQuestion(asked: Asked): Question {
  const { text, studied, currentCase, isReferenced, notes, materials, isByok } = asked;
  const isSent = isReferenced && caseHasChart(studied);
  const sent = isSent && studied ? [studied] : [];
  const context: RelayContext = isSent
    ? { ...chartContext(sent, true), ...(notes && { noteRefs: [notes] }) }
    : withoutChart(asked.handed);
  const titles = materials.books.map(({ name }) => bookTitle(name)).join('');
  const about = [
    context.personalContext,
    isSent && currentCase && isSameCase(studied, currentCase) && pickedTimeLine(currentCase),
    titles && !isByok && `参考书目：${titles}—— 请优先依据这些书籍的知识体系与术语口径作答。`,
  ];
  const personalContext = about.filter(Boolean).join('\n');
  return finishQuestion(
    text,
    { ...context, ...(personalContext && { personalContext }) },
    sent,
    materials,
  );
}

const withoutChart = ({ elementFacts, carryZiwei }: HandedFacts): RelayContext => ({
  ...(elementFacts && { docText: elementFacts }),
  ...(carryZiwei && ZIWEI_MARK),
});
