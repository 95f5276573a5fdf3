/*
 * Shows a side panel in which the outcome of a saved case is typed and stored. The text lives in
 * the active tab and not in the component: typing updates the tab, and the button sends the tab's
 * text to the case.
 */
import { useActions, useApp } from '../../../app';
import { SidePanel } from '../../../ui/SidePanel';
import { activeLiuYaoTab } from '../activeTab';
import './feedback.css';

interface FeedbackPanelProps {
  onClose: () => void;
  flash: (text: string) => void;
}

export function FeedbackPanel({ onClose, flash }: FeedbackPanelProps) {
  return (
    <SidePanel title="批注 · 反馈" closeLabel="收起面板" onClose={onClose}>
      <Feedback flash={flash} />
    </SidePanel>
  );
}

/** 验卦: how the matter ended. It is kept with the tab at once, and with the case on 保存反馈. */
function Feedback({ flash }: Pick<FeedbackPanelProps, 'flash'>) {
  const tab = useApp(activeLiuYaoTab);
  const { updateLiuYaoTab } = useActions();
  if (!tab) return null;
  // Without savedUid the form gives way to a hint, since there is no case to store the text in.
  const { id, savedUid, feedback = '' } = tab;
  const save = async () => {
    if (!savedUid) return;
    try {
      // Sends the text as it was when this handler was rendered; what is typed during the wait
      // reaches only the tab.
      await desk.liuyao.updateFeedback(savedUid, feedback);
      flash('反馈已记录（验卦）');
    } catch {
      flash('反馈保存失败');
    }
  };
  return (
    <section className="ly-feedback">
      <h3>统一反馈（验卦）</h3>
      {savedUid ? (
        <>
          <textarea
            className="field"
            aria-label="验卦反馈"
            rows={4}
            placeholder="记录事情最终结果，便于复盘验证。例：10 天后收到 offer，与原判一致。"
            value={feedback}
            onChange={({ target }) => updateLiuYaoTab(id, { feedback: target.value })}
          />
          <button type="button" className="btn btn-primary" onClick={() => void save()}>
            保存反馈
          </button>
        </>
      ) : (
        <p className="hint">请先「保存案例」，再记录验卦反馈。</p>
      )}
    </section>
  );
}
