import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { Pagination } from '../../ui/usePagination';

/** Who has scrolled further keeps the place. */
const FIRST_PAGE = 20;

interface Unread {
  total: number;
  of: (msgType: number) => number;
  /** A message of this type has been read. */
  lower: (msgType: number) => void;
  clear: () => void;
  loadUnread: () => void;
}

/** How many messages of each type are unread. The list follows when new ones have come. */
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
  // At first, and when the service can be reached again.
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
