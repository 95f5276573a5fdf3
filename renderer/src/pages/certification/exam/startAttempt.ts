import type { ExamSession } from '@vondrel/bridge';
import { oneRun, runUnderway } from '../../../lib/oneRun';
import type { Level } from '../levels';

const keyOf = (uid: string, level: Level, isNew: boolean) =>
  `exam ${uid} ${level} ${isNew ? 'new' : 'open'}`;

/** A new attempt that this account has asked for, if the service hasn't answered yet. */
export const newAttempt = (uid: string, level: Level): Promise<ExamSession> | undefined =>
  runUnderway(keyOf(uid, level, true));

/**
 * Continues the open attempt or starts a new one; with `isNew` it always starts a new one. While
 * a new one is being started, further calls get that one, because users have only a few attempts.
 */
export const startAttempt = (uid: string, level: Level, isNew: boolean): Promise<ExamSession> =>
  newAttempt(uid, level) ??
  oneRun(keyOf(uid, level, isNew), () => desk.as(uid).exam.start(level, isNew));
