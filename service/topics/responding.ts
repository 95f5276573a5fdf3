/*
 * Handles responses to a topic: writing, deleting and liking them. `respond` checks the text, the
 * topic and the author's rights before it stores anything, and then updates the topic's status and
 * tells the person addressed. Deleting sets a mark and keeps the row, so the replies below it
 * still have a parent. A like also keeps its row when it is taken back, and that row shows that
 * the author has already been told.
 */
import type { Database } from 'better-sqlite3';
import { Refusal } from '../subject';
import type { Account } from '../subject';
import { localTime } from '../times';
import { assertMayView, mayRespond } from './access';
import { nameOf, tellAbout } from './news';
import { isOpen, responseOf, standingResponseOf, STATUS, topicOf } from './tables';
import type { ResponseRow } from './tables';

const LONGEST = 5000;
/** How deep replies can be nested, because a page draws each level inside the one above it. */
const DEEPEST = 50;

export interface NewResponse {
  consultNo: string;
  content: string;
  parentResponseId?: number | null;
  isInAudit?: boolean;
}

export function respond(
  db: Database,
  author: Pick<Account, 'id' | 'certLevel'>,
  { consultNo, content, parentResponseId = null, isInAudit = false }: NewResponse,
  at = localTime(),
): number {
  const topic = topicOf(db, consultNo);
  const text = String(content ?? '').trim();
  if (!text || text.length > LONGEST) throw new Refusal(`回应须为 1 到 ${LONGEST} 个字`);
  if (!isOpen(topic)) throw new Refusal('该话题已结束，不再接受新的回应');
  // `mayRespond` would refuse this user as well, but the separate check gives the message about
  // private topics.
  assertMayView(db, topic, author.id);
  if (!mayRespond(db, topic, author)) throw new Refusal('需要初级以上研习者才能回复');
  const parent = parentResponseId === null ? null : standingResponseOf(db, parentResponseId);
  // Otherwise a reply could be attached to a response in a different topic.
  if (parent && parent.consultNo !== consultNo) throw new Refusal('回应不存在');

  const { lastInsertRowid } = db
    .prepare(
      `insert into response
         (consultNo, parentResponseId, userId, content, createTime, pendingAudit)
       values (?, ?, ?, ?, ?, ?)`,
    )
    .run(consultNo, parent && threadOf(db, parent), author.id, text, at, Number(isInAudit));
  const responseId = Number(lastInsertRowid);
  // A response in audit leaves the topic's status alone and sends no message.
  if (isInAudit) return responseId;

  // Replies and the asker's own answers do not mark the topic as answered.
  if (!parent && author.id !== topic.askerId) {
    db.prepare('update topic set status = ? where consultNo = ?').run(STATUS.responded, consultNo);
  }
  // This is the author of the response that was replied to, even if `threadOf` stored the reply
  // under another parent.
  const addressee = parent?.userId ?? topic.askerId;
  if (addressee !== author.id) {
    tellAbout(db, addressee, {
      kind: 'reply',
      consultNo,
      responseId,
      title: `${nameOf(db, author.id)}${parent ? '回复了你' : `回应了「${topic.title}」`}`,
      content: text,
      createTime: at,
    });
  }
  return responseId;
}

/** The parent for a reply to this response. At the deepest level the reply goes beside it. */
function threadOf(db: Database, { responseId, parentResponseId }: ResponseRow): number | null {
  // Climbs from the response to its ancestors and counts them: a direct answer has level 1, a
  // reply to it level 2. The climb stops at `DEEPEST`, so the result is never higher.
  const level = db
    .prepare<[number, number], number>(
      `with recursive thread (id, level) as (
         select ?, 1
         union all
         select parentResponseId, level + 1 from response join thread on responseId = id
         where parentResponseId is not null and level < ?)
       select max(level) from thread`,
    )
    .pluck()
    .get(responseId, DEEPEST);
  // A reply to a response at level 50 gets the same parent as that response, so it is also at
  // level 50. That parent exists, because only level 1 has none.
  return level === DEEPEST ? parentResponseId : responseId;
}

/** Marks a response as deleted. Its replies stay. */
export function deleteResponse(db: Database, userId: number, responseId: number): void {
  const response = responseOf(db, responseId);
  if (response.userId !== userId) throw new Refusal('只能删除自己的回应');
  // `end` skips deleted answers, so deleting a recognised one would change how the bounty is
  // divided.
  if (response.recognition) throw new Refusal('已被确认的回应不能删除');
  db.prepare('update response set deleted = 1 where responseId = ?').run(responseId);
}

/** Returns true if the user likes the response now. */
export function toggleLike(
  db: Database,
  userId: number,
  responseId: number,
  at = localTime(),
): boolean {
  const { consultNo, userId: author, content } = standingResponseOf(db, responseId);
  assertMayView(db, topicOf(db, consultNo), userId);
  // Flips the mark and returns the new value in one statement. No row comes back if this user has
  // never liked the response.
  const known = db
    .prepare<[number, number], { isOn: number }>(
      `update response_like set isOn = 1 - isOn where responseId = ? and accountId = ?
       returning isOn`,
    )
    .get(responseId, userId);
  // Taking a like back or setting it again ends here, before the message.
  if (known) return known.isOn === 1;
  db.prepare('insert into response_like values (?, ?, 1)').run(responseId, userId);
  // The author gets one message, even if the user removes the like and sets it again.
  if (author !== userId) {
    tellAbout(db, author, {
      kind: 'like',
      consultNo,
      responseId,
      title: `${nameOf(db, userId)}赞了你的回应`,
      content,
      createTime: at,
    });
  }
  return true;
}
