import { errMsg, type LiuYaoCaseBrief } from '@vondrel/bridge';
import { useReloaded } from '../../../ui/useLoaded';

interface SavedCases {
  rows: readonly LiuYaoCaseBrief[];
  error?: string;
}

/** The latest cases of a category, null for all; undefined until the first answer. */
export function useCases(category: string | null): [SavedCases | undefined, reload: () => void] {
  const loadCases = (): Promise<SavedCases> =>
    desk.liuyao.listCases(null, category).then(
      (rows) => ({ rows }),
      (error: unknown) => ({ rows: [], error: `读取案例失败：${errMsg(error)}` }),
    );
  const [cases, reload] = useReloaded(loadCases, ['cases'], JSON.stringify(category));
  return [cases, reload];
}
