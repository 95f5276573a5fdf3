import {
  type Formed,
  anything,
  flag,
  given,
  id,
  ifGiven,
  optional,
  record,
  text,
  words,
} from '../forms';
import { serviceCall } from './declare';
import type { FormFile } from './declare';

/** A mainland number as typed. */
export interface Mobile {
  mobile: string;
  mobileArea: '86';
}

/** Identifies an SMS code that was sent. */
export const codeSent = record({ verifyNo: words });

export type ServiceUser = Formed<typeof serviceUser>;

const serviceUser = record({
  userId: optional(id),
  maskPhoneNumber: optional(text),
  nickName: optional(text),
  avatarUrl: optional(text),
  /** Empty or absent without a certificate. */
  certLevel: optional(text),
});

export type UserReply = Formed<typeof userReply>;

const userReply = record({ userInfo: serviceUser, loginToken: words });

export const account = {
  sendVcode: serviceCall<Mobile>('POST /user/loginOrRegister/sendVcode').answers(codeSent),
  signIn: serviceCall<Mobile & { vcode: string; verifyNo: string }>(
    'POST /user/loginOrRegister/verifyVcode',
  ).answers(userReply),
  signOut: serviceCall<object>('POST /user/loginOrRegister/logout').answers(anything),
  /**
   * Also answers without a valid login; `loginStatus` is false then. A reply without data doesn't
   * tell that the login has ended.
   */
  userInfo: serviceCall('GET /user/manage/queryUserInfo').answers(
    given(record({ userInfo: ifGiven(serviceUser), loginStatus: ifGiven(flag) })),
  ),
  updateNickname: serviceCall<{ nickName: string }>('POST /user/manage/updateNickname').answers(
    userReply,
  ),
  uploadAvatar: serviceCall<FormFile>('POST /user/manage/uploadAvatar').answers(userReply),
};
