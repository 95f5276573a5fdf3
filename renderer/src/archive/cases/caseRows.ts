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

/** A key that is unique among cases of both kinds. */
export const caseKey = ({ system, brief }: CaseRow): string => `${system}:${brief.uid}`;

/** Cases of one or both kinds, with the latest question first. */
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

/** True if the list has reached its maximum length, so older cases may be missing. */
export const isCutOff = (cases: readonly unknown[]): boolean => cases.length >= CASES_LISTED;

/** The hexagrams, or the four pillars. */
export function caseDetail({ system, brief }: CaseRow): string {
  if (system === 'qimen') return brief.siZhu ?? '';
  return [brief.benGua, brief.bianGua].filter(Boolean).join(' → ');
}
