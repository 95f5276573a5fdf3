/*
 * Declares what pages can do on the study square: list topics and researchers, write and publish
 * drafts, respond, tip, review and report. An `online` entry joins a method and path, a function
 * that turns the page's arguments into the request's input, and a form that reads the reply. The
 * helpers above the table build inputs and forms that several entries share. `uploadImage` is the
 * exception, a plain `request` without path or form.
 */
import { request } from '../declare';
import { anything, flag, ifGiven, key, list, record, rows } from '../forms';
import { consultation, consultDetail, myResponse, tipRecord } from '../records/community';
import type { ConsultDraft, Recognition, ReportRequest, ReviewRequest } from '../records/community';
import { pageOf, researcherProfile } from '../records/profile';
import { online, paged } from '../service/declare';

type Id = number | string;

/**
 * Intersected with further fields by `complete` and `respond`; `cancel`, `close` and `decline`
 * take it as it is.
 */
interface TopicNo {
  consultNo: string;
}

/** The page's argument is the input of the request. */
const asGiven =
  <Input>() =>
  (input: Input) =>
    input;
/**
 * The field has the name of the `{consultNo}` placeholder in the paths of `publish` and
 * `deleteDraft`, so the two have to be renamed together.
 */
const topicOf = (consultNo: string) => ({ consultNo });
const responseOf = (responseId: Id) => ({ responseId });

/**
 * One form for the square and the user's own topics and drafts, so a change here affects all three
 * lists.
 */
const topics = pageOf(rows(consultation));
const researchers = pageOf(rows(researcherProfile));
/**
 * A null reply is read as an empty list, so pages can loop over tips without a check.
 */
const tips = list(tipRecord);

/**
 * Entries with `topicOf` or `responseOf` take a bare value, those with `asGiven` the whole object:
 * `publish('C1')` makes the input `{ consultNo: 'C1' }` itself, while `cancel` has to be called
 * with that object. Replies differ in strictness too: `upvote` accepts null and gives an object
 * without `isUpvoted`, but `saveDraft` throws on null because the reply has to tell `consultNo`.
 */
export const community = {
  listSquare: online(
    'GET /study/square/list',
    asGiven<{ page: number; pageSize: number; status?: Id; studyField?: string }>(),
  ).answers(topics),
  myAsked: online('GET /study/square/my-asked', paged).answers(topics),
  myDrafts: online('GET /study/square/my-drafts', paged).answers(topics),
  myResponses: online(
    'GET /study/square/my-responses',
    asGiven<{ page: number; pageSize: number; recognition?: string }>(),
  ).answers(pageOf(rows(myResponse))),
  detail: online('GET /study/consultation/detail', topicOf).answers(consultDetail),
  researchers: online(
    'GET /study/consultation/researchers',
    (keyword?: string, page?: number, pageSize?: number) => ({
      keyword,
      ...paged(page, pageSize),
    }),
  ).answers(researchers),
  /** Resolves to the address of the stored picture. */
  uploadImage: request<[fileName: string, bytes: Uint8Array], string>(),
  saveDraft: online('POST /study/consultation/draft', asGiven<ConsultDraft>()).answers(
    record({ consultNo: key }),
  ),
  publish: online('POST /study/consultation/{consultNo}/publish', topicOf).answers(anything),
  deleteDraft: online('DELETE /study/consultation/{consultNo}', topicOf).answers(anything),
  cancel: online('POST /study/consultation/cancel', asGiven<TopicNo>()).answers(anything),
  complete: online(
    'POST /study/consultation/complete',
    asGiven<TopicNo & { responseId: Id; recognition: Recognition }>(),
  ).answers(anything),
  close: online('POST /study/consultation/close', asGiven<TopicNo>()).answers(anything),
  respond: online(
    'POST /study/consultation/respond',
    asGiven<TopicNo & { content: string; parentResponseId?: Id | null }>(),
  ).answers(anything),
  /** Gives coins to the author of a response, or to the asker of a topic. */
  tip: online(
    'POST /study/consultation/tip',
    asGiven<{ responseId?: Id; consultNo?: string; amount: number }>(),
  ).answers(anything),
  leaderboard: online('GET /study/square/leaderboard', paged).answers(researchers),
  tipsByResponse: online('GET /study/tip/by-response', responseOf).answers(tips),
  tipsByConsult: online('GET /study/tip/asker-by-consult', topicOf).answers(tips),
  /** Switches the like on or off. */
  upvote: online('POST /study/consultation/upvote', responseOf).answers(
    record({ isUpvoted: ifGiven(flag) }),
  ),
  review: online('POST /study/consultation/review', asGiven<ReviewRequest>()).answers(anything),
  decline: online('POST /study/consultation/decline', asGiven<TopicNo>()).answers(anything),
  deleteResponse: online(
    'POST /study/consultation/response/delete',
    asGiven<{ responseId: Id }>(),
  ).answers(anything),
  report: online('POST /study/report/submit', asGiven<ReportRequest>()).answers(anything),
};
