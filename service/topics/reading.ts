/*
 * Builds what the client reads: topics for lists, one topic in detail, and a user's own answers.
 * The SQL texts are composed from shared pieces, so a topic's labels and counts come out the same
 * in each of these views. `detailOf` asks the access functions first and leaves out the answers
 * and the chart if the user may not see them. Rows of responses pass through `responseFor`, which
 * turns database values into the client's shape.
 */
import type {
  ConsultDetail,
  ConsultResponse,
  ConsultReview,
  Consultation,
  FateInfo,
  MyResponse,
} from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import type { Account } from '../subject';
import { findableTopicOf, mayRespond, mayView } from './access';
import { RECOGNITION_DESC } from './judging';
import type { ResponseRow } from './tables';

/**
 * Builds an SQL `case` that translates a code into its label, such as `case c when 'A' then 'x'
 * else '' end`. The texts go into the SQL unescaped, so they must be constants without a single
 * quote.
 */
const words = (column: string, texts: Readonly<Record<string, string>>) =>
  `case ${column} ${Object.entries(texts)
    .map(([value, text]) => `when '${value}' then '${text}'`)
    .join(' ')} else '' end`;

/**
 * A status that is not listed, such as one added later, is shown as an empty text.
 */
const STATUS_DESC = words('topic.status', {
  1: '审核中',
  2: '等待回应',
  3: '已回应',
  4: '已完成',
  5: '已过期',
  8: '已撤销',
});
const FIELD_DESC = words('topic.studyField', {
  ZIWEI: '紫微斗数',
  BAZI: '八字命理',
  HEPAN: '合盘',
  LIUNIAN: '流年',
  OTHER: '其他',
});
/**
 * Refers to `topic` from the query around it, so it works only where that table is in scope.
 * Unlike the answers that earn a share, it includes the asker's own.
 */
const RESPONSE_COUNT = `(select count(*) from response
   where response.consultNo = topic.consultNo and parentResponseId is null
     and deleted = 0 and pendingAudit = 0)`;

/** Topics as lists show them. */
export const TOPICS = `
  select topic.consultNo, title, description, status, ${STATUS_DESC} as statusDesc, consultMode,
    consultFee, studyField, ${FIELD_DESC} as studyFieldDesc, consultType,
    target.nickname as targetNickname, visibility, asker.nickname as askerNickname,
    asker.avatarUrl as askerAvatarUrl, publishTime, topic.createTime, expireTime,
    ${RESPONSE_COUNT} as responseCount,
    earlierViews + (select count(*) from topic_view where topic_view.consultNo = topic.consultNo)
      as viewCount,
    (select count(*) from response_review join response using (responseId)
     join topic as asked on asked.consultNo = response.consultNo
     where asked.askerId = topic.askerId) as askerFeedbackCount
  from topic join account as asker on asker.id = topic.askerId
  left join account as target on target.id = topic.targetUserId`;

/**
 * Deleted and pending responses are included, so each query that uses this must filter them
 * itself. The left join keeps authors who are not researchers, with an empty level.
 */
const RESPONSES = `
  select response.*, nickname, avatarUrl, coalesce(researcher.levelName, '') as levelName,
    (select count(*) from response_like as liked
     where liked.responseId = response.responseId and isOn = 1) as upvoteCount,
    (select coalesce(sum(amount), 0) from tip where tip.responseId = response.responseId)
      as tipTotal
  from response join account on account.id = response.userId
  left join researcher on researcher.accountId = response.userId`;

type ResponseView = ResponseRow &
  Pick<ConsultResponse, 'nickname' | 'avatarUrl' | 'levelName' | 'upvoteCount' | 'tipTotal'>;

/**
 * The row is spread first and then overridden, so a deleted response keeps its place and author
 * but loses its text. `isCompleted` is 1 as soon as there is a recognition, even a negative one.
 */
function responseFor(db: Database, row: ResponseView): ConsultResponse {
  const { recognition, deleted, pendingAudit } = row;
  const review = db
    .prepare<[number], ConsultReview>('select * from response_review where responseId = ?')
    .get(row.responseId);
  return {
    ...row,
    parentResponseId: row.parentResponseId ?? undefined,
    content: deleted ? '' : row.content,
    deleted: Boolean(deleted),
    pendingAudit: Boolean(pendingAudit),
    isCompleted: Number(recognition !== null),
    recognition: recognition ?? undefined,
    recognitionDesc: recognition ? RECOGNITION_DESC[recognition] : '',
    review,
  };
}

