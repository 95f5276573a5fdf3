/*
 * Runs certificate exams from start to result, with one table row per attempt. `takeUp` opens or
 * continues an attempt, `saveAnswers` stores interim answers, and `handIn` marks them and issues a
 * certificate on a pass. Whether an attempt is open is not stored but worked out from its result,
 * its void flag and the clock, so nothing has to close it when time runs out.
 */
import { randomUUID } from 'node:crypto';
import type { ExamAnswers, ExamLevelStatus, ExamResult } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { Refusal } from '../subject';
import { certify } from './certificates';
import { ATTEMPTS, levelOf } from './levels';
import type { Level } from './levels';
import { mark } from './paper';

export const ATTEMPT_TABLE = `
  create table if not exists exam_attempt (
    id integer primary key autoincrement,
    sessionNo text not null unique,
    accountId integer not null,
    level text not null,
    endsAt integer not null,
    answers text not null default '{}',
    isVoid integer not null default 0,
    result text
  );
  create index if not exists exam_attempt_of on exam_attempt (accountId, level);`;

/**
 * Answers are accepted this long after the end, because a hidden window checks the time only once a
 * minute.
 */
const GRACE_MS = 2 * 60_000;

interface Attempt {
  sessionNo: string;
  level: string;
  /**
   * In milliseconds since the epoch, without the grace period.
   */
  endsAt: number;
  /** The answers that were saved last, as JSON. */
  answers: string;
  isVoid: number;
  result: string | null;
}

const isLate = ({ endsAt }: Attempt) => Date.now() > endsAt + GRACE_MS;
const isOpen = (attempt: Attempt) => !attempt.result && !attempt.isVoid && !isLate(attempt);
const resultOf = (text: string) => JSON.parse(text) as ExamResult;
/**
 * Zero during the grace period, although the attempt is still open then: 60 seconds after the end
 * this gives 0, not -60.
 */
const secondsLeft = ({ endsAt }: Attempt) => Math.max(0, Math.round((endsAt - Date.now()) / 1000));

const attemptsOf = (db: Database, accountId: number, level: Level): Attempt[] =>
  db
    .prepare<[number, string], Attempt>(
      'select * from exam_attempt where accountId = ? and level = ? order by id',
    )
    .all(accountId, level.code);

interface Candidate {
  id: number;
  certLevel: string;
}

/**
 * Compares the codes as text, so `L3` covers `L2`. This holds only while the number has one digit:
 * `L10` would sort before `L2`.
 */
const isHeld = ({ certLevel }: Candidate, { code }: Level) => certLevel >= code;

/** Continues the open attempt. Starts a new one if there is none or if `isRestart` is set. */
export function takeUp(db: Database, user: Candidate, level: Level, isRestart: boolean) {
  if (isHeld(user, level)) throw new Refusal('你已持有本级或更高级别的证书，无需再考');
  const attempts = attemptsOf(db, user.id, level);
  const last = attempts.at(-1);
  if (last && isOpen(last) && !isRestart) {
    return { sessionNo: last.sessionNo, duration: secondsLeft(last) };
  }
  // Every row counts, also void and expired ones, so a restart uses up a chance. Checking before
  // the update means that a refused restart leaves the open attempt intact.
  if (attempts.length >= ATTEMPTS)
    throw new Refusal(`${level.name}认证的 ${ATTEMPTS} 次机会已用完`);
  // This also flags attempts that were already marked. They keep their result, which `handIn`
  // looks at first.
  db.prepare('update exam_attempt set isVoid = 1 where accountId = ? and level = ?').run(
    user.id,
    level.code,
  );
  const sessionNo = randomUUID();
  const duration = level.minutes * 60;
  db.prepare(
    'insert into exam_attempt (sessionNo, accountId, level, endsAt) values (?, ?, ?, ?)',
  ).run(sessionNo, user.id, level.code, Date.now() + duration * 1000);
  return { sessionNo, duration };
}

function attemptOf(db: Database, accountId: number, sessionNo: string): Attempt {
  const attempt = db
    .prepare<[string, number], Attempt>(
      'select * from exam_attempt where sessionNo = ? and accountId = ?',
    )
    .get(sessionNo, accountId);
  // An attempt of another account gets the same refusal as an unknown number.
  if (!attempt) throw new Refusal('没有这场考试');
  return attempt;
}

export function saveAnswers(
  db: Database,
  accountId: number,
  { sessionNo, answers }: { sessionNo: string; answers: string },
): void {
  if (!isOpen(attemptOf(db, accountId, sessionNo))) throw new Refusal('这场考试已结束');
  db.prepare('update exam_attempt set answers = ? where sessionNo = ?').run(answers, sessionNo);
}

export const savedAnswers = (db: Database, accountId: number, sessionNo: string) =>
  JSON.parse(attemptOf(db, accountId, sessionNo).answers) as ExamAnswers;

/**
 * Marks an attempt. If the first reply was lost and the client asks again, it gets the same result.
 * Answers that come too late are ignored; those that were saved in time count.
 */
export function handIn(
  db: Database,
  accountId: number,
  { sessionNo, answers }: { sessionNo: string; answers: string },
): ExamResult {
  const attempt = attemptOf(db, accountId, sessionNo);
  // Must come before the void check, so that a marked attempt still returns its result after a
  // later restart.
  if (attempt.result) return resultOf(attempt.result);
  if (attempt.isVoid) throw new Refusal('这场考试已作废');
  // Handed in 90 seconds after the end, the new answers count; after 121 seconds, the saved ones
  // do.
  const counted = isLate(attempt) ? attempt.answers : answers;
  const level = levelOf(attempt.level);
  const marked = mark(level, JSON.parse(counted) as ExamAnswers);
  const result: ExamResult = marked.isPassed
    ? { ...marked, certNo: certify(db, accountId, level) }
    : marked;
  // Stores the answers that were marked, and the result with its certificate number, so a repeated
  // request does not certify again.
  db.prepare('update exam_attempt set answers = ?, result = ? where sessionNo = ?').run(
    counted,
    JSON.stringify(result),
    sessionNo,
  );
  return result;
}

export function standingOf(db: Database, user: Candidate, level: Level): ExamLevelStatus {
  const attempts = attemptsOf(db, user.id, level);
  const last = attempts.at(-1);
  const isGoingOn = last !== undefined && isOpen(last);
  return {
    hasInProgress: isGoingOn,
    inProgressLevelName: isGoingOn ? level.name : undefined,
    remainingSeconds: isGoingOn ? secondsLeft(last) : undefined,
    isExpired: last !== undefined && !last.result && isLate(last),
    remainingAttempts: isHeld(user, level) ? 0 : ATTEMPTS - attempts.length,
    failedCount: attempts.filter(({ result }) => result && !resultOf(result).isPassed).length,
    usedCount: attempts.length,
    userCertLevel: user.certLevel,
  };
}
