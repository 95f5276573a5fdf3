import { useEffect, useState } from 'react';
import { useActions, useApp } from '../../app';
import { isServiceMissing } from '../../app/isServiceMissing';
import { reportError } from '../../lib/reportError';
import { LoginDialog } from './LoginDialog';
import { NoServiceDialog } from './NoServiceDialog';

/**
 * Shows the login dialog when a page asks for it. It waits for the stored login, which may be
 * enough. Without an online service it says so instead.
 */
export function LoginHost() {
  const showLogin = useApp((app) => app.userReady && app.showLogin);
  const { setShowLogin, setPendingCommunityPage, loginUser } = useActions();
  const [hasService, setHasService] = useState<boolean>();
  useEffect(() => {
    if (!showLogin) return;
    isServiceMissing().then(
      (isMissing) => setHasService(!isMissing),
      (error: unknown) => reportError('在线服务的地址读取失败', error),
    );
  }, [showLogin]);
  if (!showLogin || hasService === undefined) return null;
  const close = () => {
    setShowLogin(false);
    // After a login, the page is open already. Without one, it must not open at a later login.
    setPendingCommunityPage(null);
  };
  if (!hasService)
    return <NoServiceDialog isForQuestion={showLogin === 'question'} onClose={close} />;
  return <LoginDialog onClose={close} onLogin={loginUser} />;
}
