import { existsSync, readFileSync } from 'node:fs';
import { service } from '@vondrel/bridge';
import type { LocalUser, ServiceUser } from '@vondrel/bridge';
import { writeWhole } from '../lib/writeWhole';
import { forgetOthers, learnId } from './account';
import { exchangeOnce } from './exchange';
import { withPresentLogin } from './presentLogin';
import { loginChanged, sameLogin } from './sameLogin';
import {
  clearStoredToken,
  deleteLoginFile,
  readStoredToken,
  takeOverLoginFile,
  writeStoredTokens,
} from './tokens';

const USER_FILE = 'vd-l-u';

let written = 0;
let tellLoginEnded = () => {};

/** `listener` is called when the service has ended the login. */
export function whenLoginEnds(listener: () => void): void {
  tellLoginEnded = listener;
}

/** The signed-in user, with the data that the service sent last. */
export function readLocal(): LocalUser | undefined {
  const file = takeOverLoginFile(USER_FILE);
  const token = readStoredToken();
  if (!token || !existsSync(file)) return undefined;
  try {
    const stored = JSON.parse(readFileSync(file, 'utf8')) as Partial<LocalUser>;
    const { uid, phone, nickname, avatarUrl } = stored;
    if (uid) learnId(uid);
    return {
      uid: uid ?? '',
      phone: phone ?? '',
      nickname: nickname ?? '已登录',
      avatarUrl: avatarUrl ?? '',
      token,
    };
  } catch {
    return undefined;
  }
}

/** The same. Also asks the service in the background whether the login is still valid. */
export async function readLocalUser(): Promise<LocalUser | undefined> {
  const user = readLocal();
  if (user) void refreshUserInfoAsync(user);
  return user;
}

export class LoginGone extends Error {
  override message = '登录态已失效，请重新登录';
}

/** Asks the service for the user's data. Throws `LoginGone` if it has ended the login. */
export function fetchUser(token: string): Promise<ServiceUser> {
  return withPresentLogin(token, async (present) => {
    const reply = await exchangeOnce(service.account.userInfo, undefined, { token: present });
    if (!reply.loginStatus || !reply.userInfo) throw new LoginGone();
    return reply.userInfo;
  });
}

/** The user with what the service has told; the rest stays. */
export const withInfo = (user: LocalUser, info: ServiceUser): LocalUser => ({
  ...user,
  uid: String(info.userId ?? user.uid),
  phone: info.maskPhoneNumber ?? user.phone,
  nickname: info.nickName || user.nickname,
  avatarUrl: info.avatarUrl ?? user.avatarUrl,
});

/** Never throws; without a reply nothing changes. */
export async function refreshUserInfoAsync(user: LocalUser): Promise<void> {
  const isSame = sameLogin();
  const before = written;
  try {
    const info = await fetchUser(user.token);
    if (!isSame()) return;
    // Newer data were stored meanwhile, for example a changed nickname.
    if (written !== before) return;
    writeUserMeta(withInfo(user, info));
  } catch (failure) {
    // Any other failure is in the log already.
    if (!(failure instanceof LoginGone) || !isSame()) return;
    clearLocal();
    tellLoginEnded();
  }
}

/** Signs the user in on this computer. */
export function persistLocal(user: LocalUser): void {
  loginChanged();
  forgetOthers(user.uid);
  writeStoredTokens({ login: user.token });
  writeUserMeta(user);
}

/** Stores everything but the token. */
export function writeUserMeta({ uid, phone, nickname, avatarUrl }: LocalUser): void {
  written++;
  learnId(uid);
  try {
    const file = takeOverLoginFile(USER_FILE);
    const text = JSON.stringify({ uid, phone, nickname, avatarUrl });
    // Each request causes a refresh, and usually nothing has changed.
    if (!existsSync(file) || readFileSync(file, 'utf8') !== text) writeWhole(file, text);
  } catch (error) {
    console.warn('[auth] 用户信息未能保存：', error);
  }
}

/** Signs the user out on this computer. */
export function clearLocal(): void {
  loginChanged();
  clearStoredToken();
  deleteLoginFile(USER_FILE);
}
