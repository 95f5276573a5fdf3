import { operations } from '@vondrel/bridge';
import type { ResearcherProfile } from '@vondrel/bridge';
import { accountOf, RESEARCHER } from '../people';
import { answerAll } from '../subject';
import type { Subject } from '../subject';
import { daysAgo } from '../times';

/** What certified people show of themselves. */
export const researchers: Subject = {
  tables: `
    create table if not exists researcher (
      accountId integer primary key,
      levelDisplay text not null,
      levelName text not null,
      certNo text not null,
      certDate text not null,
      studyFields text not null,
      abilityTags text not null,
      responseCount integer not null,
      approvalRate integer not null
    );`,

  samples({ db }) {
    const account = accountOf(db, RESEARCHER);
    if (!account) return;
    db.prepare('insert into researcher values (?, ?, ?, ?, ?, ?, ?, ?, ?)').run(
      account.id,
      'L2',
      '中级研习者',
      'VDL2-000217',
      daysAgo(400).slice(0, 10),
      'ZIWEI,BAZI,HEPAN',
      '飞星四化,格局取用,文字清楚',
      28,
      96,
    );
  },

  answers: [
    answerAll(operations.profile.researcher, ({ db, input, user }) => {
      const profile = db
        .prepare<[number], ResearcherProfile>(
          `select account.id as userId, nickname, avatarUrl, researcher.*,
             (select coalesce(sum(tipPart), 0) from coin_move
              where accountId = account.id and transType in ('EARN_TIP', 'REVERSE_TIP')) as totalTip
           from researcher join account on account.id = researcher.accountId
           where researcher.accountId = ?`,
        )
        .get(Number(input.userId || user?.id || 0));
      return profile ?? null;
    }),
  ],
};
