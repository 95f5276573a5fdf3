import type { ExamAnswers, ExamQuestion } from '@vondrel/bridge';
import { keepText, keptText } from '../../../lib/kept';

export const isMulti = ({ questionType }: ExamQuestion): boolean => questionType === 'MULTI_CHOICE';

const answerKey = ({ index }: ExamQuestion): string => `q_${index}`;

export const chosenLetters = (answers: ExamAnswers, question: ExamQuestion): string[] =>
  (answers[answerKey(question)] ?? '').split(',').filter(Boolean);

/** The answers after a click on an option; a second click clears it. */
export function choose(answers: ExamAnswers, question: ExamQuestion, letter: string): ExamAnswers {
  const before = chosenLetters(answers, question);
  const others = isMulti(question) ? before.filter((chosen) => chosen !== letter) : [];
  const after = before.includes(letter) ? others : [...others, letter].sort();
  return { ...answers, [answerKey(question)]: after.join(',') };
}

export const countAnswered = (answers: ExamAnswers): number =>
  Object.values(answers).filter(Boolean).length;

/**
 * Merges the answers of an attempt that were changed in two places since both had `before`. If both
 * changed the same answer, `later` wins.
 */
export function joinAnswers(
  before: ExamAnswers,
  earlier: ExamAnswers,
  later: ExamAnswers,
): ExamAnswers {
  const changed = Object.entries(later).filter(([key, letters]) => letters !== before[key]);
  return { ...before, ...earlier, ...Object.fromEntries(changed) };
}

/**
 * The answers are kept under the attempt's number, so that they survive closing the exam or the
 * window.
 */
const copyKey = (sessionNo: string) => `__exam_answers__${sessionNo}`;
/** The answers that the service is known to have. */
const sharedKey = (sessionNo: string) => `__exam_saved__${sessionNo}`;

function read(key: string): ExamAnswers {
  try {
    const copy: unknown = JSON.parse(keptText(key) ?? '');
    return copy && typeof copy === 'object' ? (copy as ExamAnswers) : {};
  } catch {
    return {};
  }
}

export const readAnswers = (sessionNo: string): ExamAnswers => read(copyKey(sessionNo));
export const sharedAnswers = (sessionNo: string): ExamAnswers => read(sharedKey(sessionNo));

export const keepAnswers = (sessionNo: string, answers: ExamAnswers): void =>
  keepText(copyKey(sessionNo), JSON.stringify(answers));
export const keepShared = (sessionNo: string, answers: ExamAnswers): void =>
  keepText(sharedKey(sessionNo), JSON.stringify(answers));

export function forgetAnswers(sessionNo: string): void {
  keepText(copyKey(sessionNo), null);
  keepText(sharedKey(sessionNo), null);
}
