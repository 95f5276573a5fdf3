import {
  type Formed,
  type Form,
  flag,
  id,
  ifGiven,
  key,
  list,
  number,
  oneOf,
  optional,
  record,
  text,
  words,
} from '../forms';

/** The birth data of a topic, as the service keeps them. */
export const fateInfo = record({
  fateName: words,
  /** 1 male, 0 female. */
  gender: ifGiven(number, 0),
  /** 1 lunar, 0 solar. */
  dateType: ifGiven(number, 0),
  leapMonth: ifGiven(number, 0),
  solarDate: words,
  lunarDate: words,
  eightChar: words,
  remark: words,
});

export type FateInfo = Formed<typeof fateInfo> & {
  /**
   * The person's birth as it is stored. The main process makes both dates from these three fields,
   * and does not send the fields to the service.
   */
  _bornDate?: string;
  _dateType?: string;
  _monthType?: string;
};

const consultMode = optional(oneOf('PAID_CONSULT', 'FREE_DISCUSSION'));

/** A topic. The service leaves out some fields, depending on the request and on the user. */
export type Consultation = Formed<typeof consultation>;

export const consultation = record({
  consultNo: key,
  title: words,
  description: optional(text),
  /** JSON of a list of addresses; lists of topics carry none. */
  images: optional(text),
  /** 1 to 8, see `CONSULT_STATUS` of the pages. */
  status: ifGiven(number),
  statusDesc: optional(text),
  consultMode,
  /** The bounty in coins. */
  consultFee: ifGiven(number),
  studyField: optional(text),
  studyFieldDesc: optional(text),
  responseCount: optional(number),
  /** `DIRECT` for one chosen researcher. */
  consultType: optional(oneOf('DIRECT', 'OPEN')),
  targetNickname: optional(text),
  visibility: optional(oneOf('PUBLIC', 'PRIVATE')),
  askerNickname: optional(text),
  askerAvatarUrl: optional(text),
  /** How many reviews the asker has written. */
  askerFeedbackCount: optional(number),
  viewCount: optional(number),
  publishTime: optional(text),
  createTime: optional(text),
  expireTime: optional(text),
});

export type Recognition = 'APPROVED' | 'PARTIAL' | 'NOT_APPROVED';

/** What the asker thinks of a response; each dimension from 1 to 5. */
export type ConsultReview = Formed<typeof consultReview>;

const consultReview = record({
  dimAcademic: optional(number),
  dimDepth: optional(number),
  dimClarity: optional(number),
  dimCitation: optional(number),
  /** Joined by commas. */
  tags: optional(text),
  comment: optional(text),
});

const responseFields = {
  responseId: id,
  /** The response that this one replies to. */
  parentResponseId: optional(id),
  userId: optional(id, ''),
  nickname: optional(text),
  avatarUrl: optional(text),
  levelName: optional(text),
  content: words,
  createTime: words,
  /** The replies to a deleted response stay. */
  deleted: optional(flag),
  /** Only its author sees it. */
  pendingAudit: optional(flag),
  upvoteCount: optional(number),
  /** Coins. */
  tipTotal: ifGiven(number),
  /** 1 once the asker has judged it. */
  isCompleted: ifGiven(number),
  recognition: optional(oneOf<Recognition>('APPROVED', 'PARTIAL', 'NOT_APPROVED')),
  recognitionDesc: optional(text),
  review: optional(consultReview),
};
const responseAlone = record(responseFields);

export type ConsultResponse = Formed<typeof responseAlone> & { children?: ConsultResponse[] };

/** Every response has to fit, because they decide what becomes of the bounty. */
const responses: Form<ConsultResponse[] | undefined> = ifGiven(
  list((value) => consultResponse(value)),
);
const consultResponse: Form<ConsultResponse> = record({ ...responseFields, children: responses });

export type ConsultDetail = Formed<typeof consultDetail>;

export const consultDetail = record({
  consultation,
  /** The first answers, with their replies in `children`. */
  responses,
  isAsker: optional(flag),
  canRespond: optional(flag),
  /** False for a private topic in which the user takes no part. It comes without responses. */
  canViewResponses: optional(flag),
  askerNickname: optional(text),
  fateInfo: optional(fateInfo),
  /** Set if the topic has a saved board (`caseJson`) instead of a birth. */
  caseType: optional(text),
  caseJson: optional(text),
  caseTitle: optional(text),
});

/** One of the user's own responses, with its topic. */
export type MyResponse = Formed<typeof myResponse>;

export const myResponse = record({
  ...responseFields,
  responseId: optional(id, ''),
  responseNo: words,
  consultNo: key,
  consultTitle: optional(text),
  consultFee: ifGiven(number),
  consultMode,
  consultStatus: optional(number),
  consultStatusDesc: optional(text),
  studyFieldDesc: optional(text),
  responseCount: optional(number),
  /** Coins. */
  earnAmount: ifGiven(number),
});

export type TipRecord = Formed<typeof tipRecord>;

export const tipRecord = record({
  tipId: id,
  /** Coins. */
  amount: ifGiven(number),
  fromNickname: optional(text),
  fromAvatarUrl: optional(text),
  createTime: words,
});

export interface ConsultDraft {
  title: string;
  description: string;
  consultMode: 'PAID_CONSULT' | 'FREE_DISCUSSION';
  studyField: string;
  /** JSON of a list of addresses. */
  images?: string;
  consultFee?: number;
  consultType?: 'DIRECT' | 'OPEN';
  targetUserId?: number | string;
  visibility?: string;
  fateInfo?: FateInfo;
}

export interface ReviewRequest {
  consultNo: string;
  responseId: number | string;
  dimAcademic: number;
  dimDepth: number;
  dimClarity: number;
  dimCitation: number;
  /** Joined by commas. */
  tags?: string;
  comment?: string;
}

export interface ReportRequest {
  targetType: 'CONSULTATION' | 'RESPONSE' | 'USER';
  targetId: string;
  reasonType: string;
  reasonDetail?: string;
  involveMinor: boolean;
}
