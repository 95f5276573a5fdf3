import type { Consultation, Recognition } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import { Refusal } from '../subject';

export const TOPIC_TABLES = `
  create table if not exists topic (
    consultNo text primary key,
    askerId integer not null,
    title text not null,
    description text not null,
    images text not null,
    consultMode text not null,
    studyField text not null,
    consultFee integer not null,
    consultType text not null,
    targetUserId integer,
    visibility text not null,
    fateInfo text,
    caseType text,
    caseJson text,
    caseTitle text,
    status integer not null,
    earlierViews integer not null default 0,
    createTime text not null,
    publishTime text,
    expireTime text
  );
  create index if not exists topic_open on topic (status, expireTime);
  create table if not exists topic_view (
    consultNo text not null, accountId integer not null, primary key (consultNo, accountId)
  );
  create table if not exists topic_picture (
    address text primary key, accountId integer not null, type text not null, bytes blob not null
  );
  create table if not exists response (
    responseId integer primary key autoincrement,
    consultNo text not null,
    parentResponseId integer,
    userId integer not null,
    content text not null,
    createTime text not null,
    deleted integer not null default 0,
    pendingAudit integer not null default 0,
    recognition text,
    earnAmount integer not null default 0
  );
  create index if not exists response_to on response (consultNo);
  create index if not exists response_by on response (userId);
  create table if not exists response_like (
    responseId integer not null, accountId integer not null, isOn integer not null,
    primary key (responseId, accountId)
  );
  create table if not exists response_review (
    responseId integer primary key,
    dimAcademic integer not null,
    dimDepth integer not null,
    dimClarity integer not null,
    dimCitation integer not null,
    tags text not null,
    comment text not null
  );
  create table if not exists tip (
    tipId integer primary key autoincrement,
    consultNo text not null,
    responseId integer,
    fromId integer not null,
    amount integer not null,
    createTime text not null
  );
  create index if not exists tip_of on tip (consultNo, responseId);
  create table if not exists report (
    id integer primary key autoincrement,
    accountId integer not null,
    targetType text not null,
    targetId text not null,
    reasonType text not null,
    reasonDetail text not null,
    involveMinor integer not null,
    createTime text not null
  );`;

export const STATUS = {
  draft: 0,
  inReview: 1,
  waiting: 2,
  responded: 3,
  completed: 4,
  expired: 5,
  withdrawn: 8,
} as const;

export interface TopicRow {
  consultNo: string;
  askerId: number;
  title: string;
  description: string;
  /** JSON of a list of addresses. */
  images: string;
  consultMode: NonNullable<Consultation['consultMode']>;
  studyField: string;
  consultFee: number;
  consultType: 'DIRECT' | 'OPEN';
  targetUserId: number | null;
  visibility: 'PUBLIC' | 'PRIVATE';
  fateInfo: string | null;
  caseType: string | null;
  caseJson: string | null;
  caseTitle: string | null;
  status: number;
  createTime: string;
  publishTime: string | null;
  expireTime: string | null;
}

export interface ResponseRow {
  responseId: number;
  consultNo: string;
  parentResponseId: number | null;
  userId: number;
  content: string;
  createTime: string;
  deleted: number;
  pendingAudit: number;
  recognition: Recognition | null;
  earnAmount: number;
}

export const isOpen = ({ status }: Pick<TopicRow, 'status'>): boolean =>
  status === STATUS.waiting || status === STATUS.responded;

export const NO_TOPIC = '话题不存在或已删除';

export function topicOf(db: Database, consultNo: string): TopicRow {
  const topic = db
    .prepare<[string], TopicRow>('select * from topic where consultNo = ?')
    .get(consultNo);
  if (!topic) throw new Refusal(NO_TOPIC);
  return topic;
}

export function ownTopicOf(db: Database, consultNo: string, userId: number): TopicRow {
  const topic = topicOf(db, consultNo);
  if (topic.askerId !== userId) throw new Refusal('只有话题发起人可以这样做');
  return topic;
}

export function responseOf(db: Database, responseId: number): ResponseRow {
  const response = db
    .prepare<[number], ResponseRow>('select * from response where responseId = ?')
    .get(responseId);
  if (!response) throw new Refusal('回应不存在');
  return response;
}

/** A response that others can see and react to. Throws if it is deleted or still in review. */
export function standingResponseOf(db: Database, responseId: number): ResponseRow {
  const response = responseOf(db, responseId);
  if (response.deleted) throw new Refusal('该回应已删除');
  if (response.pendingAudit) throw new Refusal('该回应正在审核');
  return response;
}
