export interface ExamQuestion {
  questionId: string | number;
  /** The number under which the answer is stored, as in "q_1". */
  index: number;
  /** Several letters may be right only for `MULTI_CHOICE`. */
  questionType?: string;
  title: string;
  /** A JSON list, a JSON object, or text with one option per line. */
  options?: string;
}

/** An attempt at an exam, as it is handed out. */
export interface ExamSession {
  /** Unique for every attempt. */
  sessionNo: string;
  questions?: ExamQuestion[];
  /** Some replies have only this question instead of the list. */
  firstQuestion?: ExamQuestion;
  /** Seconds that are left. */
  duration?: number;
}

/**
 * Answers by question ("q_1"): one letter, or several joined by commas. Empty if the user has
 * removed the answer.
 */
export type ExamAnswers = Record<string, string>;

export interface ExamResult {
  /** Out of 100. */
  score: number;
  isPassed: boolean;
  correctCount?: number;
  totalQuestions?: number;
  certNo?: string;
}

/** The user's attempts at the exam of one level. */
export interface ExamLevelStatus {
  hasInProgress?: boolean;
  inProgressLevelName?: string;
  /** The time left in the open attempt. */
  remainingSeconds?: number;
  /** The last attempt ran out of time. */
  isExpired?: boolean;
  remainingAttempts?: number;
  failedCount?: number;
  usedCount?: number;
  userCertLevel?: string;
}

export interface CertRecord {
  certNo: string;
  targetLevel: string;
  /** 1 when it is valid. */
  status: number;
}
