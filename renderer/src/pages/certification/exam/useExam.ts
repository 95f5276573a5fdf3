import {
  type Desk,
  errMsg,
  type ExamAnswers,
  type ExamQuestion,
  type ExamResult,
  type ExamSession,
  type LocalUser,
} from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useActions, useReadApp } from '../../../app';
import { isOtherAccount } from '../../../lib/isOtherAccount';
import { isUnanswered, needsLogin } from '../../../lib/serviceFailures';
import { useDialog } from '../../../ui/DialogProvider';
import type { Level } from '../levels';
import {
  choose,
  forgetAnswers,
  hasUnsaved,
  joinAnswers,
  keepAnswers,
  keepSent,
  keepShared,
  readAnswers,
  sentAnswers,
  sharedAnswers,
  sharedFromHere,
} from './answers';
import { startAttempt } from './startAttempt';

const SAVE_AFTER_MS = 3000;

export interface Attempt {
  sessionNo: string;
  questions: readonly ExamQuestion[];
  answers: ExamAnswers;
  /**
   * When the time is up. A timestamp, so that the clock is right even after the window was hidden.
   */
  endsAt: number;
}

/** The answers that the service has, and those that it last got from this computer. */
interface Saved {
  saved: ExamAnswers;
  before: ExamAnswers;
}

/** The user may have given answers on another computer. */
async function readSaved(exam: Desk['exam'], sessionNo: string): Promise<Saved> {
  // Read first, because a running save may end before the reply that doesn't know of it.
  const [known, sent] = [sharedAnswers(sessionNo), sentAnswers(sessionNo)];
  const saved = (await savedAnswers(exam, sessionNo)) ?? known;
  return { saved, before: sharedFromHere(known, sent, saved) };
}

/** Null if the reply doesn't tell them. */
async function savedAnswers(exam: Desk['exam'], sessionNo: string): Promise<ExamAnswers | null> {
  try {
    return await exam.sessionProgress(sessionNo);
  } catch (failure) {
    if (isUnanswered(failure) || needsLogin(failure)) throw failure;
    return null;
  }
}

async function takeUp(exam: Desk['exam'], session: ExamSession): Promise<Attempt> {
  const { sessionNo, questions, firstQuestion, duration = 0 } = session;
  const endsAt = Date.now() + duration * 1000;
  const { saved, before } = await readSaved(exam, sessionNo);
  // Unsaved changes here are older than this window, so the service's answers win.
  const answers = joinAnswers(before, readAnswers(sessionNo), saved);
  keepAnswers(sessionNo, answers);
  keepShared(sessionNo, saved);
  return {
    sessionNo,
    questions: questions ?? (firstQuestion ? [firstQuestion] : []),
    answers,
    endsAt,
  };
}

/**
 * An attempt at an exam, from its questions to its result. Without `initial` the open one
 * continues.
 */
