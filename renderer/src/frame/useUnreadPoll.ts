import { useEffect } from 'react';
import { useApp } from '../app';

/** Lets the main process poll for unread messages while the user is signed in. */
export function useUnreadPoll(): void {
  const uid = useApp((app) => app.user?.uid);
  useEffect(() => {
    const { startPoll, stopPoll } = desk.message;
    (uid === undefined ? stopPoll() : startPoll()).catch(() => {});
  }, [uid]);
}
