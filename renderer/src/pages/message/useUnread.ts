import { useEffect, useEffectEvent } from 'react';
import { type Pagination, useOnline } from '../../app';

/** A longer list isn't reloaded for new messages, because the user would lose their place. */
const FIRST_PAGE = 20;

interface Unread {
  total: number;
  of: (msgType: number) => number;
  /** Call this after a message of this type was read. */
  lower: (msgType: number) => void;
  clear: () => void;
  reload: () => void;
}

/** The number of unread messages of each type. When new ones arrive, the list is reloaded, too. */
export function useUnread({ list, error, refresh }: Pagination<unknown>): Unread {
  const unread = useOnline(async () => (await desk.message.unread()).unreadByType ?? {}, []);
  const { value: counts, reload, change } = unread;
  const total = Object.values(counts ?? {}).reduce((sum, count) => sum + count, 0);

  const hear = useEffectEvent((count: number) => {
    if ((!counts && !unread.error) || count === total) return;
    void reload();
    if (count > total && list.length <= FIRST_PAGE) refresh();
  });
  useEffect(() => desk.message.onUnread(({ count }) => hear(count)), []);
  // The service can be reached again.
  const hearRows = useEffectEvent(() => {
    if (!error && unread.error) void reload();
  });
  useEffect(() => hearRows(), [error]);

  return {
    total,
    of: (msgType) => counts?.[msgType] ?? 0,
    lower: (msgType) =>
      change((now) => ({ ...now, [msgType]: Math.max(0, (now[msgType] ?? 0) - 1) })),
    clear: () => change(() => ({})),
    reload,
  };
}
