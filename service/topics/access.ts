import type { Database } from 'better-sqlite3';
import type { Account } from '../subject';
import { Refusal } from '../subject';
import { NO_TOPIC, STATUS, topicOf } from './tables';
import type { TopicRow } from './tables';

/** Only its author can open a draft, even if others know its id. */
export function findableTopicOf(db: Database, consultNo: string, userId: number): TopicRow {
  const topic = topicOf(db, consultNo);
  if (topic.status === STATUS.draft && topic.askerId !== userId) throw new Refusal(NO_TOPIC);
  return topic;
}

/**
 * A private topic is visible to its asker, to the researcher who was asked, and to everybody who
 * has answered.
 */
export function mayView(db: Database, topic: TopicRow, userId: number): boolean {
  if (topic.visibility !== 'PRIVATE') return true;
  if (userId === topic.askerId || userId === topic.targetUserId) return true;
  return Boolean(
    db
      .prepare('select 1 from response where consultNo = ? and userId = ?')
      .get(topic.consultNo, userId),
  );
}

export function assertMayView(db: Database, topic: TopicRow, userId: number): void {
  if (!mayView(db, topic, userId)) throw new Refusal('该话题为私密话题，仅参与者可以参与');
}

/** Only users with a certificate can answer a paid topic. The asker can always reply. */
export function mayRespond(
  db: Database,
  topic: TopicRow,
  { id, certLevel }: Pick<Account, 'id' | 'certLevel'>,
): boolean {
  if (!mayView(db, topic, id)) return false;
  return topic.consultMode === 'FREE_DISCUSSION' || certLevel !== '' || id === topic.askerId;
}
