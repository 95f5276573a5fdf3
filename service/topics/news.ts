/*
 * Turns an event in a topic into an account message: `tellAbout` looks up the type for the kind of
 * event, adds a reference and passes it to `notify`.
 */
import type { Database } from 'better-sqlite3';
import { notify } from '../subjects/messages';

/**
 * Each kind maps to the number and the label that go into the message.
 */
const KINDS = {
  tip: [1, '打赏'],
  like: [2, '点赞'],
  reply: [5, '回复'],
  invitation: [6, '邀请回应'],
  topic: [7, '话题状态'],
  recognition: [8, '回应确认'],
  review: [9, '收到评价'],
  coins: [10, 'Vond币变动'],
  share: [11, '话题收益'],
} as const;

interface TopicNews {
  kind: keyof typeof KINDS;
  consultNo: string;
  /** Set if the message is about a response to the topic. */
  responseId?: number;
  title: string;
  content: string;
  createTime: string;
}

/** Sends an account a message that links to a topic. */
export function tellAbout(db: Database, accountId: number, news: TopicNews): void {
  // The reference is the response if there is one, otherwise the topic. The topic's id also goes
  // into `extrasJson`, so a message about a response still leads to its topic.
  const { kind, consultNo, responseId, ...rest } = news;
  const [msgType, msgTypeDesc] = KINDS[kind];
  notify(db, accountId, {
    ...rest,
    msgType,
    msgTypeDesc,
    refType: responseId === undefined ? 'STUDY_CONSULTATION' : 'STUDY_RESPONSE',
    refId: String(responseId ?? consultNo),
    extrasJson: JSON.stringify({ consultNo }),
  });
}

export const nameOf = (db: Database, accountId: number): string =>
  db
    .prepare<[number], string>('select nickname from account where id = ?')
    .pluck()
    .get(accountId) ?? '匿名';
