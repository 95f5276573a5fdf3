import {
  CASES_LISTED,
  type CaseSystem,
  type LiuYaoCaseBrief,
  type QimenCaseBrief,
} from '@vondrel/bridge';

export const CASE_SYSTEM_TEXT: Readonly<Record<CaseSystem, string>> = {
  liuyao: '六爻',
  qimen: '奇门',
};

/** A saved case of either kind. */
export type CaseRow =
  | { system: 'liuyao'; brief: LiuYaoCaseBrief }
  | { system: 'qimen'; brief: QimenCaseBrief };

export type CaseType = CaseSystem | 'all';

/** The key of a case among those of both kinds. */
export const caseKey = ({ system, brief }: CaseRow): string => `${system}:${brief.uid}`;

/** Both kinds, or one of them, with the latest question first. */
export function mergeCaseRows(
  liuyao: readonly LiuYaoCaseBrief[],
  qimen: readonly QimenCaseBrief[],
  type: CaseType,
): CaseRow[] {
  const rows: CaseRow[] = [
    ...liuyao.map((brief) => ({ system: 'liuyao' as const, brief })),
    ...qimen.map((brief) => ({ system: 'qimen' as const, brief })),
  ];
  const time = ({ brief }: CaseRow) => brief.askTime ?? '';
  return rows
    .filter(({ system }) => type === 'all' || type === system)
    .sort((a, b) => (time(a) < time(b) ? 1 : time(a) > time(b) ? -1 : 0));
}

/** Older cases may be missing from a list that is as long as the store makes it. */
export const isCutOff = (cases: readonly unknown[]): boolean => cases.length >= CASES_LISTED;

/** The hexagrams, or the four pillars. */
export function caseDetail({ system, brief }: CaseRow): string {
  if (system === 'qimen') return brief.siZhu ?? '';
  return [brief.benGua, brief.bianGua].filter(Boolean).join(' → ');
}
