import {
  type Form,
  type Formed,
  ifGiven,
  key,
  number,
  optional,
  record,
  text,
  words,
} from '../forms';

export type CreditBalance = Formed<typeof creditBalance>;

export const creditBalance = record({
  /** Coins. */
  balance: number,
  yuanValue: optional(number),
});

export type CreditSummary = Formed<typeof creditSummary>;

export const creditSummary = record({
  /** Coins, since the beginning. */
  totalEarned: ifGiven(number),
});

export type CreditTransaction = Formed<typeof creditTransaction>;

export const creditTransaction = record({
  transNo: key,
  transType: words,
  /** Coins; above 0 is income. */
  amount: ifGiven(number),
  balanceAfter: optional(number),
  remark: optional(text),
  createTime: words,
});

/** Some lists of the service have their rows in `records` instead of `list`. */
export interface RecordsOf<Row> {
  records: Row[];
  total?: number;
}

export const recordsOf = <Row>(records: Form<Row[]>): Form<RecordsOf<Row>> =>
  record({ records, total: ifGiven(number) });

/** What a transfer of earnings did, in coins. */
export type TransferResult = Formed<typeof transferResult>;

/** The transfer is done even if some figure is missing. */
export const transferResult = record({
  transferredAmount: optional(number),
  taxAmount: optional(number),
  serviceFeeAmount: optional(number),
  /** Coin balance afterwards. */
  balance: optional(number),
  /** Earnings left, from topics and from tips. */
  settleBalance: optional(number),
  tipBalance: optional(number),
});
