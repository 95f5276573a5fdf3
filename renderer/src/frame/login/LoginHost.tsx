import { useActions, useApp } from '../../app';
import { LoginDialog } from './LoginDialog';

/**
 * Shows the login dialog when a page asks for it. It waits for the stored login, which may be
 * enough.
 */
export function LoginHost() {
  const showLogin = useApp((app) => app.showLogin && app.userReady);
  const { setShowLogin, setPendingCommunityPage, loginUser } = useActions();
  if (!showLogin) return null;
  const close = () => {
    setShowLogin(false);
    // After a login, the page is open already. Without one, it must not open at a later login.
    setPendingCommunityPage(null);
  };
  return <LoginDialog onClose={close} onLogin={loginUser} />;
}
