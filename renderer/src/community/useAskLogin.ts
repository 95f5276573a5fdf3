import { useActions } from '../app';

/** Opens the login dialog, and returns to the square after the login. */
export function useAskLogin(): () => void {
  const { setPendingCommunityPage, setShowLogin } = useActions();
  return () => {
    setPendingCommunityPage('plaza');
    setShowLogin(true);
  };
}
