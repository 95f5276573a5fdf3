import {
  type Form,
  type Formed,
  id,
  ifGiven,
  key,
  number,
  optional,
  record,
  text,
  words,
} from '../forms';

/** One page of a list and the number of rows that the service has, if it tells. */
export interface PageOf<Row> {
  list: Row[];
  total?: number;
}

/** `pageOf(rows(topic))` */
export const pageOf = <Row>(list: Form<Row[]>): Form<PageOf<Row>> =>
  record({ list, total: ifGiven(number) });

/** The public profile of a researcher on the square; each part may be missing. */
export type ResearcherProfile = Formed<typeof researcherProfile>;

export const researcherProfile = record({
  userId: optional(id),
  nickname: optional(text),
  avatarUrl: optional(text),
  /** Position in the ranking, starting at 1. */
  rank: optional(number),
  /** When they joined, as a date. */
  joinDate: optional(text),
  /** L1 to L4. */
  levelCode: optional(text),
  /** Short level for a badge. */
  levelDisplay: optional(text),
  levelName: optional(text),
  responseCount: ifGiven(number),
  /** Per cent. */
  approvalRate: ifGiven(number),
  /** Coins. */
  totalTip: ifGiven(number),
  certNo: optional(text),
  certDate: optional(text),
  /** Codes joined by commas. */
  studyFields: optional(text),
  /** Words joined by commas. */
  abilityTags: optional(text),
});

/** Earnings that can be settled, in coins, with the rules for it. */
export type SettleBalance = Formed<typeof settleBalance>;

export const settleBalance = record({
  /** From topics. */
  settleBalance: ifGiven(number),
  /** From tips. */
  tipBalance: ifGiven(number),
  minSettleAmount: ifGiven(number),
  maxSettleAmount: ifGiven(number),
  /** These two are fractions. */
  taxRate: ifGiven(number),
  serviceFeeRate: ifGiven(number),
  approxYuan: ifGiven(number),
});

export type SettleRecord = Formed<typeof settleRecord>;

export const settleRecord = record({
  settleNo: key,
  /** Coins; the other amounts are yuan. */
  applyAmount: ifGiven(number),
  /** 0 waiting, 1 approved, 2 paid, 3 rejected. */
  status: ifGiven(number),
  settleAmount: ifGiven(number, 0),
  taxAmount: ifGiven(number, 0),
  serviceFeeAmount: ifGiven(number, 0),
  actualAmount: ifGiven(number, 0),
  applyTime: words,
  reviewComment: optional(text),
});

export type AlipayBinding = Formed<typeof alipayBinding>;

export const alipayBinding = record({
  alipayAccount: ifGiven(text),
  realName: ifGiven(text),
  /** 1 if the account is verified. */
  isVerified: optional(number),
});
