import type { FateInfo } from '@vondrel/bridge';

/** A sample user of the square. */
export interface SamplePerson {
  /** The name by which sample topics refer to this person. */
  key: string;
  phone: string;
  nickname: string;
  /** The text of a square SVG. */
  avatar: string;
  joinedDaysAgo: number;
  researcher?: SampleResearcher;
}

interface SampleResearcher {
  level: 'L1' | 'L2' | 'L3' | 'L4';
  certNo: string;
  certifiedDaysAgo: number;
  studyFields: readonly string[];
  abilityTags: readonly string[];
  /** Answers from before the sample topics. */
  earlier: { responses: number; approvalRate: number };
}

/** All times count back from the first start of the service. */
export interface SampleTopic {
  asker: string;
  title: string;
  text: string;
  field: 'ZIWEI' | 'BAZI' | 'OTHER';
  /** When it was published. A paid one is open for seven days and then expires by itself. */
  hoursAgo: number;
  views: number;
  /** In coins. Without a fee the topic is a free discussion. */
  fee?: number;
  /** The key of the researcher whom the asker has chosen. */
  target?: string;
  isPrivate?: boolean;
  /** Each is the text of an SVG. */
  pictures?: readonly string[];
  fate?: FateInfo;
  /** `chart` is what a saved case holds as `chartJson`. */
  case?: { type: 'LIUYAO' | 'QIMEN'; title: string; chart: object };
  responses?: readonly SampleResponse[];
  /** Tips for the asker. */
  tips?: readonly SampleTip[];
  /** When the asker ended the topic. */
  closedHoursAgo?: number;
}

export interface SampleResponse {
  by: string;
  text: string;
  hoursAgo: number;
  replies?: readonly SampleResponse[];
  likes?: readonly string[];
  tips?: readonly SampleTip[];
  /** Only for direct answers to a topic. */
  recognition?: 'APPROVED' | 'PARTIAL' | 'NOT_APPROVED';
  review?: SampleReview;
  isDeleted?: boolean;
  /** Only its author sees it. */
  isInAudit?: boolean;
}

export interface SampleReview {
  /** 学术价值, 解析深度, 表述清晰度, 经典引用准确性: 1 to 5 each. */
  scores: readonly [number, number, number, number];
  tags?: readonly string[];
  comment?: string;
}

export interface SampleTip {
  from: string;
  coins: number;
}
