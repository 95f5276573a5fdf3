export type CaseSystem = 'liuyao' | 'qimen';

export interface CaseCategoryRow {
  id: number;
  scope: string;
  name: string;
  sortOrder: number;
  builtin: number;
  /** 1 on the one category that cannot be deleted. */
  fallback: number;
}

/** Cases of both kinds by category name; the empty name counts the uncategorised ones. */
export type CaseCategoryCounts = Record<string, number>;
