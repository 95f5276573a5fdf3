import type { TipRecord } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { moveCoins } from '../purses';
import { Refusal } from '../subject';
import { localTime } from '../times';
import { assertMayView } from './access';
import { nameOf, tellAbout } from './news';
import { responseOf, standingResponseOf, topicOf } from './tables';

const LEAST_TIP = 10;

const TIPS = `
  select tipId, amount, nickname as fromNickname, avatarUrl as fromAvatarUrl, tip.createTime
  from tip join account on account.id = fromId`;

/** The tips that the asker of a topic has got. */
export function tipsOfTopic(db: Database, userId: number, consultNo: string): TipRecord[] {
  assertMayView(db, topicOf(db, consultNo), userId);
  return db
    .prepare<[string], TipRecord>(
      `${TIPS} where consultNo = ? and responseId is null order by tipId desc`,
    )
    .all(consultNo);
}

export function tipsOfResponse(db: Database, userId: number, responseId: number): TipRecord[] {
  assertMayView(db, topicOf(db, responseOf(db, responseId).consultNo), userId);
  return db
    .prepare<[number], TipRecord>(`${TIPS} where responseId = ? order by tipId desc`)
    .all(responseId);
}

/** Gives coins to the author of a response or, without `responseId`, to the asker of the topic. */
export function tip(
  db: Database,
  fromId: number,
  { amount, ...target }: { consultNo?: string; responseId?: number; amount: number },
  createTime = localTime(),
): void {
  const response = target.responseId ? standingResponseOf(db, target.responseId) : null;
  const topic = topicOf(db, response?.consultNo ?? String(target.consultNo));
  assertMayView(db, topic, fromId);
  const { consultNo, title } = topic;
  const accountId = response?.userId ?? topic.askerId;
  if (accountId === fromId) throw new Refusal('不能打赏自己');
  if (!Number.isSafeInteger(amount) || amount < LEAST_TIP) {
    throw new Refusal(`最低打赏 ${LEAST_TIP} Vond币`);
  }
  moveCoins(db, {
    accountId: fromId,
    purse: 'COIN',
    transType: 'CONSUME_TIP',
    amount: -amount,
    remark: `打赏${nameOf(db, accountId)}：${title}`,
    createTime,
  });
  moveCoins(db, {
    accountId,
    purse: 'EARNED',
    transType: 'EARN_TIP',
    amount,
    tipPart: amount,
    remark: title,
    createTime,
  });
  db.prepare(
    'insert into tip (consultNo, responseId, fromId, amount, createTime) values (?, ?, ?, ?, ?)',
  ).run(consultNo, response?.responseId ?? null, fromId, amount, createTime);
  tellAbout(db, accountId, {
    kind: 'tip',
    consultNo,
    responseId: response?.responseId,
    title: `${nameOf(db, fromId)}打赏了你 ${amount} Vond币`,
    content: response ? response.content : title,
    createTime,
  });
}
