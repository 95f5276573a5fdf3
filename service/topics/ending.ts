/*
 * Settles a topic when its asker closes it, when its asker withdraws it, or when its time runs
 * out. The three exported functions check who may end what and then hand over to `end`, which
 * stores the final status and divides the frozen bounty. Money leaves through `share` for authors
 * and `giveBack` for the asker, and each of the two also sends the matching message. `end` does
 * not look at the old status, so a caller must check it first or a bounty would be paid out twice.
 */
import type { Database } from 'better-sqlite3';
import { moveCoins } from '../purses';
import { Refusal } from '../subject';
import { localTime } from '../times';
import { tellAbout } from './news';
import { isOpen, ownTopicOf, STATUS } from './tables';
import type { ResponseRow, TopicRow } from './tables';

/** The account id of the service itself, which receives the fees. */
const PLATFORM = 0;
/**
 * If there are answers but the asker has recognised none, this share of the bounty goes back to the
 * asker, and the share `REWARD` to the authors of the answers.
 */
const REFUND = 0.5;
/**
 * What `REFUND` and `REWARD` leave over is the service fee, so their sum must not exceed 1.
 */
const REWARD = 0.4;
/**
 * A recognition that is not listed here, or none at all, weighs 0.
 */
const WEIGHT: Readonly<Record<string, number>> = { APPROVED: 2, PARTIAL: 1 };

type Ending = 'completed' | 'expired' | 'withdrawn';

/** Ends a topic and distributes its whole frozen bounty. */
function end(db: Database, topic: TopicRow, ending: Ending, at: string): void {
  const { consultNo, consultFee: fee, askerId, title } = topic;
  db.prepare('update topic set status = ? where consultNo = ?').run(STATUS[ending], consultNo);
  if (fee === 0) return;
  // Replies, the asker's own answers, and deleted or pending answers earn nothing. The fixed order
  // makes the rounding in `share` repeatable.
  const answers = db
    .prepare<[string, number], ResponseRow>(
      `select * from response
       where consultNo = ? and userId <> ? and parentResponseId is null
         and deleted = 0 and pendingAudit = 0
       order by responseId`,
    )
    .all(consultNo, askerId);
  const weightOf = ({ recognition }: ResponseRow) => WEIGHT[recognition ?? ''] ?? 0;
  const recognised = answers.filter(weightOf);

  if (recognised.length > 0) {
    // Recognised answers take the whole bounty, and no service fee is kept.
    share(db, topic, { responses: recognised, weightOf, amount: fee, at });
  } else if (answers.length > 0) {
    // The platform gets the remainder, so the three amounts add up to the bounty. A bounty of 101
    // gives a refund of 51, a reward of 40 and a fee of 10.
    const refund = Math.ceil(fee * REFUND);
    const reward = Math.floor(fee * REWARD);
    giveBack(db, topic, refund, at);
    share(db, topic, { responses: answers, weightOf: () => 1, amount: reward, at });
    moveCoins(db, {
      accountId: PLATFORM,
      purse: 'EARNED',
      transType: 'SERVICE_FEE',
      amount: fee - refund - reward,
      remark: title,
      createTime: at,
    });
  } else giveBack(db, topic, fee, at);
}

interface Share {
  responses: readonly ResponseRow[];
  weightOf: (response: ResponseRow) => number;
  amount: number;
  at: string;
}

/**
 * Divides the amount by weight without losing a coin to rounding: each part is taken from what is
 * left, over the weight that is left, so the last response gets the exact rest. With 100 coins and
 * weights 2 and 1, the first part is round(200 / 3) = 67 and the second is 33. Every weight passed
 * in must be above 0.
 */
function share(db: Database, topic: TopicRow, { responses, weightOf, amount, at }: Share): void {
  const { consultNo, title } = topic;
  let left = amount;
  let weight = responses.reduce((sum, response) => sum + weightOf(response), 0);
  for (const response of responses) {
    const part = Math.round((left * weightOf(response)) / weight);
    left -= part;
    weight -= weightOf(response);
    if (part === 0) continue;
    const { responseId, userId: accountId } = response;
    db.prepare('update response set earnAmount = ? where responseId = ?').run(part, responseId);
    moveCoins(db, {
      accountId,
      purse: 'EARNED',
      transType: 'EARN_CONSULT',
      amount: part,
      remark: title,
      createTime: at,
    });
    tellAbout(db, accountId, {
      kind: 'share',
      consultNo,
      responseId,
      title: `话题收益 ${part} Vond币`,
      content: `「${title}」已结束，你的回应获得 ${part} Vond币。`,
      createTime: at,
    });
  }
}

function giveBack(db: Database, topic: TopicRow, amount: number, at: string): void {
  const { consultNo, askerId, title } = topic;
  moveCoins(db, {
    accountId: askerId,
    purse: 'COIN',
    transType: 'UNFREEZE',
    amount,
    remark: `赏金退回：${title}`,
    createTime: at,
  });
  tellAbout(db, askerId, {
    kind: 'coins',
    consultNo,
    title: `赏金退回 ${amount} Vond币`,
    content: `「${title}」已结束，${amount} Vond币已回到余额。`,
    createTime: at,
  });
}

export function closeTopic(
  db: Database,
  askerId: number,
  consultNo: string,
  at = localTime(),
): void {
  const topic = ownTopicOf(db, consultNo, askerId);
  if (!isOpen(topic)) throw new Refusal('该话题已结束');
  end(db, topic, 'completed', at);
}

export function withdrawTopic(
  db: Database,
  askerId: number,
  consultNo: string,
  at = localTime(),
): void {
  const topic = ownTopicOf(db, consultNo, askerId);
  // A topic in review can be withdrawn too. Answers that already exist are still paid, because
  // `end` divides the bounty in the same way for each ending.
  if (!isOpen(topic) && topic.status !== STATUS.inReview) throw new Refusal('该话题已不能撤回');
  end(db, topic, 'withdrawn', at);
}

/** Ends every topic that has expired by `now`. */
export function endExpired(db: Database, now = localTime()): void {
  // A topic without an expiry time never matches, because a comparison with null is not true in
  // SQL.
  const topics = db
    .prepare<[number, number, string], TopicRow>(
      'select * from topic where status in (?, ?) and expireTime <= ? order by expireTime',
    )
    .all(STATUS.waiting, STATUS.responded, now);
  for (const topic of topics) {
    // Coins and messages carry the time of expiry, not the later time at which this ran.
    const at = topic.expireTime ?? now;
    end(db, topic, 'expired', at);
    tellAbout(db, topic.askerId, {
      kind: 'topic',
      consultNo: topic.consultNo,
      title: '话题已过期',
      content: `「${topic.title}」已到期，不再接受新的回应。`,
      createTime: at,
    });
  }
}
