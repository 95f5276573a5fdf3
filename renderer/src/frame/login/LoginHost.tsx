import { useActions, useApp } from '../../app';
import { LoginDialog } from './LoginDialog';

/** The login dialog of a window, while a page asks for it; the stored login may do instead. */
export function LoginHost() {
  const showLogin = useApp((app) => app.showLogin && app.userReady);
  const { setShowLogin, setPendingCommunityPage, loginUser } = useActions();
  if (!showLogin) return null;
  const close = () => {
    setShowLogin(false);
    // After a login it was opened already; without one nobody waits for it any more.
    setPendingCommunityPage(null);
  };
  return <LoginDialog onClose={close} onLogin={loginUser} />;
}
