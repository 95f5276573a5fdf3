import { errMsg, type LiuYaoCaseBrief } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useArchiveChange } from '../../../lib/useArchiveChange';

interface SavedCases {
  rows: readonly LiuYaoCaseBrief[];
  error?: string;
}

/** The latest cases of a category, null for all; undefined until the first answer. */
export function useCases(category: string | null): [SavedCases | undefined, reload: () => void] {
  const [cases, setCases] = useState<SavedCases>();
  const latest = useRef(0);
  const reload = () => {
    const run = ++latest.current;
    void readCases(category).then((answer) => {
      // An answer that was overtaken is dropped.
      if (run === latest.current) setCases(answer);
    });
  };
  const read = useEffectEvent(reload);
  useEffect(() => read(), [category]);
  useArchiveChange(['cases'], reload);
  return [cases, reload];
}

const readCases = (category: string | null): Promise<SavedCases> =>
  desk.liuyao.listCases(null, category).then(
    (rows) => ({ rows }),
    (error: unknown) => ({ rows: [], error: `读取案例失败：${errMsg(error)}` }),
  );
