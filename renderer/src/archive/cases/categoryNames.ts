import type { CaseCategoryCounts, CaseCategoryRow } from '@vondrel/bridge';
import { isSameName } from '@vondrel/bridge/chinese';

const CASE_CATEGORY_MAX_LENGTH = 32;

/** The name as it is stored. An empty text means 未分类, which is not a category. */
export const normalizeCaseCategoryName = (name: string): string => name.trim().replace(/\s+/g, ' ');

/** Returns the reason why a category cannot have this name, or an empty text. */
export function validateCaseCategoryName(name: string): string {
  const { length } = normalizeCaseCategoryName(name);
  if (length === 0) return '分类名不能为空（空名等于「未分类」，不能作为分类保存）';
  return length > CASE_CATEGORY_MAX_LENGTH
    ? `分类名最多 ${CASE_CATEGORY_MAX_LENGTH} 字（当前 ${length} 字）`
    : '';
}

export const caseCategoryLabel = (name: string): string => name.trim() || '未分类';

/** The category for tabs and cases, from a stored value. */
export const caseCategoryForEngine = (name: unknown): string =>
  typeof name === 'string' ? name.trim() : '';

/** The default category for new cases: 其他, which the user may have renamed. */
export const defaultCaseCategoryName = (rows: readonly CaseCategoryRow[]): string =>
  rows.find(isFallbackCaseCategory)?.name ?? '';

export const isFallbackCaseCategory = ({ fallback }: CaseCategoryRow): boolean => fallback === 1;

/** Tells whether a category other than `exceptId` has this name. */
export function caseCategoryNameTaken(
  rows: readonly CaseCategoryRow[],
  exceptId: number | null,
  name: string,
): boolean {
  return rows.some((row) => row.id !== exceptId && isSameName(row.name, name));
}

export interface CaseCategoryChip {
  /** The name to filter by: null for all cases, an empty text for those without a category. */
  value: string | null;
  label: string;
  /** Missing until the categories are loaded. */
  count?: number | undefined;
  row?: CaseCategoryRow;
}

/** The filters for a list of cases. The counts include both kinds. */
export function caseCategoryChips(
  rows: readonly CaseCategoryRow[],
  counts: CaseCategoryCounts,
): CaseCategoryChip[] {
  const chips: CaseCategoryChip[] = [
    {
      value: null,
      label: '全部案例',
      // There is always at least one category, so an empty list is not loaded yet.
      count: rows.length > 0 ? Object.values(counts).reduce((sum, one) => sum + one, 0) : undefined,
    },
    ...rows.map((row) => ({
      value: row.name,
      label: caseCategoryLabel(row.name),
      count: counts[row.name] ?? 0,
      row,
    })),
  ];
  const unfiled = counts[''] ?? 0;
  if (unfiled > 0) chips.push({ value: '', label: '未分类', count: unfiled });
  return chips;
}
