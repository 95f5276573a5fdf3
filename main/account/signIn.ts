import { service } from '@vondrel/bridge';
import type { LocalUser, OkResult, UserReply } from '@vondrel/bridge';
import { messageOf } from '../lib/failures';
import { assertActing } from '../online/account';
import { requestAs } from '../online/requestAs';
import {
  clearLocal,
  fetchUser,
  LoginGone,
  persistLocal,
  readLocal,
  refreshUserInfoAsync,
  withInfo,
  writeUserMeta,
} from '../online/localUser';
import { loginChanged, sameLogin } from '../online/sameLogin';

/**
 * Has the service send a code to the phone. `login` needs the returned `verifyNo` beside the code.
 */
export async function sendVcode(phone: string): Promise<OkResult<{ verifyNo: string }>> {
  try {
    const sent = await requestAs(service.account.sendVcode, mobileOf(phone));
    return { ok: true, verifyNo: sent.verifyNo };
  } catch (error) {
    return { ok: false, error: messageOf(error) };
  }
}

const mobileOf = (phone: string) => ({ mobile: phone, mobileArea: '86' }) as const;

let begun = 0;
/** The number of the sign-in by which the present user has signed in. */
let latest = 0;

/** The answers to two sign-ins may arrive in another order. The one that was begun last counts. */
export async function login(phone: string, vcode: string, verifyNo: string): Promise<LocalUser> {
  console.info(
    `[cloud] login 参数: phone尾号= ${phone.slice(-4)} vcode长度= ${vcode.length} verifyNo= ${verifyNo || '(空)'}`,
  );
  const turn = ++begun;
  const isOutdated = () => latest > turn;
  const reply = await requestAs(
    service.account.signIn,
    { ...mobileOf(phone), vcode, verifyNo: verifyNo || '' },
    { mayRenew: () => !isOutdated() && isNewLogin() },
  );
  if (!reply.loginToken) throw new Error('登录失败：未返回登录凭证');
  if (isOutdated()) throw new Error('之后又登录了一次，以那一次为准');
  latest = turn;
  const nobody = { uid: '', phone, nickname: 'Vond用户', avatarUrl: '', token: reply.loginToken };
  const user = withInfo(nobody, reply.userInfo);
  persistLocal(user);
  if (user.uid) return user;
  // What is kept on this computer belongs to an account, so its id should be known from the start.
  await refreshUserInfoAsync(user);
  return readLocal() ?? user;
}

/**
 * Has the tokens of the reply stored, even if the login has changed since the request was sent. From
 * then on they are no renewal of the former user's.
 */
function isNewLogin(): boolean {
  loginChanged();
  return true;
}

export async function fetchUserInfo(): Promise<{ certLevel: string; nickname: string }> {
  const { certLevel = '', nickName = '' } = await fetchUser(signedIn().token);
  return { certLevel, nickname: nickName };
}

/** Signs out on this computer at once, without waiting for the service. */
export function logout(): void {
  const user = readLocal();
  if (user) void requestAs(service.account.signOut, {}, { token: user.token }).catch(() => {});
  clearLocal();
}

export function updateNickname(nickName: string): Promise<LocalUser> {
  return updateUser(
    ({ token }) => requestAs(service.account.updateNickname, { nickName }, { token }),
    { nickname: nickName },
  );
}

/**
 * Changes the user's record at the service and stores the record that comes back, or `changed` if
 * the service doesn't repeat it.
 */
export async function updateUser(
  change: (user: LocalUser) => Promise<UserReply>,
  changed: Partial<LocalUser> = {},
): Promise<LocalUser> {
  const user = signedIn();
  const isSame = sameLogin();
  const reply = await change(user);
  if (!isSame()) throw new LoginGone();
  const next = withInfo({ ...user, ...changed }, reply.userInfo);
  writeUserMeta(next);
  return next;
}

function signedIn(): LocalUser {
  const user = readLocal();
  if (!user) throw new Error('未登录，请先登录');
  assertActing(user);
  return user;
}
