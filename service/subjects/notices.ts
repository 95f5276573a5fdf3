/*
 * Shows notices to everyone, logged in or not, and remembers per account which ones were closed.
 * Closing adds a row to `notice_closed` and leaves the notice itself alone, so other users still
 * see it.
 */
import { service } from '@vondrel/bridge';
import type { ServerTip } from '@vondrel/bridge';
import { answer, answerAll } from '../subject';
import type { Subject } from '../subject';

const SAMPLES: Omit<ServerTip, 'id'>[] = [
  {
    title: '研习广场开放',
    content: '登录后可以在研习广场提问、回应别人的命盘，也可以给写得好的回应送上感谢。',
  },
  {
    title: '批注可以跟着账号走',
    content: '在设置里打开批注云同步，以后在档案库上传或下拉时，批注也会一起同步。',
  },
];

/** The notices that the status bar shows to every user until they close them. */
export const notices: Subject = {
  tables: `
    create table if not exists notice (
      id integer primary key, title text not null, content text not null
    );
    create table if not exists notice_closed (
      noticeId integer not null, accountId integer not null, primary key (noticeId, accountId)
    );`,

  samples({ db }) {
    const insert = db.prepare('insert into notice (title, content) values (@title, @content)');
    // The ids are assigned by SQLite in the order of insertion, and the list sorts by them, so on
    // an empty table the samples appear in the order of the array.
    for (const notice of SAMPLES) insert.run(notice);
  },

  answers: [
    answerAll(service.tips.list, ({ db, user }) =>
      db
        .prepare(
          `select * from notice where id not in
             (select noticeId from notice_closed where accountId = ?)
           order by id`,
        )
        .all(user?.id ?? 0),
    ),
    answer(service.tips.dismiss, ({ db, input, user }) => {
      // Closing a notice twice is harmless, since the pair of notice and account is the primary
      // key.
      db.prepare('insert or ignore into notice_closed values (?, ?)').run(
        Number(input.id),
        user.id,
      );
    }),
  ],
};
