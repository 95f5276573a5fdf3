/*
 * Fills the database with sample people and topics. `playStory` first creates the accounts, then
 * turns each topic into timed events, sorts the events of all topics together and runs them from
 * the oldest to the newest. Each event calls a function of the service with its own time in the
 * past. Ids exist only once an event has run, so later events read them from variables that
 * earlier ones have set.
 */
import type { Database } from 'better-sqlite3';
import { PEOPLE } from '../content/community/people';
import type { SamplePerson, SampleResponse, SampleTopic } from '../content/community/shape';
import { TOPICS } from '../content/community/topics';
import { accountOf, addAccount } from '../people';
import { LEVEL_NAMES } from '../researchers';
import type { Account, State } from '../subject';
import { daysAgo, localTime } from '../times';
import { closeTopic, endExpired } from './ending';
import { judge, reviewResponse } from './judging';
import { addPicture, publishTopic, saveDraft } from './publishing';
import { respond, toggleLike } from './responding';
import { tip } from './tipping';

/**
 * One step of the story, which receives its time as text when it is played.
 */
interface Event {
  hoursAgo: number;
  happen: (at: string) => void;
}

/**
 * Creates the sample topics by playing their events in order of time, through the functions that
 * also serve real requests. So their coins, messages and states are consistent.
 */
export function playStory(state: State): void {
  const { db } = state;
  // All people must exist before the events are built, because each topic looks up its asker at
  // once.
  const people = new Map(PEOPLE.map((person) => [person.key, settleIn(state, person)]));
  const events = TOPICS.flatMap((topic) => eventsOf(db, people, topic));
  // The largest number of hours is the oldest event. The sort is stable, so events with equal
  // times keep the order in which `eventsOf` added them, and several steps below depend on that.
  events.sort((one, next) => next.hoursAgo - one.hoursAgo);
  for (const { hoursAgo, happen } of events) {
    const at = daysAgo(hoursAgo / 24);
    // Topics that ran out before this event must end first, as they would have in real time.
    // Otherwise the event could still find them open.
    endExpired(db, at);
    happen(at);
  }
  // Ends the topics that ran out between the last event and now.
  endExpired(db, localTime());
}

/**
 * Uses the account with this phone number if there is one and creates it otherwise. In both cases
 * its picture and dates are set again.
 */
function settleIn(state: State, person: SamplePerson): Account {
  const { phone, nickname, avatar, joinedDaysAgo, researcher } = person;
  const { db } = state;
  const certLevel = researcher?.level ?? '';
  const account = accountOf(db, phone) ?? addAccount(state, { phone, nickname, certLevel });
  const { id } = account;
  const joined = daysAgo(joinedDaysAgo);
  db.prepare('update account set avatarUrl = ?, createTime = ? where id = ?').run(
    `data:image/svg+xml;base64,${Buffer.from(avatar).toString('base64')}`,
    joined,
    id,
  );
  // The welcome coins and messages date from the day on which the person joined.
  for (const table of ['coin_move', 'notification'])
    db.prepare(`update ${table} set createTime = ? where accountId = ?`).run(joined, id);
  if (researcher) {
    const { level, certNo, certifiedDaysAgo, studyFields, abilityTags, earlier } = researcher;
    // A researcher who is already stored stays as is.
    db.prepare('insert or ignore into researcher values (?, ?, ?, ?, ?, ?, ?, ?, ?)').run(
      id,
      level,
      LEVEL_NAMES[level],
      certNo,
      daysAgo(certifiedDaysAgo).slice(0, 10),
      studyFields.join(','),
      abilityTags.join(','),
      earlier.responses,
      earlier.approvalRate,
    );
  }
  return { ...account, certLevel };
}

