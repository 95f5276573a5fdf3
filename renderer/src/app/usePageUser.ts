import type { LocalUser } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { useActions, useApp, useReadApp } from './AppProvider';

/**
 * The user of a page that needs a login. If the login expires while the page is open, the login
 * dialog opens, and the page stays behind it with everything that was typed there. Null without a
 * login, and after that dialog was closed without one.
 */
export function usePageUser(): LocalUser | null {
  const user = useApp((app) => app.user);
  const isAsking = useApp((app) => app.showLogin !== false);
  const { setShowLogin } = useActions();
  const readApp = useReadApp();
  const [page] = useState(() => readApp().page);
  const [last, setLast] = useState(user);
  /** The login dialog is open in front of the page. */
  const [isCovered, setCovered] = useState(false);
  if (user && user !== last) setLast(user);
  if (isCovered !== (!user && isAsking)) {
    setCovered(!isCovered);
    // The dialog was closed without a login.
    if (isCovered && !user) setLast(null);
  }
  const hasExpired = !user && last !== null && !isAsking;
  useEffect(() => {
    // A page that the user has left stays on the screen until the next one is loaded.
    if (hasExpired && readApp().page === page) setShowLogin(true);
  }, [hasExpired, page, readApp, setShowLogin]);
  return user ?? last;
}
