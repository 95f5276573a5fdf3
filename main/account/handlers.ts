import type { LocalUser } from '@vondrel/bridge';
import type { Shell } from '@vondrel/shell';
import { readLocalUser } from '../online/localUser';
import type { HandlersOf } from '../registry/bind';
import { aesGcmDecrypt, aesGcmEncrypt } from './appDataCipher';
import { chooseAvatar, uploadAvatar } from './avatar';
import { fetchUserInfo, login, logout, sendVcode, updateNickname } from './signIn';

/** Pages need to know who is signed in, never with what. */
const forPage = (user: LocalUser): LocalUser => ({ ...user, token: '' });

export function accountHandlers(shell: Pick<Shell, 'dialogs' | 'images'>) {
  return {
    sendVcode,
    login: async (phone, vcode, verifyNo) => forPage(await login(phone, vcode, verifyNo)),
    readLocal: async () => {
      const user = await readLocalUser();
      return user ? forPage(user) : null;
    },
    userInfo: fetchUserInfo,
    logout,
    updateNickname: async (nickName) => forPage(await updateNickname(nickName)),
    chooseAvatar: { fromPage: ({ window }) => chooseAvatar(shell, window) },
    uploadAvatar: async (path) => forPage(await uploadAvatar(shell, path)),
  } satisfies Partial<HandlersOf<'auth'>>;
}

export const cryptoHandlers: HandlersOf<'crypto'> = {
  encrypt: aesGcmEncrypt,
  decrypt: aesGcmDecrypt,
};
