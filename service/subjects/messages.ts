/*
 * Keeps the message centre of each account in the `notification` table. Other subjects add to it
 * through `notify`, as do the welcome messages and the samples here. The answers list, count, mark
 * and delete messages, and their statements filter by the user's `accountId`, so an id that
 * belongs to someone else changes nothing.
 */
import { operations } from '@vondrel/bridge';
import type { NotificationItem } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { MESSAGES, WELCOME } from '../content/community/messages';
import { pageOf } from '../lists';
import { accountOf, RESEARCHER } from '../people';
import { answer } from '../subject';
import type { Subject } from '../subject';
import { daysAgo, localTime } from '../times';

const { message } = operations;

/** Messages about sample topics count as read if they are older than this. */
const READ_DAYS = 5;

type News = Pick<NotificationItem, 'msgType' | 'msgTypeDesc' | 'title' | 'content'> &
  Partial<Pick<NotificationItem, 'isRead' | 'refType' | 'refId' | 'extrasJson' | 'createTime'>>;

/** Adds a message to the message centre of an account. */
export function notify(db: Database, accountId: number, news: News): void {
  // Defaults for the fields that `News` leaves optional. `news` is spread after them and wins, so
  // a caller can set an older `createTime`. A field passed explicitly as undefined would also
  // replace its default.
  const common = { isRead: 0, refType: '', refId: '', extrasJson: '', createTime: localTime() };
  db.prepare(
    `insert into notification
       (accountId, msgType, msgTypeDesc, title, content, isRead, refType, refId, extrasJson,
        createTime)
     values
       (@accountId, @msgType, @msgTypeDesc, @title, @content, @isRead, @refType, @refId,
        @extrasJson, @createTime)`,
  ).run({ accountId, ...common, ...news });
}

export const messages: Subject = {
  tables: `
    create table if not exists notification (
      id integer primary key autoincrement,
      accountId integer not null,
      msgType integer not null,
      msgTypeDesc text not null,
      title text not null,
      content text not null,
      isRead integer not null default 0,
      refType text not null,
      refId text not null,
      extrasJson text not null,
      createTime text not null
    );
    create index if not exists notification_of on notification (accountId, isRead);`,

  welcome({ db }, accountId) {
    for (const { type: msgType, typeName: msgTypeDesc, title, text: content } of WELCOME) {
      notify(db, accountId, { msgType, msgTypeDesc, title, content });
    }
  },

  samples({ db }) {
    // Must run before the loop below, because it touches messages of all accounts by age alone.
    // The messages added afterwards keep the `isRead` of their own sample. Times can be compared
    // as text because `localTime` writes them from year to second with padded digits.
    db.prepare('update notification set isRead = 1 where createTime < ?').run(daysAgo(READ_DAYS));
    const researcher = accountOf(db, RESEARCHER);
    if (!researcher) return;
    for (const message of MESSAGES) {
      const {
        type: msgType,
        typeName: msgTypeDesc,
        title,
        text: content,
        isRead = false,
      } = message;
      // `daysAgo` takes fractions, so 36 hours become 1.5 days. `isRead` becomes 0 or 1 because
      // better-sqlite3 doesn't bind booleans.
      notify(db, researcher.id, {
        msgType,
        msgTypeDesc,
        title,
        content,
        isRead: Number(isRead),
        createTime: daysAgo(message.hoursAgo / 24),
      });
    }
  },

  answers: [
    answer(message.list, ({ db, input, user }) =>
      pageOf<NotificationItem>(
        db,
        input,
        `select * from notification
         where accountId = @accountId and (@msgType is null or msgType = @msgType)
         order by createTime desc, id desc`,
        { accountId: user.id, msgType: input.msgType ? Number(input.msgType) : null },
      ),
    ),
    answer(message.unread, ({ db, user }) => {
      // One row per type that has unread messages; types without any are absent from the answer.
      // Two unread messages of type 3 and one of type 10 give a total of 3 and `{ 3: 2, 10: 1 }`.
      const counts = db
        .prepare<[number], { msgType: number; count: number }>(
          `select msgType, count(*) as count from notification
           where accountId = ? and isRead = 0 group by msgType`,
        )
        .all(user.id);
      return {
        totalUnread: counts.reduce((sum, { count }) => sum + count, 0),
        unreadByType: Object.fromEntries(counts.map(({ msgType, count }) => [msgType, count])),
      };
    }),
    answer(message.markRead, ({ db, input, user }) => {
      db.prepare('update notification set isRead = 1 where id = ? and accountId = ?').run(
        Number(input.id),
        user.id,
      );
    }),
    answer(message.markAllRead, ({ db, user }) => {
      db.prepare('update notification set isRead = 1 where accountId = ?').run(user.id);
    }),
    answer(message.delete, ({ db, input, user }) => {
      db.prepare('delete from notification where id = ? and accountId = ?').run(
        Number(input.id),
        user.id,
      );
    }),
  ],
};
