/*
 * Shows the state of one check for updates as a short row with a button and as a longer note. Both
 * components choose by `check.kind` and hold no state of their own: a click goes up to the owner,
 * and the result comes back as a new `check`.
 */
import { AboutRow } from './AboutRow';
import { type CheckState, latestText } from './checkState';

interface CheckRowProps {
  check: CheckState;
  /** The running version; empty until it is known. */
  version: string;
  onCheck: () => void;
}

export function CheckRow({ check, version, onCheck }: CheckRowProps) {
  // The button is disabled during a check, so a second one can't be started from this row.
  const isChecking = check.kind === 'checking';
  return (
    <AboutRow label="检查更新" value={textOf(check, version)}>
      <button type="button" className="link" disabled={isChecking} onClick={onCheck}>
        {isChecking ? '检查中…' : '检查更新'}
      </button>
    </AboutRow>
  );
}

/**
 * An empty `currentVersion` falls back to the running version. `idle` and `error` both reach the
 * last line, as the error's message stands in `CheckNote`.
 */
function textOf(check: CheckState, version: string): string {
  if (check.kind === 'checking') return '正在检查新版本…';
  if (check.kind === 'latest') return latestText(check.currentVersion || version);
  if (check.kind === 'available') return `发现新版本 v${check.version}`;
  return `当前版本 v${version || '…'}`;
}

interface CheckNoteProps {
  check: CheckState;
  onCheck: () => void;
  onUpdate: () => void;
}

/** The result of the check, with the next step. */
export function CheckNote({ check, onCheck, onUpdate }: CheckNoteProps) {
  if (check.kind === 'latest') return <p className="hint about-note">已是最新，无需更新。</p>;
  if (check.kind === 'available')
    return (
      <div className="about-note">
        <p>新版本 v{check.version} 已发布：</p>
        <div className="about-notes selectable">{check.notes || '（本版本未附更新说明）'}</div>
        <button type="button" className="btn btn-primary" onClick={onUpdate}>
          查看更新 / 下载
        </button>
      </div>
    );
  if (check.kind === 'error')
    return (
      <div className="about-note">
        <p className="about-failure selectable">{check.message}</p>
        {check.isOutage && <p className="hint">请确认网络可用后重试。</p>}
        <button type="button" className="btn" onClick={onCheck}>
          重试
        </button>
      </div>
    );
  // `idle` and `checking` have no result to show yet.
  return null;
}
