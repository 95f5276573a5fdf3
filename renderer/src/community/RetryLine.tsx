import './retryLine.css';

interface RetryLineProps {
  text: string;
  onRetry: () => void;
  /** Given if a login is needed. */
  onLogin?: () => void;
}

/** Says above what is already shown why it could not be loaded again. */
export function RetryLine({ text, onRetry, onLogin }: RetryLineProps) {
  return (
    <p className="retry-line" role="alert">
      {text}
      {onLogin && (
        <button type="button" className="link" onClick={onLogin}>
          登录
        </button>
      )}
      <button type="button" className="link" onClick={onRetry}>
        重试
      </button>
    </p>
  );
}
