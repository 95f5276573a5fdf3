import { errMsg } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';

interface PageOf<Row> {
  list: Row[];
  total: number;
}

export interface Pagination<Row> extends PageOf<Row> {
  loading: boolean;
  /** The rows still belong to the previous subject. */
  isStale: boolean;
  /** All rows are loaded. */
  finished: boolean;
  /** An error message. Rows that are already loaded stay. */
  error: string;
  /** Loads the next page, or the failed one again. */
  loadMore: () => void;
  /** Loads again from the first page. */
  refresh: () => void;
}

interface Answer<Row> {
  list?: Row[];
  total?: number;
}

/**
 * Loads a list page by page, and starts again when `subject` changes. New rows at the top of the
 * list move others to the next page, so rows that are loaded twice are removed by their key.
 */
export function usePagination<Row>(
  fetcher: (page: number, pageSize: number) => Promise<Answer<Row>>,
  keyOf: (row: Row) => string | number,
  subject = '',
  pageSize = 20,
): Pagination<Row> {
  const [state, setState] = useState({
    subject,
    list: [] as Row[],
    /** The subject of the loaded rows. */
    listed: subject,
    total: 0,
    /** The last loaded page. */
    page: 0,
    finished: false,
    loading: true,
    error: '',
  });
  if (state.subject !== subject) setState({ ...state, subject, loading: true, error: '' });
  const latest = useRef<symbol>(undefined);

  const fetch = (page: number) => {
    const run = Symbol('run');
    latest.current = run;
    const take = ({ list: rows = [], total = 0 }: Answer<Row>) => {
      if (run !== latest.current) return;
      setState((now) => {
        const before = page === 1 ? [] : now.list;
        const known = new Set(before.map(keyOf));
        const list = [...before, ...rows.filter((row) => !known.has(keyOf(row)))];
        const seen = page === 1 ? list.length : page * pageSize;
        const finished = seen >= total;
        const listed = now.subject;
        return { ...now, list, listed, total, page, finished, loading: false, error: '' };
      });
    };
    const fail = (failure: unknown) => {
      if (run !== latest.current) return;
      setState((now) => {
        const ended = { ...now, loading: false, error: errMsg(failure) };
        if (now.listed === now.subject) return ended;
        return { ...ended, listed: now.subject, list: [], total: 0, page: 0, finished: false };
      });
    };
    void fetcher(page, pageSize).then(take, fail);
  };

  const begin = useEffectEvent(() => fetch(1));
  useEffect(() => {
    begin();
    return () => {
      latest.current = undefined;
    };
  }, [subject]);

  const load = (page: number) => {
    setState((now) => ({ ...now, loading: true, error: '' }));
    fetch(page);
  };
  const { list, total, page, loading, finished, error } = state;
  return {
    list,
    total,
    loading,
    isStale: state.listed !== subject,
    finished,
    error,
    loadMore: () => {
      if (!loading && !finished) load(page + 1);
    },
    refresh: () => load(1),
  };
}
