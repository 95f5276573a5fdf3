import type {
  CertRecord,
  ExamAnswers,
  ExamLevelStatus,
  ExamResult,
  ExamSession,
} from '../records/exam';
import type { CreditBalance } from '../records/pay';
import { online, paged } from '../service/declare';

/** The service takes the answers as one JSON text. */
const answersOf = (sessionNo: string, answers: ExamAnswers) => ({
  sessionNo,
  answers: JSON.stringify(answers),
});

export const exam = {
  /** Continues the open attempt or starts a new one; with `restart` it always starts a new one. */
  start: online('POST /exam/start', (targetLevel: string, restart?: boolean) => ({
    targetLevel,
    restart: restart ?? false,
  })).answers<ExamSession>(),
  saveProgress: online('POST /exam/save-progress', answersOf).answers<unknown>(),
  submit: online('POST /exam/submit', answersOf).answers<ExamResult>(),
  balance: online('GET /user/credit/balance').answers<CreditBalance>(),
  levelStatus: online('GET /exam/status/{level}', (level: string) => ({
    level,
  })).answers<ExamLevelStatus>(),
  /** The answers that were last saved. */
  sessionProgress: online('GET /exam/progress/{sessionNo}', (sessionNo: string) => ({
    sessionNo,
  })).answers<ExamAnswers | null>(),
  history: online('GET /exam/history', paged).answers<unknown>(),
  certHistory: online('GET /exam/cert-history', paged).answers<{
    records?: CertRecord[];
    total: number;
  }>(),
};
