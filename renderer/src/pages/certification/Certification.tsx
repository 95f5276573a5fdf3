import { errMsg, type ExamLevelStatus, type ExamSession, type LocalUser } from '@vondrel/bridge';
import { useRef, useState } from 'react';
import { useActions, useReadApp } from '../../app';
import { formatCountdown } from '../../community/model/times';
import { RetryLine } from '../../community/RetryLine';
import { useTellFailure } from '../../community/useTellFailure';
import { useDialog } from '../../ui/DialogProvider';
import { Page } from '../../ui/Page';
import { ExamModal } from './exam/ExamModal';
import { newAttempt, startAttempt } from './exam/startAttempt';
import { LevelPanel } from './LevelPanel';
import { LEVEL_CARDS, type Level, type LevelCard, levelName } from './levels';
import { useStanding } from './useStanding';
import './certification.css';

interface OpenExam {
  /** The account that has pressed. Another one may sign in while a question waits. */
  candidate: LocalUser;
  level: Level;
  initial?: ExamSession;
}

/** The exams by which users become researchers. */
export function Certification() {
  const { alert, confirm, confirmHarmless } = useDialog();
  const tellFailure = useTellFailure();
  const { setPendingCommunityPage, setShowLogin } = useActions();
  const readApp = useReadApp();
  const { uid, isKnown, standing, reload, onLogin } = useStanding();
  const [isStarting, setStarting] = useState(false);
  const isPicking = useRef(false);
  const [exam, setExam] = useState<OpenExam | null>(null);
  const { statusMap, certRecords, error } = standing;
  const userCert = standing.userCert.toUpperCase();
  const certNoOf = (level: string) =>
    certRecords.find(({ targetLevel }) => targetLevel.toUpperCase() === level)?.certNo ?? '';

  /**
   * `begun` is a new attempt that was being started already when the user pressed, perhaps since an
   * earlier visit to this page. It is opened, and no other one is started.
   */
  async function startExam(next: OpenExam, isNew: boolean, begun?: Promise<ExamSession>) {
    const { candidate, level } = next;
    setStarting(true);
    try {
      await begun;
      // Its clock may have run for a while, so the exam asks again how much time is left.
      if (begun) setExam(next);
      else setExam({ ...next, initial: await startAttempt(candidate.uid, level, isNew) });
    } catch (failure) {
      console.error('[exam] 开始考试失败:', failure);
      await alert(errMsg(failure));
      // The service may have started the exam although the request failed.
      void reload();
    } finally {
      setStarting(false);
    }
  }

  async function onCertClick(card: LevelCard, user = readApp().user): Promise<void> {
    const { level, name } = card;
    if (!user) {
      setPendingCommunityPage('certification');
      setShowLogin(true);
      return;
    }
    const next = { candidate: user, level };
    const begun = newAttempt(user.uid, level);
    let status: ExamLevelStatus = {};
    try {
      status = await desk.as(user.uid).exam.levelStatus(level);
    } catch (failure) {
      // The known one may be older than an attempt that has begun since, which would be given up.
      if (statusMap[level]) return tellFailure(failure);
    }
    const { remainingAttempts: left = 0, usedCount = 0 } = status;
    if (status.hasInProgress) {
      const { inProgressLevelName = name, remainingSeconds } = status;
      const end = futureTime(remainingSeconds ?? 0);
      const time = remainingSeconds ? formatCountdown(end) : '未知';
      const question = `您有未完成的${inProgressLevelName}考试，剩余时间${time}，是否继续上次考试？`;
      if (await confirmHarmless(question)) {
        // If the time has run out since the question, the exam would begin anew.
        const hadTime = Number(remainingSeconds) > 0;
        if (hadTime && Date.parse(end) <= Date.now()) return onCertClick(card, user);
        setExam(next);
      } else if (await confirm('确定重新开始考试吗？将作废旧会话。'))
        await startExam(next, true, begun);
    } else if (status.isExpired) {
      const question = `已超过限定时长，还剩${left}次机会，是否重新考试？`;
      if (await confirm(question)) await startExam(next, true, begun);
    } else if (status.failedCount) {
      const question = `已使用${usedCount}次，还剩${left}次机会，是否重新考试？`;
      if (await confirm(question)) await startExam(next, false, begun);
    } else await startExam(next, false, begun);
  }

  async function pick(card: LevelCard) {
    if (isPicking.current) return;
    isPicking.current = true;
    await onCertClick(card);
    isPicking.current = false;
  }

  const certNo = certNoOf(userCert);
  const held = userCert && levelName(userCert) + (certNo && `（证书号 ${certNo}）`);
  return (
    <Page layout="column" title="认证中心">
      {error && <RetryLine text={error} onRetry={() => void reload()} onLogin={onLogin} />}
      {!isKnown && <p className="hint certification-loading">加载中…</p>}
      <div className="level-panels" data-known={isKnown}>
        {LEVEL_CARDS.map((card) => (
          <LevelPanel
            key={card.level}
            card={card}
            isSignedIn={uid !== undefined}
            certNo={card.level === userCert ? certNoOf(userCert) : undefined}
            hasInProgress={statusMap[card.level]?.hasInProgress}
            remainingAttempts={statusMap[card.level]?.remainingAttempts}
            disabled={!isKnown || isStarting}
            onPick={() => void pick(card)}
          />
        ))}
      </div>
      {isKnown && (
        <p className="certification-mine">
          我的认证状态：
          <b>{held || (uid === undefined ? '登录后查看' : error ? '暂时无法读取' : '未认证')}</b>
        </p>
      )}
      {exam && (
        <ExamModal
          {...exam}
          onClose={() => {
            setExam(null);
            void reload();
          }}
        />
      )}
    </Page>
  );
}

const futureTime = (seconds: number) => new Date(Date.now() + seconds * 1000).toISOString();
