/*
 * Lets an asker judge the answers to a topic and then score them. `judge` stores the recognition
 * that later weighs the answer when the bounty is divided, so it works only while the topic is
 * open. `reviewResponse` needs a stored recognition but no open topic, so a review can still be
 * written after the end. Both tell the author through `tellAbout`.
 */
import type { Recognition, ReviewRequest } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { Refusal } from '../subject';
import { localTime } from '../times';
import { nameOf, tellAbout } from './news';
import { isOpen, ownTopicOf, responseOf, standingResponseOf } from './tables';

/**
 * The keys are also the list of values that `judge` accepts.
 */
export const RECOGNITION_DESC: Readonly<Record<Recognition, string>> = {
  APPROVED: '认可',
  PARTIAL: '部分认可',
  NOT_APPROVED: '不认可',
};

interface Judgement {
  consultNo: string;
  responseId: number;
  recognition: Recognition;
}

/**
 * Stores whether the asker recognises an answer. This can be changed until the topic ends, when it
 * decides how the bounty is shared.
 */
export function judge(
  db: Database,
  askerId: number,
  { consultNo, responseId, recognition }: Judgement,
  at = localTime(),
): void {
  const topic = ownTopicOf(db, consultNo, askerId);
  const response = standingResponseOf(db, responseId);
  if (!isOpen(topic)) throw new Refusal('该话题已结束并结算，不能再确认回应');
  // Replies are refused because the bounty is divided among direct answers only.
  if (response.consultNo !== consultNo || response.parentResponseId !== null) {
    throw new Refusal('只能确认直接回应话题的内容');
  }
  if (response.userId === askerId) throw new Refusal('不能采纳自己的回应');
  // The type does not bind a client at run time. An own-key check also refuses inherited names
  // such as `toString`.
  if (!Object.hasOwn(RECOGNITION_DESC, recognition)) throw new Refusal('请选择回应认可度');
  // Choosing the same value again sends no second message, but a changed value does.
  if (response.recognition === recognition) return;
  db.prepare('update response set recognition = ? where responseId = ?').run(
    recognition,
    responseId,
  );
  tellAbout(db, response.userId, {
    kind: 'recognition',
    consultNo,
    responseId,
    title: `${nameOf(db, askerId)}确认了你的回应：${RECOGNITION_DESC[recognition]}`,
    content:
      topic.consultFee > 0 && recognition !== 'NOT_APPROVED'
        ? `「${topic.title}」结束时，赏金按认可度结算给你。`
        : `话题「${topic.title}」。`,
    createTime: at,
  });
}

/**
 * Number.isInteger is false for strings and undefined, so a missing score fails here as well.
 */
const isScore = (value: number) => Number.isInteger(value) && value >= 1 && value <= 5;

export function reviewResponse(
  db: Database,
  askerId: number,
  { consultNo, tags = '', comment = '', ...request }: ReviewRequest,
  at = localTime(),
): void {
  const { title } = ownTopicOf(db, consultNo, askerId);
  const response = responseOf(db, Number(request.responseId));
  if (response.consultNo !== consultNo || !response.recognition) {
    throw new Refusal('请先确认这条回应');
  }
  const { dimAcademic, dimDepth, dimClarity, dimCitation } = request;
  // The insert below fills columns by position, so this order must match the table.
  const scores = [dimAcademic, dimDepth, dimClarity, dimCitation];
  if (!scores.every(isScore)) throw new Refusal('请完成全部分项打分');
  const { responseId, userId } = response;
  // This must be read before the write, after which a review exists in either case.
  const known = db.prepare('select 1 from response_review where responseId = ?').get(responseId);
  db.prepare('insert or replace into response_review values (?, ?, ?, ?, ?, ?, ?)').run(
    responseId,
    ...scores,
    tags,
    comment,
  );
  // If the first reply was lost, the client sends the review again. The author gets only one
  // message.
  if (known) return;
  // The text is the comment, or else the tags with their commas replaced, or else the topic's
  // title.
  tellAbout(db, userId, {
    kind: 'review',
    consultNo,
    responseId,
    title: `${nameOf(db, askerId)}评价了你的回应`,
    content: comment || tags.replaceAll(',', '、') || `话题「${title}」。`,
    createTime: at,
  });
}
