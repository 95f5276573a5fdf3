import { errMsg, type LiuYaoCaseBrief, type QimenCaseBrief } from '@vondrel/bridge';
import { writingsOf } from '../../lib/chinese/search';
import { reportError } from '../../lib/reportError';
import { useReloaded } from '../../ui/useLoaded';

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
  const [cases, reload, change] = useReloaded(
    () => readCases(keyword, category),
    ['cases'],
    JSON.stringify([keyword, category]),
  );
  return { cases, reload, change };
}

async function readCases(keyword: string, category: string | null): Promise<Cases> {
  let error = '';
  const failed = (failure: unknown) => {
    reportError('案例读取失败', failure);
    error = `读取案例失败：${errMsg(failure)}`;
    return [];
  };
  const found = async <Brief extends { uid: string }>(list: (word: string) => Promise<Brief[]>) => {
    const answers = await Promise.all(writingsOf(keyword).map((word) => list(word).catch(failed)));
    return [...new Map(answers.flat().map((row) => [row.uid, row])).values()];
  };
  const [liuyao, qimen] = await Promise.all([
    found((word) => desk.liuyao.listCases(word, category)),
    found((word) => desk.qimen.listCases(word, category)),
  ]);
  return { liuyao, qimen, isNarrowed: keyword !== '' || category !== null, error };
}
