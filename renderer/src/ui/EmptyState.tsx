import type { ReactNode } from 'react';
import './EmptyState.css';

interface EmptyStateProps {
  text: ReactNode;
  /** Buttons that help, for example one that adds the first row. */
  children?: ReactNode;
}

/** Shown instead of an empty list. */
export function EmptyState({ text, children }: EmptyStateProps) {
  return (
    <div className="empty-state">
      <p>{text}</p>
      {children}
    </div>
  );
}

/** Shown while data loads. It appears with a delay, and most data is there before that. */
export function LoadingState() {
  return (
    <div className="empty-state empty-loading">
      <p>加载中…</p>
    </div>
  );
}

export const LoginButton = ({ onClick }: { onClick: () => void }) => (
  <button type="button" className="btn btn-primary" onClick={onClick}>
    登录
  </button>
);

interface FailedStateProps {
  text: string;
  onRetry: () => void;
  /** Given if a login is needed. */
  onLogin?: () => void;
  /** Further buttons. */
  children?: ReactNode;
}

export function FailedState({ text, onRetry, onLogin, children }: FailedStateProps) {
  return (
    <div className="empty-state empty-failed" role="alert">
      <p className="selectable">{text}</p>
      <div className="empty-ways">
        {onLogin && <LoginButton onClick={onLogin} />}
        <button type="button" className="btn" onClick={onRetry}>
          重试
        </button>
        {children}
      </div>
    </div>
  );
}
