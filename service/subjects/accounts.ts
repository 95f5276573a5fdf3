/*
 * Answers the requests for signing in and out and for the user's profile. A login takes two
 * requests: `sendVcode` returns a `verifyNo`, and `signIn` hands it back with the code, then finds
 * or creates the account of that number. Replies describe a user through `userInfoOf`, which masks
 * the phone number. The two profile changes write one column and build their reply from `user`
 * with the new value, without reading the row again.
 */
import { service } from '@vondrel/bridge';
import type { ServiceUser } from '@vondrel/bridge';
import { LOGIN_TABLES, signIn, signOut } from '../logins';
import { accountOf, addAccount, maskedPhone, RESEARCHER } from '../people';
import { answer, answerAll, Refusal } from '../subject';
import type { Account, Subject } from '../subject';

const MOBILE = /^1\d{10}$/;
const RESERVED = ['官方', '管理员', '客服', 'Vondrel'];
/**
 * The refusal in `updateNickname` spells out this number, so both must change together.
 */
const LONGEST_NAME = 20;

const userInfoOf = ({ id, phone, nickname, avatarUrl, certLevel }: Account): ServiceUser => ({
  userId: id,
  maskPhoneNumber: maskedPhone(phone),
  nickName: nickname,
  avatarUrl,
  certLevel,
});

export const accounts: Subject = {
  tables: `
    create table if not exists account (
      id integer primary key,
      phone text not null unique,
      nickname text not null,
      avatarUrl text not null default '',
      certLevel text not null default '',
      createTime text not null
    );
    ${LOGIN_TABLES}`,

  samples: (state) => addAccount(state, { phone: RESEARCHER, nickname: '云山', certLevel: 'L2' }),

  answers: [
    answerAll(service.account.sendVcode, ({ input, codes }) => {
      if (!MOBILE.test(input.mobile)) throw new Refusal('手机号格式不正确');
      return codes.send(input.mobile);
    }),

    answerAll(service.account.signIn, ({ input, ...state }) => {
      const { mobile, verifyNo, vcode } = input;
      // Must come before the account is looked up or added, because it throws for a wrong code.
      // Wrong tries are counted in memory, so the rollback after a refusal doesn't undo them.
      state.codes.take(mobile, verifyNo, vcode);
      const account = accountOf(state.db, mobile) ?? addAccount(state, { phone: mobile });
      const { token, headers } = signIn(state.db, account.id);
      return (response, { send }) => {
        // This function runs after the transaction, when `respond` has already set the headers for
        // the login that came with the request. Its token is removed so that it can't remain
        // beside the new login.
        response.removeHeader('X-Login-Token');
        for (const [name, value] of Object.entries(headers)) response.setHeader(name, value);
        send({ loginToken: token, userInfo: userInfoOf(account) });
      };
    }),

    answerAll(service.account.signOut, ({ db, headers }) => signOut(db, headers)),

    answerAll(service.account.userInfo, ({ user }) =>
      user ? { loginStatus: true, userInfo: userInfoOf(user) } : { loginStatus: false },
    ),

    answer(service.account.updateNickname, ({ input, user, db }) => {
      // A missing name becomes empty and is refused below. The length is taken after trimming and
      // in UTF-16 units, so many emoji count as two.
      const nickname = String(input.nickName ?? '').trim();
      if (!nickname || nickname.length > LONGEST_NAME) throw new Refusal('昵称须为 1 到 20 个字符');
      const reserved = RESERVED.find((word) => nickname.includes(word));
      if (reserved) throw new Refusal(`昵称不能包含「${reserved}」，请换一个`);
      db.prepare('update account set nickname = ? where id = ?').run(nickname, user.id);
      return { userInfo: userInfoOf({ ...user, nickname }) };
    }),

    answer(service.account.uploadAvatar, ({ input, user, db }) => {
      const { type, bytes } = input.file ?? {};
      // Refuses a missing file and an empty one alike.
      if (!bytes?.length) throw new Refusal('没有收到图片，请重试');
      // Stored as a data address, because pages load no images over plain http.
      const avatarUrl = `data:${type};base64,${Buffer.from(bytes).toString('base64')}`;
      db.prepare('update account set avatarUrl = ? where id = ?').run(avatarUrl, user.id);
      return { userInfo: userInfoOf({ ...user, avatarUrl }) };
    }),
  ],
};
