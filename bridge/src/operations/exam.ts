import { anything, number, optional, record, rows } from '../forms';
import {
  certRecord,
  examLevelStatus,
  examResult,
  examSession,
  savedAnswers,
} from '../records/exam';
import type { ExamAnswers } from '../records/exam';
import { creditBalance } from '../records/pay';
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
  })).answers(examSession),
  saveProgress: online('POST /exam/save-progress', answersOf).answers(anything),
  submit: online('POST /exam/submit', answersOf).answers(examResult),
  balance: online('GET /user/credit/balance').answers(creditBalance),
  levelStatus: online('GET /exam/status/{level}', (level: string) => ({
    level,
  })).answers(examLevelStatus),
  /** The answers that were last saved; null if the reply tells none. */
  sessionProgress: online('GET /exam/progress/{sessionNo}', (sessionNo: string) => ({
    sessionNo,
  })).answers(savedAnswers),
  history: online('GET /exam/history', paged).answers(anything),
  certHistory: online('GET /exam/cert-history', paged).answers(
    record({ records: rows(certRecord), total: optional(number) }),
  ),
};
