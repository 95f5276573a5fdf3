import type { FateInfo } from '@vondrel/bridge';

/** Somebody whom everybody finds on the square. */
export interface SamplePerson {
  /** How topics name them. */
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
  /** What they did before the topics that stand here. */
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
  /** In coins; without it, it is a free discussion. */
  fee?: number;
  /** A chosen researcher. */
  target?: string;
  isPrivate?: boolean;
  /** Texts of SVGs. */
  pictures?: readonly string[];
  fate?: FateInfo;
  /** `chart` is what a saved case holds as `chartJson`. */
  case?: { type: 'LIUYAO' | 'QIMEN'; title: string; chart: object };
  responses?: readonly SampleResponse[];
  /** For the question itself. */
  tips?: readonly SampleTip[];
  /** When its asker ended it. */
  closedHoursAgo?: number;
}

export interface SampleResponse {
  by: string;
  text: string;
  hoursAgo: number;
  replies?: readonly SampleResponse[];
  likes?: readonly string[];
  tips?: readonly SampleTip[];
  /** Of a first answer in a paid topic. */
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
