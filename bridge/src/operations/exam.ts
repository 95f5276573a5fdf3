import type { CreditBalance } from '../records/pay';
import { online, paged } from '../service/declare';

type Answers = Record<string, unknown>;

/** The answers travel as one text. */
const answersOf = (sessionNo: string, answers: Answers) => ({
  sessionNo,
  answers: JSON.stringify(answers),
});

export const exam = {
  start: online('POST /exam/start', (targetLevel: string, restart?: boolean) => ({
    targetLevel,
    restart: restart ?? false,
  })).answers<unknown>(),
  saveProgress: online('POST /exam/save-progress', answersOf).answers<unknown>(),
  submit: online('POST /exam/submit', answersOf).answers<unknown>(),
  balance: online('GET /user/credit/balance').answers<CreditBalance>(),
  levelStatus: online('GET /exam/status/{level}', (level: string) => ({
    level,
  })).answers<unknown>(),
  sessionProgress: online('GET /exam/progress/{sessionNo}', (sessionNo: string) => ({
    sessionNo,
  })).answers<unknown>(),
  history: online('GET /exam/history', paged).answers<unknown>(),
  certHistory: online('GET /exam/cert-history', paged).answers<unknown>(),
};
