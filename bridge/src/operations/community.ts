import { request } from '../declare';
import type {
  ConsultDetail,
  ConsultDraft,
  Consultation,
  MyResponse,
  Recognition,
  ReportRequest,
  ReviewRequest,
  TipRecord,
} from '../records/community';
import type { PageOf, ResearcherProfile } from '../records/profile';
import { online, paged } from '../service/declare';

type Id = number | string;

interface TopicNo {
  consultNo: string;
}

/** The page's argument is the input of the request. */
const asGiven =
  <Input>() =>
  (input: Input) =>
    input;
const topicOf = (consultNo: string) => ({ consultNo });
const responseOf = (responseId: Id) => ({ responseId });

export const community = {
  listSquare: online(
    'GET /study/square/list',
    asGiven<{ page: number; pageSize: number; status?: Id; studyField?: string }>(),
  ).answers<PageOf<Consultation>>(),
  myAsked: online('GET /study/square/my-asked', paged).answers<PageOf<Consultation>>(),
  myDrafts: online('GET /study/square/my-drafts', paged).answers<PageOf<Consultation>>(),
  myResponses: online(
    'GET /study/square/my-responses',
    asGiven<{ page: number; pageSize: number; recognition?: string }>(),
  ).answers<PageOf<MyResponse>>(),
  detail: online('GET /study/consultation/detail', topicOf).answers<ConsultDetail>(),
  researchers: online(
    'GET /study/consultation/researchers',
    (keyword?: string, page?: number, pageSize?: number) => ({
      keyword,
      ...paged(page, pageSize),
    }),
  ).answers<PageOf<ResearcherProfile>>(),
  /** Resolves to the address of the stored picture. */
  uploadImage: request<[fileName: string, bytes: Uint8Array], string>(),
  saveDraft: online('POST /study/consultation/draft', asGiven<ConsultDraft>()).answers<TopicNo>(),
  publish: online('POST /study/consultation/{consultNo}/publish', topicOf).answers<TopicNo>(),
  deleteDraft: online('DELETE /study/consultation/{consultNo}', topicOf).answers<unknown>(),
  cancel: online('POST /study/consultation/cancel', asGiven<TopicNo>()).answers<unknown>(),
  complete: online(
    'POST /study/consultation/complete',
    asGiven<TopicNo & { responseId: Id; recognition: Recognition }>(),
  ).answers<unknown>(),
  close: online('POST /study/consultation/close', asGiven<TopicNo>()).answers<unknown>(),
  respond: online(
    'POST /study/consultation/respond',
    asGiven<TopicNo & { content: string; parentResponseId?: Id | null }>(),
  ).answers<unknown>(),
  /** Gives coins to the author of a response, or to the asker of a topic. */
  tip: online(
    'POST /study/consultation/tip',
    asGiven<{ responseId?: Id; consultNo?: string; amount: number }>(),
  ).answers<unknown>(),
  leaderboard: online('GET /study/square/leaderboard', paged).answers<PageOf<ResearcherProfile>>(),
  tipsByResponse: online('GET /study/tip/by-response', responseOf).answers<TipRecord[] | null>(),
  tipsByConsult: online('GET /study/tip/asker-by-consult', topicOf).answers<TipRecord[] | null>(),
  /** Switches the like on or off. */
  upvote: online('POST /study/consultation/upvote', responseOf).answers<{ isUpvoted: boolean }>(),
  review: online('POST /study/consultation/review', asGiven<ReviewRequest>()).answers<unknown>(),
  decline: online('POST /study/consultation/decline', asGiven<TopicNo>()).answers<unknown>(),
  deleteResponse: online(
    'POST /study/consultation/response/delete',
    asGiven<{ responseId: Id }>(),
  ).answers<unknown>(),
  report: online('POST /study/report/submit', asGiven<ReportRequest>()).answers<unknown>(),
};
