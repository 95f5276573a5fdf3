/*
 * Shows how many persons are picked, with buttons to summarize their charts or clear the
 * selection; it keeps no state and leaves both actions to the caller.
 */
import { Toolbar } from '../../ui/Toolbar';

interface PickBarProps {
  count: number;
  onSummarize: () => void;
  onClear: () => void;
}

/** The buttons for the picked persons. */
export function PickBar({ count, onSummarize, onClear }: PickBarProps) {
  return (
    <Toolbar>
      <b>{`已选 ${count} 张盘`}</b>
      <button type="button" className="btn btn-primary" onClick={onSummarize}>
        {`总结规律共性（${count}）`}
      </button>
      <button type="button" className="btn" onClick={onClear}>
        清空选择
      </button>
      <span className="hint">把多张盘放在一起，让 AI 找规律与共性（可参考你写的批注）</span>
    </Toolbar>
  );
}
