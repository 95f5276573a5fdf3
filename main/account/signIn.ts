import { service } from '@vondrel/bridge';
import type { LocalUser, OkResult, UserReply } from '@vondrel/bridge';
import { request } from '../online/accountRequest';
import { clearLocal, persistLocal, readLocal, writeUserMeta } from '../online/localUser';
import { sameLogin } from '../online/sameLogin';
import { messageOf } from '../registry/answers';

const LOGIN_GONE = '登录态已失效，请重新登录';

/**
 * Has the service send a code to the phone. `login` needs the returned `verifyNo` beside the code.
 */
export async function sendVcode(phone: string): Promise<OkResult<{ verifyNo: string }>> {
  try {
    const sent = await request(service.account.sendVcode, mobileOf(phone));
    return { ok: true, verifyNo: sent?.verifyNo ?? '' };
  } catch (error) {
    return { ok: false, error: messageOf(error) };
  }
}

const mobileOf = (phone: string) => ({ mobile: phone, mobileArea: '86' }) as const;

export async function login(phone: string, vcode: string, verifyNo: string): Promise<LocalUser> {
  console.info(
    `[cloud] login 参数: phone尾号= ${phone.slice(-4)} vcode长度= ${vcode.length} verifyNo= ${verifyNo || '(空)'}`,
  );
  const reply = await request(
    service.account.signIn,
    { ...mobileOf(phone), vcode, verifyNo: verifyNo || '' },
    // Stores the renewed tokens even if the login has changed since the request was sent.
    { mayRenew: () => true },
  );
  if (!reply?.loginToken) throw new Error('登录失败：未返回登录凭证');
  const user = respToUser(reply, reply.loginToken, phone);
  persistLocal(user);
  return user;
}

export async function fetchUserInfo(): Promise<{ certLevel: string }> {
  const { token } = signedIn();
  const reply = await request(service.account.userInfo, undefined, { token });
  if (reply?.loginStatus !== true || !reply.userInfo) throw new Error(LOGIN_GONE);
  return { certLevel: reply.userInfo.certLevel ?? '' };
}

/** Signs out on this computer at once, without waiting for the service. */
export function logout(): void {
  const user = readLocal();
  if (user) void request(service.account.signOut, {}, { token: user.token }).catch(() => {});
  clearLocal();
}

export function updateNickname(nickName: string): Promise<LocalUser> {
  return updateUser(({ token }) =>
    request(service.account.updateNickname, { nickName }, { token }),
  );
}

/** Changes the user's record at the service and stores the record that comes back. */
export async function updateUser(
  change: (user: LocalUser) => Promise<UserReply>,
): Promise<LocalUser> {
  const user = signedIn();
  const isSame = sameLogin();
  const reply = await change(user);
  if (!isSame()) throw new Error(LOGIN_GONE);
  const changed = respToUser(reply, user.token, user.phone);
  writeUserMeta(changed);
  return changed;
}

function signedIn(): LocalUser {
  const user = readLocal();
  if (!user) throw new Error('未登录，请先登录');
  return user;
}

function respToUser(reply: UserReply, token: string, phone = ''): LocalUser {
  const { userId, maskPhoneNumber, nickName, avatarUrl } = reply?.userInfo ?? {};
  return {
    uid: String(userId ?? ''),
    phone: maskPhoneNumber ?? phone,
    nickname: nickName || 'Vond用户',
    avatarUrl: avatarUrl ?? '',
    token,
  };
}
