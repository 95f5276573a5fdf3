/*
 * Answers with public profiles of researchers: a single one, the ranking, or a search by nickname.
 * All three extend the shared `RESEARCHERS` query, and two append a `where` to it, so it must not
 * end in one of its own. In the ranking, `userId` settles ties, so no two researchers share a
 * rank.
 */
import { operations } from '@vondrel/bridge';
import type { ResearcherProfile } from '@vondrel/bridge';
import { pageOf } from '../lists';
import { RESEARCHERS } from '../researchers';
import { answer, answerAll } from '../subject';
import type { Subject } from '../subject';

const { community, profile } = operations;

/** The public profiles of researchers, and their ranking. */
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

  answers: [
    answerAll(profile.researcher, ({ db, input, user }) => {
      // Without a `userId` in the input a logged-in user gets their own profile. Visitors fall
      // back to 0, and if no row matches, the answer is null.
      const found = db
        .prepare<[number], ResearcherProfile>(`${RESEARCHERS} where account.id = ?`)
        .get(Number(input.userId || user?.id || 0));
      return found ?? null;
    }),
    answerAll(community.leaderboard, ({ db, input }) =>
      pageOf<ResearcherProfile>(
        db,
        input,
        `select *, row_number() over (order by approvalRate desc, levelCode desc, userId) as rank
         from (${RESEARCHERS}) order by rank`,
        {},
      ),
    ),
    answer(community.researchers, ({ db, input }) =>
      pageOf<ResearcherProfile>(
        db,
        input,
        `${RESEARCHERS} where instr(nickname, @keyword) > 0 order by levelCode desc, nickname`,
        { keyword: input.keyword?.trim() ?? '' },
      ),
    ),
  ],
};