/** The direct answers to a topic, each with its replies in `children`. */
function threadsOf(db: Database, consultNo: string, userId: number): ConsultResponse[] {
  // A pending response is shown to its own author and to nobody else.
  const rows = db
    .prepare<[string, number], ResponseView>(
      `${RESPONSES} where response.consultNo = ? and (pendingAudit = 0 or userId = ?)
       order by response.createTime, responseId`,
    )
    .all(consultNo, userId);
  // All nodes are created before any is linked, so a reply finds its parent wherever the two stand
  // in the order.
  const nodes = new Map(
    rows.map((row) => [row.responseId, { ...responseFor(db, row), children: [] }]),
  ) as Map<number, ConsultResponse & { children: ConsultResponse[] }>;
  const threads: ConsultResponse[] = [];
  for (const { responseId, parentResponseId } of rows) {
    const node = nodes.get(responseId)!;
    // A reply whose parent is not among the rows, for example because the parent is pending and
    // belongs to somebody else, is left out with everything below it.
    if (parentResponseId === null) threads.push(node);
    else nodes.get(parentResponseId)?.children.push(node);
  }
  return threads;
}

export function detailOf(db: Database, consultNo: string, user: Account): ConsultDetail {
  // This throws for a draft of another user, so no view is recorded for it.
  const topic = findableTopicOf(db, consultNo, user.id);
  const isAsker = topic.askerId === user.id;
  // Recorded before the topic is read below, so that the view count already includes this visit.
  // The asker's own visits do not count.
  if (!isAsker)
    db.prepare('insert or ignore into topic_view values (?, ?)').run(consultNo, user.id);
  const consultation = db
    .prepare<[string], Consultation>(`${TOPICS} where topic.consultNo = ?`)
    .get(consultNo)!;
  // Without this right the user still gets the topic itself, but an empty list of responses.
  const canView = mayView(db, topic, user.id);
  const { fateInfo, caseType, caseJson, caseTitle } = topic;
  return {
    consultation: { ...consultation, images: picturesOf(db, topic.images) },
    responses: canView ? threadsOf(db, consultNo, user.id) : [],
    isAsker,
    canRespond: mayRespond(db, topic, user),
    canViewResponses: canView,
    askerNickname: consultation.askerNickname,
    // Only participants see the chart of a private topic.
    ...(canView && fateInfo && { fateInfo: JSON.parse(fateInfo) as FateInfo }),
    ...(canView && caseType && caseJson && { caseType, caseJson, caseTitle: caseTitle ?? '' }),
  };
}

/** Returns the pictures as data addresses, because pages load no images over plain http. */
function picturesOf(db: Database, images: string): string {
  const find = db.prepare<[string], { type: string; bytes: Buffer }>(
    'select type, bytes from topic_picture where address = ?',
  );
  // An address without a stored picture becomes an empty list, which flatMap removes.
  const pictures = (JSON.parse(images) as string[]).flatMap((address) => find.get(address) ?? []);
  return JSON.stringify(
    pictures.map(({ type, bytes }) => `data:${type};base64,${bytes.toString('base64')}`),
  );
}

/** A user's answers to the topics of others, with some fields of each topic. */
export const MY_RESPONSES = `
  select answer.*, 'R' || answer.responseId as responseNo, topic.consultNo, title as consultTitle,
    consultFee, consultMode, status as consultStatus, ${STATUS_DESC} as consultStatusDesc,
    ${FIELD_DESC} as studyFieldDesc, ${RESPONSE_COUNT} as responseCount
  from (${RESPONSES}) as answer join topic on topic.consultNo = answer.consultNo
  where answer.userId = @userId and topic.askerId <> @userId and parentResponseId is null
    and deleted = 0`;

/**
 * The row must come from `MY_RESPONSES`, which selects the response columns that `responseFor`
 * needs. Its result is spread last to replace the raw database values.
 */
export const myResponseOf = (db: Database, row: MyResponse): MyResponse => ({
  ...row,
  ...responseFor(db, row as MyResponse & ResponseView),
});
