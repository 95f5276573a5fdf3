/*
 * Shows the outcome of an exam that was handed in, and offers the certificate after a pass or
 * another attempt after a failure. It decides nothing itself: the result comes in ready, and the
 * buttons call back to the parent.
 */
import type { ExamResult } from '@vondrel/bridge';

interface ResultProps {
  result: ExamResult;
  onCertificate: () => void;
  onRetake: () => void;
  onClose: () => void;
}

export function Result({ result, onCertificate, onRetake, onClose }: ResultProps) {
  // The dashes replace only undefined counts, so a count of 0 is displayed as 0. The verdict
  // follows `isPassed` and not the rounded score: 79.6 is displayed as 80 either way.
  const { score, isPassed, correctCount = '—', totalQuestions = '—', certNo } = result;
  return (
    <section className="card exam-result" data-passed={isPassed}>
      <p className="exam-verdict">{isPassed ? '恭喜通过' : '未通过'}</p>
      <p className="exam-score">
        <b>{Math.round(score)}</b> / 100
      </p>
      <p>
        答对 {correctCount} / {totalQuestions} 题
      </p>
      {certNo && <p className="selectable">证书号：{certNo}</p>}
      <footer>
        <button type="button" className="btn" onClick={onClose}>
          关闭
        </button>
        {isPassed ? (
          <button type="button" className="btn btn-primary" onClick={onCertificate}>
            查看证书
          </button>
        ) : (
          <button type="button" className="btn btn-primary" onClick={onRetake}>
            再次考试
          </button>
        )}
      </footer>
    </section>
  );
}
