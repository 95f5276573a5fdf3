import type { ExamAnswers, ExamQuestion } from '@vondrel/bridge';
import { QUESTIONS } from '../content/community/questions';
import type { Level } from './levels';

const itemsOf = (level: Level) => QUESTIONS.filter((item) => item.level === level.code);

/** The options are not shuffled, because the letters of the answers refer to their order. */
export const questionsOf = (level: Level): ExamQuestion[] =>
  itemsOf(level).map(({ title, options, answer }, position) => ({
    questionId: `${level.code}-${position + 1}`,
    index: position + 1,
    questionType: answer.includes(',') ? 'MULTI_CHOICE' : 'SINGLE_CHOICE',
    title,
    options: typeof options === 'string' ? options : JSON.stringify(options),
  }));

/** The right answers, printed for the developer who runs the service. */
export const solutionOf = (level: Level): string =>
  itemsOf(level)
    .map(({ answer }, position) => `${position + 1}.${answer.replaceAll(',', '')}`)
    .join(' ');

export function mark(level: Level, answers: ExamAnswers) {
  const items = itemsOf(level);
  const right = items.filter(({ answer }, position) => answers[`q_${position + 1}`] === answer);
  const score = (100 * right.length) / items.length;
  return {
    score: Math.round(score),
    isPassed: score >= level.passScore,
    correctCount: right.length,
    totalQuestions: items.length,
  };
}
