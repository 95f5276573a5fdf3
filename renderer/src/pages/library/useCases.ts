import { errMsg, type LiuYaoCaseBrief, type QimenCaseBrief } from '@vondrel/bridge';
import { reportError } from '../../lib/reportError';
import { useLoading } from '../../ui/useLoading';

export interface Cases {
  liuyao: readonly LiuYaoCaseBrief[];
  qimen: readonly QimenCaseBrief[];
  /** True if a keyword or a category may hide cases. */
  isNarrowed: boolean;
  /** Why one kind, or both, could not be read. */
  error: string;
}

export interface CasesAccess {
  /** Undefined until the first answer. */
  cases: Cases | undefined;
  reload: () => void;
  /** Optimistic update; the cases are read again after the store has changed. */
  change: (edit: (now: Cases) => Cases) => void;
}

/** The latest cases of both kinds that match, read again when one of them changes. */
export function useCases(keyword: string, category: string | null): CasesAccess {
  const { value, reload, change } = useLoading(
    () => readCases(keyword, category),
    [keyword, category],
    { subjects: ['cases'], keepsOld: true },
  );
  return { cases: value, reload, change };
}

async function readCases(keyword: string, category: string | null): Promise<Cases> {
  let error = '';
  const failed = (failure: unknown) => {
    reportError('案例读取失败', failure);
    error = `读取案例失败：${errMsg(failure)}`;
    return [];
  };
  const [liuyao, qimen] = await Promise.all([
    desk.liuyao.listCases(keyword, category).catch(failed),
    desk.qimen.listCases(keyword, category).catch(failed),
  ]);
  return { liuyao, qimen, isNarrowed: keyword !== '' || category !== null, error };
}
