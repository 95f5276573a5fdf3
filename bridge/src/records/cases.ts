import type { StoredText } from './persons';

interface CaseBrief {
  id: number;
  uid: string;
  title: StoredText;
  question: StoredText;
  description: StoredText;
  /** Name of the category; empty when uncategorised. */
  category: StoredText;
  /** The moment asked about, as entered. */
  askTime: StoredText;
  feedback: StoredText;
  createTime: StoredText;
  updateTime: StoredText;
}

export interface LiuYaoCaseBrief extends CaseBrief {
  guaZhu: StoredText;
  method: StoredText;
  numberRaw: StoredText;
  yaoRaw: StoredText;
  yaoDetail: StoredText;
  benGua: StoredText;
  bianGua: StoredText;
  gong: StoredText;
}

export interface LiuYaoCaseRow extends LiuYaoCaseBrief {
  /** The whole chart as it was cast. */
  chartJson: StoredText;
}

export interface QimenCaseBrief extends CaseBrief {
  qzhu: StoredText;
  mode: StoredText;
  juMethod: StoredText;
  dun: StoredText;
  juNumber: number | null;
  yuan: StoredText;
  jieQi: StoredText;
  siZhu: StoredText;
  xunShou: StoredText;
}

export interface QimenCaseRow extends QimenCaseBrief {
  /** The whole board as it was cast. */
  chartJson: StoredText;
}

type CaseInput<Row> = Partial<Omit<Row, 'id' | 'createTime' | 'updateTime'>>;

/**
 * With the `uid` of a stored case it updates that case; fields without a value keep what is stored.
 */
export type LiuYaoCaseInput = CaseInput<LiuYaoCaseRow>;
export type QimenCaseInput = CaseInput<QimenCaseRow>;
