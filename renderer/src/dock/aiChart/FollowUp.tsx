/*
 * Shows a stop button, a question field or nothing, depending on the state of the report. The
 * draft belongs to the report and not to this component: typing goes to `report.type`, the field
 * shows what the store then holds, and Enter and the button both send it with
 * `report.sendFollowUp`.
 */
import type { CSSProperties } from 'react';
import { firstClick } from '../../lib/firstClick';
import type { Reading } from '../../study/report/reading';
import type { Report } from '../../study/report/report';
import { useStoreValue } from '../../study/view/useStoreValue';
import { useDialog } from '../../ui/DialogProvider';
import { TextArea } from '../../ui/TextArea';
import { ReportAbout } from './ReportAbout';
import '../../study/view/composer.css';

/**
 * The area below a report: a stop button while it is written, then a field for follow-up questions.
 */
export function FollowUp({ report }: { report: Report<Reading> }) {
  const isBusy = useStoreValue(report, (state) => state.isBusy);
  // Counts as 0 while the report has no text, so there is no question field before there is
  // something to ask about.
  const left = useStoreValue(report, (state) => (state.text ? state.left : 0));
  const draft = useStoreValue(report, (state) => state.draft);
  const { alert } = useDialog();

  // Waits until the report has stopped and only then reads its state. The message is left out if
  // no text had arrived, or if the text is marked as unsaved, because it says that the text was
  // kept.
  const stop = async () => {
    await report.stop();
    const { text, unsaved } = report.get();
    if (text && !unsaved) await alert('已收到的内容保存在本机，可在「历史报告」里回看', '已停止');
  };
  if (isBusy) {
    return (
      <footer className="side-foot ai-chart-foot">
        <span className="hint" role="status">
          生成中…
        </span>
        <button type="button" className="btn" onClick={(event) => firstClick(event, stop)}>
          停止生成
        </button>
      </footer>
    );
  }
  // Must come after the check of `isBusy`: `left` is also 0 before the first text arrives, and the
  // stop button is needed then.
  if (left <= 0) return null;
  return (
    <footer className="side-foot">
      <ReportAbout report={report} label="追问" />
      <TextArea
        className="field study-input ai-chart-question"
        aria-label="继续追问"
        style={{ '--max-lines': 4 } as CSSProperties}
        placeholder="继续追问…（Enter 发送，Shift+Enter 换行）"
        value={draft}
        onChange={({ target }) => report.type(target.value)}
        onKeyDown={(event) => {
          // Enter also confirms a word of the input method.
          if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
          // Otherwise Enter would also put a line break into the draft. Shift+Enter has returned
          // above and keeps its usual effect.
          event.preventDefault();
          report.sendFollowUp();
        }}
      />
      <div className="ai-chart-foot">
        <span className="hint">剩余追问 {left} 次</span>
        <button
          type="button"
          className="btn btn-primary"
          disabled={!draft.trim()}
          onClick={(event) => firstClick(event, report.sendFollowUp)}
        >
          追问
        </button>
      </div>
    </footer>
  );
}
