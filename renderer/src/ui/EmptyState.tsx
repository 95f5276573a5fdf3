import type { ReactNode } from 'react';
import './EmptyState.css';

interface EmptyStateProps {
  text: ReactNode;
  /** What to do about it. */
  children?: ReactNode;
}

/** In the place of a list that has nothing to show. */
export function EmptyState({ text, children }: EmptyStateProps) {
  return (
    <div className="empty-state">
      <p>{text}</p>
      {children}
    </div>
  );
}

/** In the place of what is being read; most answers are there before it appears. */
export function LoadingState() {
  return (
    <div className="empty-state empty-loading">
      <p>加载中…</p>
    </div>
  );
}

/** In the place of what could not be read. */
export function FailedState({ text, onRetry }: { text: string; onRetry: () => void }) {
  return (
    <div className="empty-state empty-failed" role="alert">
      <p className="selectable">{text}</p>
      <button type="button" className="btn" onClick={onRetry}>
        重试
      </button>
    </div>
  );
}
