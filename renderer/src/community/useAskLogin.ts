import { useActions } from '../app';

/** Opens the login dialog. The page stays as it is behind it, with everything typed there. */
export function useAskLogin(): () => void {
  const { setShowLogin } = useActions();
  return () => setShowLogin(true);
}
