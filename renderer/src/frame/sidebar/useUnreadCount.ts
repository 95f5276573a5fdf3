import { useEffect, useState } from 'react';
import { useApp } from '../../app';

/** The number of unread messages; 0 if the user is signed out. */
export function useUnreadCount(): number {
  const uid = useApp((app) => app.user?.uid);
  const [unread, setUnread] = useState({ uid, count: 0 });
  useEffect(() => {
    if (uid === undefined) return;
    let isCurrent = true;
    const show = (count = 0) => isCurrent && setUnread({ uid, count });
    void desk.message.unread().then(
      ({ totalUnread }) => show(totalUnread),
      () => {},
    );
    const end = desk.message.onUnread(({ count }) => show(count));
    return () => {
      isCurrent = false;
      end();
    };
  }, [uid]);
  return unread.uid === uid ? unread.count : 0;
}
