import { event, request } from '../declare';
import type { ChosenAvatar, LocalUser } from '../records/account';
import type { OkResult } from '../results';

export const auth = {
  /** Sends an SMS code; `verifyNo` is needed to sign in with it. */
  sendVcode: request<[phone: string], OkResult<{ verifyNo: string }>>(),
  login: request<[phone: string, vcode: string, verifyNo: string], LocalUser>(),
  readLocal: request<[], LocalUser | null>(),
  /** Asks the service; fails if the login is no longer valid. */
  userInfo: request<[], { certLevel: string; nickname: string }>(),
  logout: request<[], void>(),
  updateNickname: request<[nickName: string], LocalUser>(),
  chooseAvatar: request<[], ChosenAvatar>(),
  uploadAvatar: request<[filePath: string], LocalUser>(),
  /** Another window has signed somebody in or out, or changed the name or picture. */
  onUser: event<LocalUser | null>(),
};

export const crypto = {
  encrypt: request<[plaintext: string], string>(),
  /** Fails if the payload has been changed. */
  decrypt: request<[payload: string], string>(),
};
