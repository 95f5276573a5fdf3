import { useEffect, useEffectEvent } from 'react';
import { useActions, useApp, useReadApp } from './AppProvider';

/**
 * If a login `isNeeded`, returns what opens the login dialog. The service may also refuse the login of
 * a user who is signed in here. When the same user has signed in again, `retry` is called: for another
 * one, pages load anew by themselves.
 */
export function useLoginOffer(isNeeded: boolean, retry: () => unknown): (() => void) | undefined {
  const { setShowLogin } = useActions();
  const uid = useApp((app) => app.user?.uid);
  const readApp = useReadApp();
  const hearLogin = useEffectEvent(() => {
    if (isNeeded && readApp().user?.uid === uid) void retry();
  });
  useEffect(() => {
    const hear = () => hearLogin();
    window.addEventListener('user:login-changed', hear);
    return () => window.removeEventListener('user:login-changed', hear);
  }, []);
  return isNeeded ? () => setShowLogin(true) : undefined;
}
