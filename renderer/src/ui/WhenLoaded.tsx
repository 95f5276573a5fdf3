import type { ReactNode } from 'react';
import { FailedState, LoadingState } from './EmptyState';
import type { Loading } from './useLoading';

interface WhenLoadedProps<Value> {
  from: Pick<Loading<Value>, 'value' | 'error' | 'reload' | 'onLogin'>;
  /** Shown before the error message, for example "读取档案失败：". */
  failed?: string;
  children: (value: Value) => ReactNode;
}

/**
 * Shows a loaded value; before that 加载中…, and after a failure the reason with 重试. A value that
 * couldn't be loaded again stays below the reason.
 */
export function WhenLoaded<Value>({ from, failed = '', children }: WhenLoadedProps<Value>) {
  const { value, error, reload, onLogin } = from;
  return (
    <>
      {error && <FailedState text={failed + error} onRetry={reload} onLogin={onLogin} />}
      {value === undefined ? !error && <LoadingState /> : children(value)}
    </>
  );
}
