import { useEffect } from 'react';
import { useApp } from '../app';

/** While somebody is signed in, the main process asks for unread messages. */
export function useUnreadPoll(): void {
  const uid = useApp((app) => app.user?.uid);
  useEffect(() => {
    const { startPoll, stopPoll } = desk.message;
    (uid === undefined ? stopPoll() : startPoll()).catch(() => {});
  }, [uid]);
}
