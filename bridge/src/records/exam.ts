export interface ExamQuestion {
  questionId: string | number;
  /** Answers go by it: "q_1". */
  index: number;
  /** Several letters may be right only for `MULTI_CHOICE`. */
  questionType?: string;
  title: string;
  /** A JSON list, a JSON object or one option a line. */
  options?: string;
}

/** An attempt at an exam, as it is handed out. */
export interface ExamSession {
  /** Never used twice. */
  sessionNo: string;
  questions?: ExamQuestion[];
  /** Some answers bring only one. */
  firstQuestion?: ExamQuestion;
  /** Seconds that are left. */
  duration?: number;
}

/** "q_1" and so on: a letter, or several joined by commas; empty when it was taken back. */
export type ExamAnswers = Record<string, string>;

export interface ExamResult {
  /** Out of 100. */
  score: number;
  isPassed: boolean;
  correctCount?: number;
  totalQuestions?: number;
  certNo?: string;
}

/** How somebody stands in one level. */
export interface ExamLevelStatus {
  hasInProgress?: boolean;
  inProgressLevelName?: string;
  /** Of the attempt that is open. */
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
