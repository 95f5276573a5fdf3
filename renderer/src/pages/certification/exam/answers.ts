import type { ExamAnswers, ExamQuestion } from '@vondrel/bridge';
import { keepText, keptText, parsedText } from '../../../lib/kept';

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
 * The answers that the service last got from here: the known ones, and those that were sent without
 * a reply and are now among the `saved` ones. So these are no changes from another computer.
 */
export function sharedFromHere(
  known: ExamAnswers,
  sent: readonly ExamAnswers[],
  saved: ExamAnswers,
): ExamAnswers {
  const arrived = Object.entries(saved).filter(([key, letters]) =>
    sent.some((answers) => answers[key] === letters),
  );
  return { ...known, ...Object.fromEntries(arrived) };
}

/** Whether `saved` has all of these answers. */
const isIn = (answers: ExamAnswers, saved: ExamAnswers): boolean =>
  Object.entries(answers).every(([key, letters]) => letters === (saved[key] ?? ''));

/**
 * The answers are kept under the attempt's number, so that they survive closing the exam or the
 * window.
 */
const copyKey = (sessionNo: string) => `__exam_answers__${sessionNo}`;
/** The answers that the service is known to have. */
const sharedKey = (sessionNo: string) => `__exam_saved__${sessionNo}`;
/** A list of answers that were sent without a success: the service may have got them or not. */
const sentKey = (sessionNo: string) => `__exam_sent__${sessionNo}`;

/**
 * How long they may still arrive after the service has told or taken other ones. Later, the same
 * answers come from another computer.
 */
const LATE_MS = 20_000;

interface Sent {
  answers: ExamAnswers;
  until?: number;
}

function read<Kept extends object>(key: string, none: Kept): Kept {
  const kept = parsedText(keptText(key));
  return kept && typeof kept === 'object' ? (kept as Kept) : none;
}

export const readAnswers = (sessionNo: string): ExamAnswers => read(copyKey(sessionNo), {});
export const sharedAnswers = (sessionNo: string): ExamAnswers => read(sharedKey(sessionNo), {});
const readSent = (sessionNo: string): Sent[] =>
  read<Sent[]>(sentKey(sessionNo), []).filter(({ until = Infinity }) => Date.now() < until);
export const sentAnswers = (sessionNo: string): ExamAnswers[] =>
  readSent(sessionNo).map(({ answers }) => answers);

export const hasUnsaved = (sessionNo: string, answers: ExamAnswers): boolean =>
  !isIn(answers, sharedAnswers(sessionNo));

export const keepAnswers = (sessionNo: string, answers: ExamAnswers): void =>
  keepText(copyKey(sessionNo), JSON.stringify(answers));

/** Call this before the answers are sent. */
export const keepSent = (sessionNo: string, answers: ExamAnswers): void =>
  keepText(sentKey(sessionNo), JSON.stringify([...readSent(sessionNo), { answers }]));

/** Call this when the service is known to have the answers. */
export function keepShared(sessionNo: string, answers: ExamAnswers): void {
  keepText(sharedKey(sessionNo), JSON.stringify(answers));
  const until = Date.now() + LATE_MS;
  const open = readSent(sessionNo)
    .filter((sent) => !isIn(sent.answers, answers))
    .map((sent) => ({ until, ...sent }));
  keepText(sentKey(sessionNo), open.length > 0 ? JSON.stringify(open) : null);
}

export function forgetAnswers(sessionNo: string): void {
  for (const key of [copyKey, sharedKey, sentKey]) keepText(key(sessionNo), null);
}
