/*
 * Connects the requests about topics to the functions that do the work, and turns input fields
 * into the numbers these expect. Lists extend the shared `TOPICS` and `MY_RESPONSES` queries and
 * go through `pageOf`; a filter that is null lets every row pass. Drafts stay out of the square
 * and of the user's asked topics and have a list of their own. Deleting a draft and filing a
 * report are done right here.
 */
import { operations, service } from '@vondrel/bridge';
import type { Consultation, MyResponse } from '@vondrel/bridge';
import { pageOf } from '../lists';
import { answer, answerAll, Refusal } from '../subject';
import type { Subject } from '../subject';
import { localTime } from '../times';
import { closeTopic, endExpired, withdrawTopic } from '../topics/ending';
import { judge, reviewResponse } from '../topics/judging';
import { addPicture, publishTopic, saveDraft } from '../topics/publishing';
import { detailOf, MY_RESPONSES, myResponseOf, TOPICS } from '../topics/reading';
import { deleteResponse, respond, toggleLike } from '../topics/responding';
import { playStory } from '../topics/story';
import { ownTopicOf, STATUS, TOPIC_TABLES } from '../topics/tables';
import { tip, tipsOfResponse, tipsOfTopic } from '../topics/tipping';

const { community } = operations;

/** The topics of the square, with their responses, tips and reports. */
export const topics: Subject = {
  tables: TOPIC_TABLES,
  samples: playStory,
  // Takes no user, since it ends expired topics whoever asked them.
  due: ({ db }) => endExpired(db),

  answers: [
    answerAll(community.listSquare, ({ db, input }) =>
      pageOf<Consultation>(
        db,
        input,
        `${TOPICS}
         where status in (${STATUS.waiting}, ${STATUS.responded}, ${STATUS.completed}, ${STATUS.expired})
           and (@status is null or status = @status)
           and (@studyField is null or studyField = @studyField)
         order by publishTime desc, topic.createTime desc`,
        {
          status: input.status ? Number(input.status) : null,
          studyField: input.studyField || null,
        },
      ),
    ),
    answer(community.myAsked, ({ db, input, user }) =>
      pageOf<Consultation>(
        db,
        input,
        `${TOPICS} where askerId = @askerId and status <> ${STATUS.draft}
         order by publishTime desc`,
        { askerId: user.id },
      ),
    ),
    answer(community.myDrafts, ({ db, input, user }) =>
      pageOf<Consultation>(
        db,
        input,
        `${TOPICS} where askerId = @askerId and status = ${STATUS.draft}
         order by topic.createTime desc`,
        { askerId: user.id },
      ),
    ),
    answer(community.myResponses, ({ db, input, user }) => {
      // The condition starts with `and`, so `MY_RESPONSES` must already end in a `where` clause.
      // An empty `recognition` becomes null and switches the filter off.
      const { list, total } = pageOf<MyResponse>(
        db,
        input,
        `${MY_RESPONSES}
         and (@recognition is null or recognition = @recognition)
         order by answer.createTime desc`,
        { userId: user.id, recognition: input.recognition || null },
      );
      // Runs after paging, so `myResponseOf` handles only the rows of the list while `total` stays
      // as counted.
      return { list: list.map((row) => myResponseOf(db, row)), total };
    }),
    answer(community.detail, ({ db, input, user }) => detailOf(db, input.consultNo, user)),

    answer(service.community.uploadImage, ({ db, input, user }) => {
      // Refuses a missing file as well as one with no bytes, before anything is stored.
      if (!input.file?.bytes?.length) throw new Refusal('没有收到图片，请重试');
      return { url: addPicture(db, user.id, input.file) };
    }),
    answer(community.saveDraft, ({ db, input, user }) => {
      // Keeps a missing fee undefined, because `Number(undefined)` would give NaN. A fee of "30"
      // becomes 30, and "0" stays a real fee of 0.
      const { consultNo } = saveDraft(db, user.id, {
        ...input,
        consultFee: input.consultFee === undefined ? undefined : Number(input.consultFee),
      });
      return { consultNo };
    }),
    answer(community.publish, ({ db, input, user }) => {
      publishTopic(db, user.id, input.consultNo);
      return { consultNo: input.consultNo };
    }),
    answer(community.deleteDraft, ({ db, input, user }) => {
      // Looks the topic up together with the user's id before its status is checked. The delete
      // itself names only `consultNo`, so it relies on this step.
      const { status, consultNo } = ownTopicOf(db, input.consultNo, user.id);
      if (status !== STATUS.draft) throw new Refusal('只能删除草稿');
      db.prepare('delete from topic where consultNo = ?').run(consultNo);
    }),

    answer(community.respond, ({ db, input, user }) => {
      // A response without a parent is passed on with null, since converting the missing value
      // would give NaN.
      const { parentResponseId: parent } = input;
      respond(db, user, { ...input, parentResponseId: parent ? Number(parent) : null });
    }),
    answer(community.deleteResponse, ({ db, input, user }) =>
      deleteResponse(db, user.id, Number(input.responseId)),
    ),
    answer(community.upvote, ({ db, input, user }) => ({
      isUpvoted: toggleLike(db, user.id, Number(input.responseId)),
    })),
    answer(community.complete, ({ db, input, user }) =>
      judge(db, user.id, { ...input, responseId: Number(input.responseId) }),
    ),
    answer(community.review, ({ db, input, user }) =>
      reviewResponse(db, user.id, { ...input, ...scoresOf(input) }),
    ),
    answer(community.close, ({ db, input, user }) => closeTopic(db, user.id, input.consultNo)),
    answer(community.cancel, ({ db, input, user }) => withdrawTopic(db, user.id, input.consultNo)),

    answer(community.tip, ({ db, input, user }) => {
      const { consultNo, responseId, amount } = input;
      // A `responseId` takes precedence, and `consultNo` is then left out. With `responseId` "7"
      // and `amount` "50", `tip` receives 7 and 50; without a `responseId` it receives the topic's
      // number instead.
      const target = responseId ? { responseId: Number(responseId) } : { consultNo };
      tip(db, user.id, { ...target, amount: Number(amount) });
    }),
    answer(community.tipsByConsult, ({ db, input, user }) =>
      tipsOfTopic(db, user.id, input.consultNo),
    ),
    answer(community.tipsByResponse, ({ db, input, user }) =>
      tipsOfResponse(db, user.id, Number(input.responseId)),
    ),

    answer(community.report, ({ db, input, user }) => {
      const { targetType, targetId, reasonType, reasonDetail = '', involveMinor } = input;
      if (!reasonType) throw new Refusal('请选择举报原因');
      // Converts `targetId` first, so that "12" and 12 both count as user 12. For other target
      // types the number is no user id and may happen to equal one, hence the check of the type.
      if (targetType === 'USER' && Number(targetId) === user.id) throw new Refusal('不能举报自己');
      // `targetId` is stored as text whichever type it arrived in. `involveMinor` becomes 0 or 1,
      // and 0 if it is missing, because better-sqlite3 can't bind booleans.
      db.prepare(
        `insert into report
           (accountId, targetType, targetId, reasonType, reasonDetail, involveMinor, createTime)
         values (?, ?, ?, ?, ?, ?, ?)`,
      ).run(
        user.id,
        targetType,
        String(targetId),
        reasonType,
        reasonDetail,
        Number(Boolean(involveMinor)),
        localTime(),
      );
    }),
  ],
};

/**
 * The caller spreads this after the input, so these numbers replace the raw scores of the same
 * names. A score that is missing turns into NaN rather than 0.
 */
const scoresOf = (input: Record<`dim${string}`, unknown>) => ({
  dimAcademic: Number(input.dimAcademic),
  dimDepth: Number(input.dimDepth),
  dimClarity: Number(input.dimClarity),
  dimCitation: Number(input.dimCitation),
});
