/*
 * Takes first-level exams from start to certificate, with a clock that the tests move by hand.
 * `takeUp` gives the `sessionNo` under which answers are saved and handed in, and `standingOf`
 * tells what is left. The store is shared, so tests that need accounts create new ones.
 */
import type { ExamAnswers, ExamSession } from '@vondrel/bridge';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { QUESTIONS } from '../content/community/questions';
import { accountOf, addAccount } from '../people';
import { SmsCodes } from '../smsCodes';
import { openStore } from '../store';
import { handIn, saveAnswers, savedAnswers, standingOf, takeUp } from './attempts';
import { levelOf } from './levels';
import { mark } from './paper';

// Only `Date` is faked, so real timers keep running while `advanceTimersByTime` moves the time of
// day.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2027, 2, 1, 9), toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

const MINUTE = 60_000;
const state = openStore(undefined, { codes: new SmsCodes(() => {}), print: () => {} });
const { db } = state;
const L1 = levelOf('L1');
let people = 0;
/**
 * Counts up, so the first account gets 13500000001 and phones do not repeat in the shared store.
 */
const newcomer = () => addAccount(state, { phone: `135${String(++people).padStart(8, '0')}` });

const questions = QUESTIONS.filter(({ level }) => level === 'L1');
/**
 * Numbers the keys from `q_1` in the order of `QUESTIONS`, as `mark` does; a smaller `count`
 * leaves the remaining questions unanswered.
 */
const rightAnswers = (count = questions.length): ExamAnswers =>
  Object.fromEntries(questions.slice(0, count).map(({ answer }, i) => [`q_${i + 1}`, answer]));
const paperOf = ({ sessionNo }: Pick<ExamSession, 'sessionNo'>, answers: ExamAnswers) => ({
  sessionNo,
  answers: JSON.stringify(answers),
});

test('80 points pass the first level, and 75 do not', () => {
  // With 20 questions each is worth 5 points, so 16 right answers are exactly the pass score of
  // 80.
  expect(mark(L1, rightAnswers(16))).toMatchObject({ score: 80, isPassed: true });
  expect(mark(L1, rightAnswers(15))).toMatchObject({ score: 75, isPassed: false });
  expect(mark(L1, { q_1: '' })).toMatchObject({ correctCount: 0, totalQuestions: 20 });
});

test('an attempt can be continued until its time is up, and there are only three', () => {
  const user = newcomer();
  const first = takeUp(db, user, L1, false);
  expect(first.duration).toBe(2400);
  vi.advanceTimersByTime(10 * MINUTE);
  // Taking up again returns the same attempt with 2400 - 600 = 1800 seconds left.
  expect(takeUp(db, user, L1, false)).toEqual({ ...first, duration: 1800 });
  expect(standingOf(db, user, L1)).toMatchObject({ hasInProgress: true, remainingSeconds: 1800 });

  // 43 minutes after the start the 40 are over, and the expired attempt counts as used though
  // nothing was handed in.
  vi.advanceTimersByTime(33 * MINUTE);
  expect(standingOf(db, user, L1)).toMatchObject({
    hasInProgress: false,
    isExpired: true,
    remainingAttempts: 2,
  });
  const second = takeUp(db, user, L1, true);
  // Starting the second attempt has voided the first.
  expect(() => handIn(db, user.id, paperOf(first, rightAnswers()))).toThrow('作废');
  expect(handIn(db, user.id, paperOf(second, {}))).toMatchObject({ score: 0, isPassed: false });
  expect(standingOf(db, user, L1)).toMatchObject({
    failedCount: 1,
    usedCount: 2,
    isExpired: false,
  });
  const third = takeUp(db, user, L1, false);
  expect(new Set([first, second, third].map(({ sessionNo }) => sessionNo)).size).toBe(3);
  expect(() => takeUp(db, user, L1, true)).toThrow('机会已用完');
  // The refused restart has not ended the third attempt.
  expect(takeUp(db, user, L1, false).sessionNo).toBe(third.sessionNo);
});

test('a passed exam gives one certificate, even if it is handed in twice', () => {
  const user = newcomer();
  const attempt = takeUp(db, user, L1, false);
  const result = handIn(db, user.id, paperOf(attempt, rightAnswers()));
  expect(result.certNo).toMatch(/^VDL1-\d{6}$/);
  // The empty answers of the second call are ignored, and the first result comes back.
  expect(handIn(db, user.id, paperOf(attempt, {}))).toEqual(result);
  // `user` still holds the empty level from its creation, so the account is read again.
  const certified = accountOf(db, user.phone)!;
  expect(certified.certLevel).toBe('L1');
  expect(() => takeUp(db, certified, L1, true)).toThrow('证书');
  const other = newcomer();
  const next = handIn(db, other.id, paperOf(takeUp(db, other, L1, false), rightAnswers()));
  expect(next.certNo).not.toBe(result.certNo);
});

test('after the end only answers that were saved in time count', () => {
  const user = newcomer();
  const attempt = takeUp(db, user, L1, false);
  saveAnswers(db, user.id, paperOf(attempt, rightAnswers(3)));
  expect(savedAnswers(db, user.id, attempt.sessionNo)).toEqual(rightAnswers(3));
  expect(() => saveAnswers(db, newcomer().id, paperOf(attempt, {}))).toThrow('没有这场考试');
  vi.advanceTimersByTime(60 * MINUTE);
  expect(() => saveAnswers(db, user.id, paperOf(attempt, rightAnswers()))).toThrow('已结束');
  // The 20 answers sent late do not count; the three saved in time are marked.
  expect(handIn(db, user.id, paperOf(attempt, rightAnswers())).correctCount).toBe(3);
});
