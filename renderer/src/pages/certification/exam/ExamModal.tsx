import type { ExamSession, LocalUser } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { useApp } from '../../../app';
import { useDialog } from '../../../ui/DialogProvider';
import { FailedState } from '../../../ui/EmptyState';
import { useModalDialog } from '../../../ui/useModalDialog';
import { CertView } from '../certificate/CertView';
import { type Level, levelName } from '../levels';
import { countAnswered } from './answers';
import { Clock } from './Clock';
import { Result } from './Result';
import { Sitting } from './Sitting';
import { useExam } from './useExam';
import './exam.css';

interface ExamModalProps {
  /** The account that takes the exam. */
  candidate: LocalUser;
  level: Level;
  /** An attempt that was just started; undefined to continue the open one. */
  initial?: ExamSession;
  onClose: () => void;
}

/** An exam over the whole window, from the first question to the certificate. */
export function ExamModal({ candidate, level, initial, onClose }: ExamModalProps) {
  const nickname = useApp((app) => app.user?.nickname ?? '');
  const { confirm, confirmHarmless } = useDialog();
  const exam = useExam(candidate, level, initial);
  const { attempt, result, error, isHandingIn } = exam;
  const [showsCertificate, setShowsCertificate] = useState(false);
  const dialog = useModalDialog();
  // Focuses the dialog itself: no button is preselected, and Escape still works after the focused
  // element was removed.
  useEffect(() => dialog.current?.focus(), [dialog, attempt?.sessionNo, result, showsCertificate]);

  const progress = `${countAnswered(attempt?.answers ?? {})}/${attempt?.questions.length ?? 0}`;

  async function handIn() {
    if (await confirm(`已完成 ${progress} 题，确定交卷吗？`)) await exam.handIn();
  }

  async function leave() {
    if (attempt && !result) {
      const question = '确定要退出考试吗？答题进度将保留，下次可继续作答';
      if (!(await confirmHarmless(question))) return;
      // If the time ran out while the user was being asked, the result must be shown.
      if (exam.isHandedIn()) return;
      exam.save();
    }
    onClose();
  }

  return (
    <dialog
      ref={dialog}
      className="exam"
      tabIndex={-1}
      aria-label={`${levelName(level)}考试`}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return;
        event.preventDefault();
        if (!event.repeat && !event.nativeEvent.isComposing) void leave();
      }}
      onCancel={(event) => {
        event.preventDefault();
        void leave();
      }}
    >
      {result ? (
        <div className="exam-end">
          {showsCertificate ? (
            <CertView level={level} certNo={result.certNo} nickname={nickname} onClose={onClose} />
          ) : (
            <Result
              result={result}
              onCertificate={() => setShowsCertificate(true)}
              onRetake={exam.retake}
              onClose={onClose}
            />
          )}
        </div>
      ) : (
        <>
          <header className="exam-head">
            <h1>{levelName(level)}考试</h1>
            {attempt && (
              <Clock
                key={attempt.sessionNo}
                endsAt={attempt.endsAt}
                onEnd={() => {
                  if (attempt.questions.length > 0) void exam.handIn();
                }}
              />
            )}
            <span>已答 {progress}</span>
            <button
              type="button"
              className="btn btn-primary"
              disabled={!attempt || isHandingIn}
              onClick={() => void handIn()}
            >
              交卷
            </button>
          </header>
          {error && attempt && (
            <p className="exam-error" role="alert">
              {error}
            </p>
          )}
          {attempt ? (
            <Sitting key={attempt.sessionNo} attempt={attempt} onAnswer={exam.answer} />
          ) : error ? (
            <div className="exam-note">
              <FailedState text={error} onRetry={exam.retry} />
            </div>
          ) : (
            <p className="exam-note">正在组卷…</p>
          )}
          <footer className="exam-foot">
            <button type="button" className="btn" onClick={() => void leave()}>
              退出考试（进度保留）
            </button>
          </footer>
        </>
      )}
    </dialog>
  );
}
