import {
  type Form,
  type Formed,
  flag,
  ifGiven,
  key,
  list,
  number,
  optional,
  record,
  text,
  words,
} from '../forms';
import { isRecord } from '../isRecord';

export type ExamQuestion = Formed<typeof examQuestion>;

const examQuestion = record({
  /** The number under which the answer is stored, as in "q_1". */
  index: number,
  /** Several letters may be right only for `MULTI_CHOICE`. */
  questionType: ifGiven(text),
  title: text,
  /** A JSON list, a JSON object, or text with one option per line. */
  options: ifGiven(text),
});

/** An attempt at an exam, as it is handed out. */
export type ExamSession = Formed<typeof examSession>;

export const examSession = record({
  /** Unique for every attempt. */
  sessionNo: key,
  questions: ifGiven(list(examQuestion)),
  /** Some replies have only this question instead of the list. */
  firstQuestion: ifGiven(examQuestion),
  /** Seconds that are left. */
  duration: ifGiven(number),
});

/**
 * Answers by question ("q_1"): one letter, or several joined by commas. Empty if the user has
 * removed the answer.
 */
export type ExamAnswers = Record<string, string>;

const ANSWER = /^q_\d+$/;

/**
 * The service gets the answers as a JSON text. It may send back that text or the answers themselves,
 * either of them also as `answers` in a record. Whatever else it sends, an exam has to go on.
 */
export const savedAnswers: Form<ExamAnswers | null> = (value) => {
  const sent = typeof value === 'string' ? parsed(value) : value;
  if (!isRecord(sent)) return null;
  const own = Object.entries(sent).flatMap(([name, letters]) => {
    // Some services send null for an empty text.
    const read = letters ?? '';
    return ANSWER.test(name) && typeof read === 'string' ? [[name, read] as const] : [];
  });
  return { ...savedAnswers(sent.answers), ...Object.fromEntries(own) };
};

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

export type ExamResult = Formed<typeof examResult>;

export const examResult = record({
  /** Out of 100. */
  score: number,
  isPassed: flag,
  correctCount: optional(number),
  totalQuestions: optional(number),
  certNo: optional(text),
});

/** The user's attempts at the exam of one level. */
export type ExamLevelStatus = Formed<typeof examLevelStatus>;

export const examLevelStatus = record({
  hasInProgress: ifGiven(flag),
  inProgressLevelName: optional(text),
  /** The time left in the open attempt. */
  remainingSeconds: optional(number),
  /** The last attempt ran out of time. */
  isExpired: ifGiven(flag),
  remainingAttempts: ifGiven(number),
  failedCount: ifGiven(number),
  usedCount: ifGiven(number),
  userCertLevel: optional(text),
});

export type CertRecord = Formed<typeof certRecord>;

export const certRecord = record({
  certNo: words,
  targetLevel: words,
  /** 1 when it is valid. */
  status: optional(number),
});
