import type { ExamAnswers, ExamQuestion } from '@vondrel/bridge';
import { keepText, keptText } from '../../../lib/kept';

export const isMulti = ({ questionType }: ExamQuestion): boolean => questionType === 'MULTI_CHOICE';

const answerKey = ({ index }: ExamQuestion): string => `q_${index}`;

export const chosenLetters = (answers: ExamAnswers, question: ExamQuestion): string[] =>
  (answers[answerKey(question)] ?? '').split(',').filter(Boolean);

/** The answers after a press on an option; a second press takes it back. */
export function choose(answers: ExamAnswers, question: ExamQuestion, letter: string): ExamAnswers {
  const before = chosenLetters(answers, question);
  const others = isMulti(question) ? before.filter((chosen) => chosen !== letter) : [];
  const after = before.includes(letter) ? others : [...others, letter].sort();
  return { ...answers, [answerKey(question)]: after.join(',') };
}

export const countAnswered = (answers: ExamAnswers): number =>
  Object.values(answers).filter(Boolean).length;

/** Whoever leaves, or whose window closes, finds the answers again under the number of the attempt. */
const copyKey = (sessionNo: string) => `__exam_answers__${sessionNo}`;

export function readAnswers(sessionNo: string): ExamAnswers {
  try {
    const copy: unknown = JSON.parse(keptText(copyKey(sessionNo)) ?? '');
    return copy && typeof copy === 'object' ? (copy as ExamAnswers) : {};
  } catch {
    return {};
  }
}

export const keepAnswers = (sessionNo: string, answers: ExamAnswers | null): void =>
  keepText(copyKey(sessionNo), answers && JSON.stringify(answers));
