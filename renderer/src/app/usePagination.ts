import { useOnline } from './useOnline';

interface Rows<Row> {
  list: readonly Row[];
  /** 0 while it is unknown, because the service didn't tell it. */
  total: number;
  /** All rows are loaded. */
  finished: boolean;
}

export interface Pagination<Row> extends Rows<Row> {
  loading: boolean;
  /** The rows still belong to earlier inputs. */
  isStale: boolean;
  /** An error message. Rows that are already loaded stay. */
  error: string;
  loadMore: () => void;
  /** Loads the page that has failed. */
  retry: () => void;
  /** Loads again from the first page. */
  refresh: () => void;
  /** Opens the login dialog. Only there if the last try has failed for want of a login. */
  onLogin?: () => void;
}

interface Answer<Row> {
  list?: readonly Row[];
  total?: number;
}

/** So many rows are looked for at a time where only some are wanted. */
const ENOUGH = 10;
const NO_ROWS = { list: [], total: 0, page: 0, finished: false };

/**
 * Loads a list of the online service page by page, and starts again when one of the `inputs`
 * changes. These are everything that `fetchPage` uses. New rows at the top of the list move others
 * to the next page, so rows that are loaded twice are removed by their key.
 *
 * `isWanted` chooses rows where the service can't. Then pages are read until ten more are found, or
 * until the list ends.
 */
export function usePagination<Row>(
  fetchPage: (page: number, pageSize: number) => Promise<Answer<Row>>,
  inputs: readonly unknown[],
  keyOf: (row: Row) => string | number,
  pageSize = 20,
  isWanted?: (row: Row) => boolean,
): Pagination<Row> {
  const readPage = async (page: number, before: readonly Row[]) => {
    const { list: rows = [], total } = await fetchPage(page, pageSize);
    const known = new Set(before.map(keyOf));
    const list = [...before, ...rows.filter((row) => !known.has(keyOf(row)))];
    const seen = page === 1 ? list.length : page * pageSize;
    const finished = total === undefined ? rows.length < pageSize : seen >= total;
    return { list, total: total ?? (finished ? list.length : 0), page, finished };
  };
  const readWanted = async (first: number, before: readonly Row[]) => {
    if (!isWanted) return readPage(first, before);
    let read = await readPage(first, before);
    const wanted = () => read.list.filter(isWanted);
    while (!read.finished && wanted().length < before.length + ENOUGH) {
      const { length } = read.list;
      read = await readPage(read.page + 1, read.list);
      // A service without paging sends the same rows again.
      if (read.list.length === length) read.finished = true;
    }
    return { ...read, list: wanted() };
  };
  // oxlint-disable-next-line react/exhaustive-deps -- checked where this hook is called
  const first = useOnline(() => readWanted(1, []), inputs, { keepsOld: true });
  const { value, isStale, isLoading, error, reload, retry, extend, onLogin } = first;
  const { page, ...rows } = value ?? NO_ROWS;
  return {
    ...rows,
    loading: isLoading,
    isStale,
    error,
    loadMore: () => {
      if (!isLoading && !rows.finished) void extend(() => readWanted(page + 1, rows.list));
    },
    retry: () => void retry(),
    refresh: () => void reload(),
    onLogin,
  };
}
