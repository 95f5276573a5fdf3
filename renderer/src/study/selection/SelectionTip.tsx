/*
 * Renders the floating bar for a text selection; without a tip it renders nothing. Copying uses
 * the text as shown on the page, while saving a note and the caller's extra actions get the
 * original characters. Copying and saving both report through one status message, and that message
 * starts the timer that closes the bar through `onClear`. Extra actions set no message, so closing
 * the bar after one is up to the caller.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { copyExactly } from '../../lib/copyText';
import { writeLog } from '../../lib/reportError';
import { CopyIcon, NoteIcon } from '../../ui/icons';
import { saveSelection, type SelectionSource } from './saveSelection';
import type { SelectedText } from './useSelectionTip';
import './SelectionTip.css';

interface SelectionTipProps {
  tip: SelectedText | null;
  onClear: () => void;
  save?: SelectionSource;
  actions?: readonly SelectionAction[];
}

interface SelectionAction {
  key: string;
  sign: ReactNode;
  label: string;
  onClick: (text: string) => void;
}

/** A small bar below selected text, with buttons to use it. */
export function SelectionTip({ tip, ...props }: SelectionTipProps) {
  // The key resets the message in the bar for each new selection.
  return tip && <Bar key={`${tip.x} ${tip.y} ${tip.text}`} tip={tip} {...props} />;
}

const TOLD_MS = 1400;

interface BarProps extends SelectionTipProps {
  tip: SelectedText;
}

function Bar({ tip: { text, shown, x, y }, onClear, save, actions = [] }: BarProps) {
  const [told, setTold] = useState({ text: '', isFailure: false });
  // A ref rather than state, because a second click can come before the next render and must
  // already see the change.
  const isKept = useRef(false);
  // Each result is a new object, so a later message cancels the running timer and gets its full
  // time. Failures close the bar too.
  useEffect(() => {
    if (!told.text) return undefined;
    const timer = setTimeout(onClear, TOLD_MS);
    return () => clearTimeout(timer);
  }, [told, onClear]);

  // Handles both outcomes, so the returned promise doesn't reject and callers can drop it with
  // `void`.
  const tell = (work: Promise<unknown>, done: string, failed: string) =>
    work.then(
      () => setTold({ text: done, isFailure: false }),
      (error: unknown) => {
        writeLog('warn', `[seltip] ${failed}：${String(error)}`);
        setTold({ text: failed, isFailure: true });
      },
    );
  /** Saves the selection only once, even if the button is pressed several times. */
  const keep = async () => {
    if (isKept.current) return;
    isKept.current = true;
    const saving = saveSelection(text, save);
    // Lifts the lock after a failure, so that the button can be tried again while the bar is still
    // open.
    saving.catch(() => (isKept.current = false));
    await tell(saving, '已存入笔记', '保存失败');
  };
  return (
    <div
      className="pop selection-tip"
      role="toolbar"
      aria-label="选中的文字"
      style={{ left: x, top: `min(${y}px, 100vh - 48px * var(--fs))` }}
    >
      <button type="button" onClick={() => void tell(copyExactly(shown), '已复制', '复制失败')}>
        <CopyIcon /> 复制
      </button>
      <button type="button" onClick={() => void keep()}>
        <NoteIcon /> 存入笔记
      </button>
      {actions.map(({ key, sign, label, onClick }) => (
        <button key={key} type="button" onClick={() => onClick(text)}>
          {sign} {label}
        </button>
      ))}
      {told.text && (
        <span role="status" data-failed={told.isFailure || undefined}>
          {told.text}
        </span>
      )}
    </div>
  );
}
