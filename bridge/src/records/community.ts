/** The birth data of a topic, as the service gets them. */
export interface FateInfo {
  fateName: string;
  gender: number;
  /** 1 lunar, 0 solar. */
  dateType: number;
  leapMonth: number;
  solarDate: string;
  lunarDate: string;
  eightChar: string;
  remark: string;
  /**
   * The person's birth as it is stored. The main process makes both dates from these three fields,
   * and does not send the fields to the service.
   */
  _bornDate?: string;
  _dateType?: string;
  _monthType?: string;
}

/** A topic. The service leaves out some fields, depending on the request and on the user. */
export interface Consultation {
  consultNo: string;
  title: string;
  description?: string;
  /** JSON of a list of addresses; lists of topics carry none. */
  images?: string;
  /** 1 to 8, see `CONSULT_STATUS` of the pages. */
  status: number;
  statusDesc?: string;
  consultMode?: 'PAID_CONSULT' | 'FREE_DISCUSSION';
  /** The bounty in coins. */
  consultFee?: number;
  studyField?: string;
  studyFieldDesc?: string;
  responseCount?: number;
  /** `DIRECT` for one chosen researcher. */
  consultType?: 'DIRECT' | 'OPEN';
  targetNickname?: string;
  visibility?: 'PUBLIC' | 'PRIVATE';
  askerNickname?: string;
  askerAvatarUrl?: string;
  /** How many reviews the asker has written. */
  askerFeedbackCount?: number;
  viewCount?: number;
  publishTime?: string;
  createTime?: string;
  expireTime?: string;
}

export type Recognition = 'APPROVED' | 'PARTIAL' | 'NOT_APPROVED';

/** What the asker thinks of a response; each dimension from 1 to 5. */
export interface ConsultReview {
  dimAcademic?: number;
  dimDepth?: number;
  dimClarity?: number;
  dimCitation?: number;
  /** Joined by commas. */
  tags?: string;
  comment?: string;
}

export interface ConsultResponse {
  responseId: number | string;
  /** The response that this one replies to. */
  parentResponseId?: number | string | null;
  userId: number | string;
  nickname?: string;
  avatarUrl?: string;
  levelName?: string;
  content: string;
  createTime: string;
  /** The replies to a deleted response stay. */
  deleted?: boolean;
  /** Only its author sees it. */
  pendingAudit?: boolean;
  upvoteCount?: number;
  /** Coins. */
  tipTotal?: number;
  /** 1 once the asker has judged it. */
  isCompleted?: number;
  recognition?: Recognition | null;
  recognitionDesc?: string;
  review?: ConsultReview | null;
  children?: ConsultResponse[];
}

export interface ConsultDetail {
  consultation: Consultation;
  /** The first answers, with their replies in `children`. */
  responses?: ConsultResponse[];
  isAsker?: boolean;
  canRespond?: boolean;
  /** False for a private topic in which the user takes no part. */
  canViewResponses?: boolean;
  askerNickname?: string;
  fateInfo?: FateInfo | null;
  /** Set if the topic has a saved board (`caseJson`) instead of a birth. */
  caseType?: string;
  caseJson?: string;
  caseTitle?: string;
}

/** One of the user's own responses, with its topic. */
export interface MyResponse extends ConsultResponse {
  responseNo: string;
  consultNo: string;
  consultTitle?: string;
  consultFee?: number;
  consultMode?: Consultation['consultMode'];
  consultStatus?: number;
  consultStatusDesc?: string;
  studyFieldDesc?: string;
  responseCount?: number;
  /** Coins. */
  earnAmount?: number;
}

export interface TipRecord {
  tipId: number | string;
  amount?: number;
  fromNickname?: string;
  fromAvatarUrl?: string;
  createTime: string;
}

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