export function useExam(candidate: LocalUser, level: Level, initial?: ExamSession) {
  const { alert } = useDialog();
  const { setShowLogin } = useActions();
  const readApp = useReadApp();
  const { uid } = candidate;
  /** Another account may sign in after the login has expired. Then these requests are refused. */
  const [{ exam }] = useState(() => desk.as(uid));
  const [attempt, setAttempt] = useState<Attempt | null>(null);
  const [result, setResult] = useState<ExamResult | null>(null);
  const [error, setError] = useState('');
  const [isHandingIn, setHandingIn] = useState(false);
  /** The current attempt, for callbacks that outlive a render. */
  const now = useRef(attempt);
  const handedIn = useRef('');
  const saving = useRef<ReturnType<typeof setTimeout>>(undefined);
  const lastSave = useRef(Promise.resolve());

  const put = (next: Attempt | null) => {
    now.current = next;
    setAttempt(next);
  };

  /** Merges answers that were given on another computer since. Those chosen here now win. */
  async function catchUp(): Promise<Attempt | null> {
    const { sessionNo } = now.current ?? {};
    if (!sessionNo) return null;
    const { saved, before } = await readSaved(exam, sessionNo);
    if (now.current?.sessionNo !== sessionNo) return null;
    const answers = joinAnswers(before, saved, readAnswers(sessionNo));
    keepAnswers(sessionNo, answers);
    keepShared(sessionNo, saved);
    put({ ...now.current, answers });
    return now.current;
  }

  const isOther = () => {
    const { user } = readApp();
    return user !== null && isOtherAccount(user, candidate);
  };

  async function save(): Promise<void> {
    clearTimeout(saving.current);
    if (handedIn.current || isOther()) return;
    const current = await catchUp();
    if (!current || handedIn.current) return;
    const { sessionNo, answers } = current;
    keepSent(sessionNo, answers);
    await exam.saveProgress(sessionNo, answers);
    keepShared(sessionNo, answers);
    setError('');
  }
  /**
   * Shows a refusal, because the exam may have been handed in on another computer. Ignores other
   * failures: the answers are kept here, and the next save sends them too. Saves run one after the
   * other, because a slow one would overwrite newer answers.
   */
  const saveQuietly = () => {
    lastSave.current = lastSave.current.then(save).catch((failure: unknown) => {
      if (!isUnanswered(failure) && !needsLogin(failure)) setError(errMsg(failure));
    });
  };

  async function begin(session: ExamSession | Promise<ExamSession>): Promise<void> {
    try {
      const taken = await takeUp(exam, await session);
      put(taken);
      // The application may have ended before these were saved.
      if (hasUnsaved(taken.sessionNo, taken.answers)) saveQuietly();
    } catch (failure) {
      console.error('[exam] 进入考试失败:', failure);
      setError(errMsg(failure));
      if (needsLogin(failure)) setShowLogin(true);
    }
  }
  const start = useEffectEvent(() => {
    if (!now.current) void begin(initial ?? startAttempt(uid, level, false));
  });
  useEffect(() => start(), []);

  /** Tries again to open the attempt, which the service may have begun already. */
  function retry(): void {
    setError('');
    void begin(startAttempt(uid, level, false));
  }

  function retake(): void {
    setResult(null);
    setError('');
    put(null);
    handedIn.current = '';
    void begin(startAttempt(uid, level, true));
  }

  async function handIn(): Promise<void> {
    const { sessionNo } = now.current ?? {};
    if (!sessionNo || handedIn.current) return;
    if (isOther()) {
      const name = candidate.nickname;
      await alert(`这场考试是「${name}」开始的。请用「${name}」的账号登录，再交卷`);
      setShowLogin(true);
      return;
    }
    handedIn.current = sessionNo;
    clearTimeout(saving.current);
    setHandingIn(true);
    setError('');
    try {
      await catchUp().catch(() => {});
      setResult(await exam.submit(sessionNo, now.current?.answers ?? {}));
      forgetAnswers(sessionNo);
    } catch (failure) {
      handedIn.current = '';
      const reason = errMsg(failure);
      setError(reason);
      // The login dialog opens over the exam, because the clock keeps running.
      if (needsLogin(failure)) setShowLogin(true);
      else void alert(reason.endsWith('重试') ? reason : `${reason}，请重试`);
    } finally {
      setHandingIn(false);
    }
  }

  return {
    attempt,
    result,
    error,
    isHandingIn,
    answer: (question: ExamQuestion, letter: string) => {
      if (!now.current || handedIn.current) return;
      const { sessionNo, answers } = now.current;
      const next = choose(answers, question, letter);
      keepAnswers(sessionNo, next);
      put({ ...now.current, answers: next });
      clearTimeout(saving.current);
      saving.current = setTimeout(saveQuietly, SAVE_AFTER_MS);
    },
    handIn,
    save: saveQuietly,
    isHandedIn: () => handedIn.current !== '',
    retry,
    retake,
  };
}
