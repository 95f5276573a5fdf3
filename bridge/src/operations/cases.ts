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

/** The default limit of the lists, which begin with the latest case. */
export const CASES_LISTED = 300;

export const liuyao = {
  /** Lists all cases without a `category`, and the uncategorised ones if it is an empty text. */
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
