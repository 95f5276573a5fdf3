import type { CaseCategoryCounts, CaseCategoryRow } from '@vondrel/bridge';

const CASE_CATEGORY_MAX_LENGTH = 32;

/** A name as it is kept; the empty text stands for 未分类, which is no category of its own. */
export const normalizeCaseCategoryName = (name: string): string => name.trim().replace(/\s+/g, ' ');

/** Why a category cannot have this name; empty when it can. */
export function validateCaseCategoryName(name: string): string {
  const { length } = normalizeCaseCategoryName(name);
  if (length === 0) return '分类名不能为空（空名等于「未分类」，不能作为分类保存）';
  return length > CASE_CATEGORY_MAX_LENGTH
    ? `分类名最多 ${CASE_CATEGORY_MAX_LENGTH} 字（当前 ${length} 字）`
    : '';
}

export const caseCategoryLabel = (name: string): string => name.trim() || '未分类';

/** The category as tabs and cases carry it, from a stored value. */
export const caseCategoryForEngine = (name: unknown): string =>
  typeof name === 'string' ? name.trim() : '';

/** The category of a case that nobody has filed: 其他, whatever its name is now. */
export const defaultCaseCategoryName = (rows: readonly CaseCategoryRow[]): string =>
  rows.find(isFallbackCaseCategory)?.name ?? '';

export const isFallbackCaseCategory = ({ fallback }: CaseCategoryRow): boolean => fallback === 1;

/** Whether another category than `exceptId` has this name; the case of letters makes no difference. */
export function caseCategoryNameTaken(
  rows: readonly CaseCategoryRow[],
  exceptId: number | null,
  name: string,
): boolean {
  const wanted = name.toLowerCase();
  return rows.some((row) => row.id !== exceptId && row.name.toLowerCase() === wanted);
}

export interface CaseCategoryChip {
  /** The name to filter by; null for every case, the empty text for those without a category. */
  value: string | null;
  label: string;
  /** Missing until the categories are read. */
  count?: number | undefined;
  row?: CaseCategoryRow;
}

/** What a list of cases can be narrowed to. Cases of both kinds are counted. */
export function caseCategoryChips(
  rows: readonly CaseCategoryRow[],
  counts: CaseCategoryCounts,
): CaseCategoryChip[] {
  const chips: CaseCategoryChip[] = [
    {
      value: null,
      label: '全部案例',
      // One category always stays.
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
