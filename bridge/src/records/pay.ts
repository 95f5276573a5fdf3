export interface CreditBalance {
  /** Coins. */
  balance: number;
  yuanValue: number;
}

export interface CreditSummary {
  /** Coins, since the beginning. */
  totalEarned?: number;
}

export interface CreditTransaction {
  transNo: string;
  transType: string;
  /** Coins; above 0 is income. */
  amount: number;
  balanceAfter: number;
  remark?: string;
  createTime: string;
}

/** Some lists of the service have their rows in `records` instead of `list`. */
export interface RecordsOf<Row> {
  records: Row[];
  total: number;
}

/** What a transfer of earnings did, in coins. */
export interface TransferResult {
  transferredAmount?: number;
  taxAmount?: number;
  serviceFeeAmount?: number;
  /** Coin balance afterwards. */
  balance?: number;
  /** Earnings left, from topics and from tips. */
  settleBalance?: number;
  tipBalance?: number;
}
