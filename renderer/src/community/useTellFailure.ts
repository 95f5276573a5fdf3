import { errMsg } from '@vondrel/bridge';
import { useApp } from '../app';
import { needsLogin } from '../lib/serviceFailures';
import { useDialog } from '../ui/DialogProvider';
import { useAskLogin } from './useAskLogin';

/** Shows why something failed. If the login has expired, it opens the login dialog instead. */
export function useTellFailure(): (failure: unknown) => Promise<void> {
  const isSignedIn = useApp((app) => app.user !== null);
  const { alert } = useDialog();
  const askLogin = useAskLogin();
  return async (failure) => {
    if (isSignedIn && needsLogin(failure)) askLogin();
    else await alert(errMsg(failure));
  };
}
