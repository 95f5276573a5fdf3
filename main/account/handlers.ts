/*
 * Connects the account and cipher functions to the calls that pages make, and keeps open windows
 * in step about who is signed in. A sign-in, a new nickname or a new avatar passes through
 * `forPage` and then `changed`, so both the answer and the push to other windows carry an empty
 * token.
 */
import type { LocalUser } from '@vondrel/bridge';
import type { Sender, Shell } from '@vondrel/shell';
import { aesGcmDecrypt, aesGcmEncrypt } from '../lib/appDataCipher';
import type { HandlersOf } from '../lib/handlersOf';
import { readLocalUser, whenLoginEnds } from '../online/localUser';
import { push } from '../windows/push';
import { chooseAvatar, uploadAvatar } from './avatar';
import { fetchUserInfo, login, logout, sendVcode, updateNickname } from './signIn';

/** Pages get the user without the login token. */
const forPage = (user: LocalUser): LocalUser => ({ ...user, token: '' });

export function accountHandlers(shell: Pick<Shell, 'dialogs' | 'images' | 'windows'>) {
  function tellWindows(user: LocalUser | null, own?: Sender['window']): void {
    for (const window of shell.windows.list()) {
      // The asking window is skipped because it gets the user as its return value; without `own`,
      // each visible window is told.
      if (window !== own && !window.hidden) push(window, 'auth.onUser', user);
    }
  }
  /** Tells the other windows; the page that asked gets the user as its answer. */
  function changed<User extends LocalUser | null>({ window }: Sender, user: User): User {
    tellWindows(user, window);
    return user;
  }
  // A login can also end without a page asking for it. No window has an answer coming then, so
  // none is left out.
  whenLoginEnds(() => tellWindows(null));
  return {
    sendVcode,
    login: {
      fromPage: async (page, phone, vcode, verifyNo) =>
        changed(page, forPage(await login(phone, vcode, verifyNo))),
    },
    // Gives null when nobody is signed in, the same value that windows are sent at logout.
    readLocal: async () => {
      const user = await readLocalUser();
      return user ? forPage(user) : null;
    },
    userInfo: fetchUserInfo,
    logout: {
      fromPage: (page) => {
        logout();
        changed(page, null);
      },
    },
    updateNickname: {
      fromPage: async (page, nickName) => changed(page, forPage(await updateNickname(nickName))),
    },
    chooseAvatar: { fromPage: ({ window }) => chooseAvatar(shell, window) },
    uploadAvatar: {
      fromPage: async (page, path) => changed(page, forPage(await uploadAvatar(shell, path))),
    },
  } satisfies Partial<HandlersOf<'auth'>>;
}

/**
 * Typed without Partial, so leaving out either direction fails to compile.
 */
export const cryptoHandlers: HandlersOf<'crypto'> = {
  encrypt: aesGcmEncrypt,
  decrypt: aesGcmDecrypt,
};
