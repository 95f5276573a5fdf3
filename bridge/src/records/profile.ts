/** One page of a list and the number of rows that the service has. */
export interface PageOf<Row> {
  list: Row[];
  total: number;
}

/** The public profile of a researcher on the square; each part may be missing. */
export interface ResearcherProfile {
  userId?: number | string;
  nickname?: string;
  avatarUrl?: string;
  /** Position in the ranking, starting at 1. */
  rank?: number;
  /** When they joined, as a date. */
  joinDate?: string;
  /** L1 to L4. */
  levelCode?: string;
  /** Short level for a badge. */
  levelDisplay?: string;
  levelName?: string;
  responseCount?: number;
  /** Per cent. */
  approvalRate?: number;
  /** Coins. */
  totalTip?: number;
  certNo?: string;
  certDate?: string;
  /** Codes joined by commas. */
  studyFields?: string;
  /** Words joined by commas. */
  abilityTags?: string;
}

/** Earnings that can be settled, in coins, with the rules for it. */
export interface SettleBalance {
  /** From topics. */
  settleBalance?: number;
  /** From tips. */
  tipBalance?: number;
  minSettleAmount?: number;
  maxSettleAmount?: number;
  /** These two are fractions. */
  taxRate?: number;
  serviceFeeRate?: number;
  approxYuan?: number;
}

export interface SettleRecord {
  settleNo: string;
  /** Coins; the other amounts are yuan. */
  applyAmount: number;
  /** 0 waiting, 1 approved, 2 paid, 3 rejected. */
  status: number;
  settleAmount: number;
  taxAmount: number;
  serviceFeeAmount: number;
  actualAmount: number;
  applyTime: string;
  reviewComment?: string;
}

export interface AlipayBinding {
  alipayAccount?: string;
  realName?: string;
  /** 1 if the account is verified. */
  isVerified?: number;
}
