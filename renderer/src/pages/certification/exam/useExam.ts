import {
  errMsg,
  type ExamAnswers,
  type ExamQuestion,
  type ExamResult,
  type ExamSession,
} from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useActions } from '../../../app';
import { needsLogin } from '../../../lib/serviceFailures';
import { useDialog } from '../../../ui/DialogProvider';
import type { Level } from '../levels';
import { choose, keepAnswers, readAnswers } from './answers';

const SAVE_AFTER_MS = 3000;

export interface Attempt {
  sessionNo: string;
  questions: readonly ExamQuestion[];
  answers: ExamAnswers;
  /** The clock runs towards it, whether the window is seen or not. */
  endsAt: number;
}

function takeUp({ sessionNo, questions, firstQuestion, duration = 0 }: ExamSession): Attempt {
  return {
    sessionNo,
    questions: questions ?? (firstQuestion ? [firstQuestion] : []),
    answers: readAnswers(sessionNo),
    endsAt: Date.now() + duration * 1000,
  };
}

/** An attempt at an exam, from its questions to its result. Without `initial` the open one goes on. */
export function useExam(level: Level, initial?: ExamSession) {
  const { alert } = useDialog();
  const { setShowLogin } = useActions();
  const [attempt, setAttempt] = useState(() => (initial ? takeUp(initial) : null));
  const [result, setResult] = useState<ExamResult | null>(null);
  const [error, setError] = useState('');
  const [isHandingIn, setHandingIn] = useState(false);
  /** The current attempt, for callbacks that outlive a render. */
  const now = useRef(attempt);
  const handedIn = useRef('');
  const saving = useRef<ReturnType<typeof setTimeout>>(undefined);

  const put = (next: Attempt | null) => {
    now.current = next;
    setAttempt(next);
  };
  const save = () => {
    clearTimeout(saving.current);
    if (!now.current || handedIn.current) return;
    const { sessionNo, answers } = now.current;
    void desk.exam.saveProgress(sessionNo, answers).catch(() => {});
  };

  async function begin(restart: boolean): Promise<void> {
    setResult(null);
    setError('');
    put(null);
    handedIn.current = '';
    try {
      put(takeUp(await desk.exam.start(level, restart)));
    } catch (failure) {
      console.error('[exam] 进入考试失败:', failure);
      setError(errMsg(failure));
    }
  }
  const start = useEffectEvent(() => {
    if (!now.current) void begin(false);
  });
  useEffect(() => start(), []);

  async function handIn(): Promise<void> {
    const { sessionNo, answers } = now.current ?? {};
    if (!sessionNo || !answers || handedIn.current) return;
    handedIn.current = sessionNo;
    clearTimeout(saving.current);
    setHandingIn(true);
    setError('');
    try {
      setResult(await desk.exam.submit(sessionNo, answers));
      keepAnswers(sessionNo, null);
    } catch (failure) {
      handedIn.current = '';
      const reason = errMsg(failure);
      setError(reason);
      // Over the exam: the clock goes on.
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
      saving.current = setTimeout(save, SAVE_AFTER_MS);
    },
    handIn,
    save,
    isHandedIn: () => handedIn.current !== '',
    retake: () => begin(true),
  };
}
