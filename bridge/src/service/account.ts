import { serviceCall } from './declare';
import type { FormFile } from './declare';

/** A mainland number as typed. */
export interface Mobile {
  mobile: string;
  mobileArea: '86';
}

/** Identifies an SMS code that was sent. */
export interface CodeSent {
  verifyNo: string;
}

export interface ServiceUser {
  userId?: number | string;
  maskPhoneNumber?: string;
  nickName?: string;
  avatarUrl?: string;
  /** Empty or absent without a certificate. */
  certLevel?: string;
}

export interface UserReply {
  userInfo?: ServiceUser;
}

export const account = {
  sendVcode: serviceCall<Mobile, CodeSent>('POST /user/loginOrRegister/sendVcode'),
  signIn: serviceCall<
    Mobile & { vcode: string; verifyNo: string },
    UserReply & { loginToken?: string }
  >('POST /user/loginOrRegister/verifyVcode'),
  signOut: serviceCall<object, unknown>('POST /user/loginOrRegister/logout'),
  /** Also answers without a valid login; `loginStatus` is false then. */
  userInfo: serviceCall<undefined, UserReply & { loginStatus?: boolean }>(
    'GET /user/manage/queryUserInfo',
  ),
  updateNickname: serviceCall<{ nickName: string }, UserReply>('POST /user/manage/updateNickname'),
  uploadAvatar: serviceCall<FormFile, UserReply>('POST /user/manage/uploadAvatar'),
};