function eventsOf(db: Database, people: Map<string, Account>, topic: SampleTopic): Event[] {
  // A wrong key in the sample data stops the story with the topic's title in the error. A wrong
  // asker shows up while the events are built, a wrong author or tipper only when the event is
  // played.
  const somebody = (key: string): Account => {
    const person = people.get(key);
    if (!person) throw new Error(`Nobody is called ${key}: ${topic.title}`);
    return person;
  };
  const asker = somebody(topic.asker).id;
  const { closedHoursAgo = 0 } = topic;
  const events: Event[] = [];
  let consultNo = '';
  // No event may come after the topic is closed, so a later one moves to the closing time. If the
  // topic closed 10 hours ago, an answer from 11 hours ago would be judged 9.5 hours ago, and this
  // makes it 10.
  const then = (hoursAgo: number, happen: Event['happen']) =>
    events.push({ hoursAgo: Math.max(hoursAgo, closedHoursAgo), happen });

  then(topic.hoursAgo, (at) => {
    consultNo = publish(db, asker, topic, {
      at,
      target: topic.target && somebody(topic.target).id,
    });
  });
  for (const { from, coins } of topic.tips ?? [])
    then(topic.hoursAgo - 1, (at) => tip(db, somebody(from).id, { consultNo, amount: coins }, at));

  // Adds an answer and everything that happens to it, then does the same for its replies. The
  // parent's id is passed as a function because the parent has not been stored yet when the events
  // are built.
  const answerWith = (response: SampleResponse, parentId: () => number | null) => {
    const { by, text, hoursAgo, likes = [], tips = [], replies = [] } = response;
    const { recognition, review, isDeleted, isInAudit } = response;
    let responseId = 0;
    then(hoursAgo, (at) => {
      const answer = { consultNo, content: text, parentResponseId: parentId(), isInAudit };
      responseId = respond(db, somebody(by), answer, at);
    });
    for (const from of likes)
      then(hoursAgo - 0.5, (at) => toggleLike(db, somebody(from).id, responseId, at));
    for (const { from, coins } of tips)
      then(hoursAgo - 1, (at) => tip(db, somebody(from).id, { responseId, amount: coins }, at));
    // Half an hour after any tips and before the review, which is refused without a recognition.
    // If both move to the closing time, the order in which they were added still keeps them apart.
    if (recognition)
      then(hoursAgo - 1.5, (at) => judge(db, asker, { consultNo, responseId, recognition }, at));
    if (review) {
      const [dimAcademic, dimDepth, dimClarity, dimCitation] = review.scores;
      const scores = { dimAcademic, dimDepth, dimClarity, dimCitation };
      const { tags, comment } = review;
      then(hoursAgo - 1.6, (at) =>
        reviewResponse(
          db,
          asker,
          { consultNo, responseId, ...scores, tags: tags?.join(','), comment },
          at,
        ),
      );
    }
    // Each call has its own `responseId`, so a reply reads the id of its direct parent.
    for (const reply of replies) answerWith(reply, () => responseId);
    // Deleted last, because nobody can reply to a deleted response.
    if (isDeleted)
      then(0, () =>
        db.prepare('update response set deleted = 1 where responseId = ?').run(responseId),
      );
  };
  for (const response of topic.responses ?? []) answerWith(response, () => null);
  // Compared with undefined because 0 is valid and means closed just now. The closing is added
  // last, so at equal times it follows the judgements and deletions that decide the shares.
  if (topic.closedHoursAgo !== undefined) {
    then(topic.closedHoursAgo, (at) => closeTopic(db, asker, consultNo, at));
  }
  return events;
}

/**
 * Takes a sample topic through the same two steps as a real one, first draft and then publication,
 * and returns its new id.
 */
function publish(
  db: Database,
  asker: number,
  topic: SampleTopic,
  { at, target }: { at: string; target: number | string | undefined },
): string {
  const { title, text, field, fee, fate, views, pictures = [] } = topic;
  // The pictures must be stored under the asker first, because `saveDraft` drops addresses that
  // the asker does not own.
  const images = pictures.map((svg) =>
    addPicture(db, asker, { type: 'image/svg+xml', bytes: Buffer.from(svg) }),
  );
  const { consultNo } = saveDraft(
    db,
    asker,
    {
      title,
      description: text,
      studyField: field,
      images: JSON.stringify(images),
      consultMode: fee ? 'PAID_CONSULT' : 'FREE_DISCUSSION',
      consultFee: fee,
      targetUserId: target,
      visibility: topic.isPrivate ? 'PRIVATE' : 'PUBLIC',
      fateInfo: fate,
    },
    at,
  );
  // `saveDraft` does not store these columns, so they are added to its row afterwards.
  db.prepare(
    `update topic set earlierViews = ?, caseType = ?, caseTitle = ?, caseJson = ?
     where consultNo = ?`,
  ).run(
    views,
    topic.case?.type,
    topic.case?.title,
    topic.case && JSON.stringify(topic.case.chart),
    consultNo,
  );
  // This freezes the fee, so it needs the asker's account to be set up already.
  publishTopic(db, asker, consultNo, at);
  return consultNo;
}
