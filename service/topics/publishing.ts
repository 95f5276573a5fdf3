/*
 * Takes a topic from the client's draft to publication. `saveDraft` checks the input and stores a
 * row, with `paidPart` adding what only a paid topic may have. `publishTopic` later freezes the
 * bounty, starts the period for answers and invites the researcher who was asked. Pictures are
 * stored beforehand with `addPicture`, and a draft refers to them by the addresses it returned.
 */
import { randomUUID } from 'node:crypto';
import type { ConsultDraft, FateInfo } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { moveCoins } from '../purses';
import { Refusal } from '../subject';
import { localTime } from '../times';
import { nameOf, tellAbout } from './news';
import { ownTopicOf, STATUS } from './tables';
import type { TopicRow } from './tables';

const FIELDS = ['ZIWEI', 'BAZI', 'HEPAN', 'LIUNIAN', 'OTHER'];
const LEAST_BOUNTY = 100;
const MOST_PICTURES = 3;
/**
 * Seven days, counted from publication and not from the draft.
 */
const OPEN_MS = 7 * 24 * 3600_000;

/** Stores a topic as a draft. No coins are frozen before it is published. */
export function saveDraft(
  db: Database,
  askerId: number,
  draft: ConsultDraft,
  createTime = localTime(),
): TopicRow {
  // The input may lack fields despite its type, so a missing value becomes an empty text and is
  // refused below.
  const title = String(draft.title ?? '').trim();
  const description = String(draft.description ?? '').trim();
  if (!title || title.length > 200) throw new Refusal('标题须为 1 到 200 个字');
  if (!description || description.length > 2000) throw new Refusal('正文须为 1 到 2000 个字');
  if (!FIELDS.includes(draft.studyField)) throw new Refusal('请选择领域');
  // Starts as a free public topic. The paid part is spread last so that it overrides these
  // defaults, and for a free topic it adds nothing, so a fee or target sent with a free draft is
  // ignored.
  const topic: TopicRow = {
    consultNo: randomUUID(),
    askerId,
    title,
    description,
    images: JSON.stringify(ownPictures(db, askerId, draft.images)),
    consultMode: 'FREE_DISCUSSION',
    studyField: draft.studyField,
    consultFee: 0,
    consultType: 'OPEN',
    targetUserId: null,
    visibility: 'PUBLIC',
    fateInfo: null,
    caseType: null,
    caseJson: null,
    caseTitle: null,
    status: STATUS.draft,
    createTime,
    publishTime: null,
    expireTime: null,
    ...(draft.consultMode === 'PAID_CONSULT' && paidPart(db, askerId, draft)),
  };
  db.prepare(
    `insert into topic
       (consultNo, askerId, title, description, images, consultMode, studyField, consultFee,
        consultType, targetUserId, visibility, fateInfo, status, createTime)
     values
       (@consultNo, @askerId, @title, @description, @images, @consultMode, @studyField, @consultFee,
        @consultType, @targetUserId, @visibility, @fateInfo, @status, @createTime)`,
  ).run(topic);
  return topic;
}

/**
 * Checks the paid fields and returns just the columns that differ from a free topic.
 */
function paidPart(db: Database, askerId: number, draft: ConsultDraft): Partial<TopicRow> {
  const { consultFee = 0, targetUserId, fateInfo, visibility } = draft;
  // Fractions and numeric strings are refused too, so only whole coins reach the purses.
  if (!Number.isSafeInteger(consultFee) || consultFee < LEAST_BOUNTY) {
    throw new Refusal(`话题费不能低于 ${LEAST_BOUNTY} Vond币`);
  }
  // The id can arrive as text, and the comparison with the asker's id below needs a number.
  const target = targetUserId ? Number(targetUserId) : null;
  if (target === askerId) throw new Refusal('不能指定自己');
  if (target && !db.prepare('select 1 from researcher where accountId = ?').get(target)) {
    throw new Refusal('指定的研习者不存在');
  }
  // A named researcher makes the topic direct. Any visibility other than `PRIVATE` counts as
  // public.
  return {
    consultMode: 'PAID_CONSULT',
    consultFee,
    consultType: target ? 'DIRECT' : 'OPEN',
    targetUserId: target,
    visibility: visibility === 'PRIVATE' ? 'PRIVATE' : 'PUBLIC',
    fateInfo: fateInfo ? JSON.stringify(fateOf(fateInfo)) : null,
  };
}

/** Leaves out fields that only the client needs. */
function fateOf({ fateName, gender, dateType, leapMonth, ...fate }: FateInfo): FateInfo {
  const { solarDate, lunarDate, eightChar, remark } = fate;
  return { fateName, gender, dateType, leapMonth, solarDate, lunarDate, eightChar, remark };
}

/**
 * Keeps the addresses that this account uploaded and silently drops the others. The limit applies
 * after the filter, so foreign addresses do not use up places: with one foreign address before
 * three own ones, all three own ones stay.
 */
function ownPictures(db: Database, accountId: number, images: string | undefined): string[] {
  const addresses = JSON.parse(images || '[]') as unknown;
  const isOwn = db.prepare('select 1 from topic_picture where address = ? and accountId = ?');
  // Valid JSON that is not an array gives no pictures, while malformed JSON throws in the line
  // above.
  return (Array.isArray(addresses) ? addresses.map(String) : [])
    .filter((address) => isOwn.get(address, accountId))
    .slice(0, MOST_PICTURES);
}

/** Publishes a draft and freezes its bounty. A repeated request changes nothing. */
export function publishTopic(
  db: Database,
  askerId: number,
  consultNo: string,
  at = localTime(),
): void {
  const topic = ownTopicOf(db, consultNo, askerId);
  // The status update below takes the topic out of the draft state, so a second call stops here
  // and freezes nothing.
  if (topic.status !== STATUS.draft) return;
  const { title, consultFee, targetUserId } = topic;
  if (consultFee > 0) {
    // The negative amount takes the coins out of the purse. This runs before the status update, so
    // if it throws, the topic is still a draft.
    moveCoins(db, {
      accountId: askerId,
      purse: 'COIN',
      transType: 'FREEZE',
      amount: -consultFee,
      remark: `话题赏金：${title}`,
      createTime: at,
    });
  }
  // A free topic gets no expiry time, and so `endExpired` never picks it.
  const expireTime = consultFee > 0 ? localTime(new Date(Date.parse(at) + OPEN_MS)) : null;
  db.prepare(
    'update topic set status = ?, publishTime = ?, expireTime = ? where consultNo = ?',
  ).run(STATUS.waiting, at, expireTime, consultNo);
  // Only a paid topic can have a target, so the message can always name a bounty.
  if (targetUserId) {
    tellAbout(db, targetUserId, {
      kind: 'invitation',
      consultNo,
      title: `${nameOf(db, askerId)}邀请你回应话题`,
      content: `「${title}」，赏金 ${consultFee} Vond币。`,
      createTime: at,
    });
  }
}

/**
 * Stores the bytes under a new random address together with their owner, whom `ownPictures` checks
 * later.
 */
export function addPicture(
  db: Database,
  accountId: number,
  { type, bytes }: { type: string; bytes: Uint8Array },
): string {
  const address = `picture/${randomUUID()}`;
  db.prepare('insert into topic_picture values (?, ?, ?, ?)').run(
    address,
    accountId,
    type,
    Buffer.from(bytes),
  );
  return address;
}
