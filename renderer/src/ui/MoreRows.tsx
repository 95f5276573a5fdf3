import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { LoginButton } from './EmptyState';
import './MoreRows.css';

export interface MoreRowsProps {
  rows: {
    list: readonly unknown[];
    loading: boolean;
    finished: boolean;
    error: string;
    loadMore: () => void;
    retry: () => void;
    onLogin?: () => void;
  };
  /** Shown if there are no rows. */
  empty: ReactNode;
  /** Shown after the last row. */
  end?: string;
}

/** Loads the next rows this far before the end of the list comes into view. */
const AHEAD = '100px';

/**
 * The end of a list that loads page by page. Loads more when it comes into view, and shows the
 * state of loading.
 */
export function MoreRows({ rows, empty, end = '没有更多了' }: MoreRowsProps) {
  const { list, loading, finished, error, loadMore, retry, onLogin } = rows;
  const foot = useRef<HTMLDivElement>(null);
  const more = useEffectEvent(loadMore);
  const { length, 0: top } = list;
  // Observes again after each page, because a page that doesn't fill the view has to load the next
  // one. The list of another tab may be as long.
  useEffect(() => {
    if (!foot.current || length === 0) return;
    const watcher = new IntersectionObserver(
      ([entry]) => {
        if (entry?.isIntersecting) more();
      },
      { rootMargin: AHEAD },
    );
    watcher.observe(foot.current);
    return () => watcher.disconnect();
  }, [length, top]);

  return (
    <div ref={foot} className="more-rows">
      {error && (
        <>
          <p className="more-error" role="alert">
            {error}
          </p>
          <div className="empty-ways">
            {onLogin && <LoginButton onClick={onLogin} />}
            <button type="button" className="btn" onClick={retry}>
              重试
            </button>
          </div>
        </>
      )}
      {length === 0 && !error && (
        <p className={loading ? 'empty-loading' : undefined}>{loading ? '加载中…' : empty}</p>
      )}
      {length > 0 && !error && !finished && (
        <button type="button" className="btn" disabled={loading} onClick={loadMore}>
          {loading ? '加载中…' : '加载更多'}
        </button>
      )}
      {length > 0 && !error && finished && <p>{loading ? '加载中…' : end}</p>}
    </div>
  );
}
