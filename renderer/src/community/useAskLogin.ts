import { useActions } from '../app';

/** Opens the login dialog, and the square after it. */
export function useAskLogin(): () => void {
  const { setPendingCommunityPage, setShowLogin } = useActions();
  return () => {
    setPendingCommunityPage('plaza');
    setShowLogin(true);
  };
}
