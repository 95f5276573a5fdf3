import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { Pagination } from '../../ui/usePagination';

/** A longer list isn't reloaded for new messages, because the user would lose their place. */
const FIRST_PAGE = 20;

interface Unread {
  total: number;
  of: (msgType: number) => number;
  /** Call this after a message of this type was read. */
  lower: (msgType: number) => void;
  clear: () => void;
  loadUnread: () => void;
}

/** The number of unread messages of each type. When new ones arrive, the list is reloaded, too. */
export function useUnread({ list, error, refresh }: Pagination<unknown>): Unread {
  const [counts, setCounts] = useState<Readonly<Record<string, number>>>();
  const latest = useRef<symbol>(undefined);
  const total = Object.values(counts ?? {}).reduce((sum, count) => sum + count, 0);

  const loadUnread = () => {
    const run = Symbol('run');
    latest.current = run;
    void desk.message.unread().then(
      ({ unreadByType = {} }) => {
        if (run === latest.current) setCounts(unreadByType);
      },
      () => {},
    );
  };
  const hear = useEffectEvent((count: number) => {
    if (!counts || count === total) return;
    loadUnread();
    if (count > total && list.length <= FIRST_PAGE) refresh();
  });
  const load = useEffectEvent(loadUnread);
  // Loads at the start, and again once the service can be reached.
  useEffect(() => {
    if (!error) load();
  }, [error]);
  useEffect(() => {
    const end = desk.message.onUnread(({ count }) => hear(count));
    return () => {
      latest.current = undefined;
      end();
    };
  }, []);

  return {
    total,
    of: (msgType) => counts?.[msgType] ?? 0,
    lower: (msgType) =>
      setCounts((now = {}) => ({ ...now, [msgType]: Math.max(0, (now[msgType] ?? 0) - 1) })),
    clear: () => setCounts({}),
    loadUnread,
  };
}
