import './retryLine.css';

/** Says above what is already shown why it could not be loaded again. */
export function RetryLine({ text, onRetry }: { text: string; onRetry: () => void }) {
  return (
    <p className="retry-line" role="alert">
      {text}
      <button type="button" className="link" onClick={onRetry}>
        重试
      </button>
    </p>
  );
}
