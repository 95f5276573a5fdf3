import { useActions, useApp } from '../../../app';
import { activeLiuYaoTab } from '../activeTab';
import { feedbackDraftOf, feedbackKeyOf, keepFeedbackDraft } from '../../../app/tabs/feedbackDraft';
import { useStoredOnLeaving } from '../../../ui/useStoredOnLeaving';
import { TextArea } from '../../../ui/TextArea';
import './feedback.css';

/**
 * 验卦: how the matter ended. The first text is stored when the user leaves it. A change of it is kept
 * as a draft, even if the tab is closed, until 保存反馈 stores it in the case.
 */
export function Feedback({ flash }: { flash: (text: string) => void }) {
  const tab = useApp(activeLiuYaoTab);
  const { typeFeedback } = useActions();
  const savedUid = tab?.savedUid;
  useStoredOnLeaving(savedUid && feedbackKeyOf(savedUid));
  if (!tab) return null;
  const { feedback = '', storedFeedback = '' } = tab;
  const handleSaveFeedback = async () => {
    if (!savedUid) return;
    try {
      await desk.liuyao.updateFeedback(savedUid, feedback);
      // Keeps the draft if the user has typed more since.
      if (feedbackDraftOf(savedUid) === feedback) keepFeedbackDraft(savedUid, null);
      flash('反馈已记录（验卦）');
    } catch {
      flash('反馈保存失败');
    }
  };
  return (
    <section className="ly-feedback">
      <h3>
        统一反馈（验卦）{' '}
        {savedUid && feedback !== storedFeedback && (
          <small className="badge badge-brand">未保存</small>
        )}
      </h3>
      {/* If the case was deleted in another window, the text stays, so that the user can copy
          it. */}
      {(savedUid || feedback) && (
        <TextArea
          className="field"
          aria-label="验卦反馈"
          rows={4}
          placeholder="记录事情最终结果，便于复盘验证。例：10 天后收到 offer，与原判一致。"
          readOnly={!savedUid}
          value={feedback}
          onChange={({ target }) => savedUid && typeFeedback(savedUid, target.value)}
        />
      )}
      {savedUid ? (
        <button type="button" className="btn btn-primary" onClick={() => void handleSaveFeedback()}>
          保存反馈
        </button>
      ) : (
        <p className="hint">请先「保存案例」，再记录验卦反馈。</p>
      )}
    </section>
  );
}
