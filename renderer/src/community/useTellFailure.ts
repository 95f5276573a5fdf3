import { errMsg } from '@vondrel/bridge';
import { useApp } from '../app';
import { useDialog } from '../ui/DialogProvider';
import { useAskLogin } from './useAskLogin';

/** Says why something was not done; when a login has ended by itself, the next one is asked for instead. */
export function useTellFailure(): (failure: unknown) => Promise<void> {
  const isSignedIn = useApp((app) => app.user !== null);
  const { alert } = useDialog();
  const askLogin = useAskLogin();
  return async (failure) => {
    const reason = errMsg(failure);
    if (isSignedIn && reason.includes('登录')) askLogin();
    else await alert(reason);
  };
}
