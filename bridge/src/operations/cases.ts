import { request } from '../declare';
import type {
  LiuYaoCaseBrief,
  LiuYaoCaseInput,
  LiuYaoCaseRow,
  QimenCaseBrief,
  QimenCaseInput,
  QimenCaseRow,
} from '../records/cases';
import type { Maybe } from '../results';

/** A list without a limit of its own ends after so many, the latest first. */
export const CASES_LISTED = 300;

export const liuyao = {
  /** Without a category every case; the empty text asks for the uncategorised ones. */
  listCases: request<
    [keyword?: string | null, category?: string | null, limit?: number],
    LiuYaoCaseBrief[]
  >(),
  getCase: request<[uid: string], Maybe<LiuYaoCaseRow>>(),
  saveCase: request<[input: LiuYaoCaseInput], LiuYaoCaseRow>(),
  deleteCase: request<[uid: string], void>(),
  updateFeedback: request<[uid: string, feedback: string], void>(),
  setCaseCategory: request<[uid: string, name: string], void>(),
};

export const qimen = {
  listCases: request<
    [keyword?: string | null, category?: string | null, limit?: number],
    QimenCaseBrief[]
  >(),
  getCase: request<[uid: string], Maybe<QimenCaseRow>>(),
  saveCase: request<[input: QimenCaseInput], QimenCaseRow>(),
  deleteCase: request<[uid: string], void>(),
  updateFeedback: request<[uid: string, feedback: string], void>(),
  setCaseCategory: request<[uid: string, name: string], void>(),
};
