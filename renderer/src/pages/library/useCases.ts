import { errMsg, type LiuYaoCaseBrief, type QimenCaseBrief } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { reportError } from '../../lib/reportError';
import { useArchiveChange } from '../../lib/useArchiveChange';

export interface Cases {
  liuyao: readonly LiuYaoCaseBrief[];
  qimen: readonly QimenCaseBrief[];
  /** Why one kind, or both, could not be read. */
  error: string;
}

export interface CasesAccess {
  /** Undefined until the first answer. */
  cases: Cases | undefined;
  reload: () => void;
  /** Shows at once what the store is told. */
  change: (edit: (now: Cases) => Cases) => void;
}

/** The latest cases of both kinds that match, read again when one of them changes. */
export function useCases(keyword: string, category: string | null): CasesAccess {
  const [cases, setCases] = useState<Cases>();
  const latest = useRef(0);

  const reload = () => {
    const load = ++latest.current;
    void readCases(keyword, category).then((answer) => {
      // An answer that was overtaken is dropped.
      if (load === latest.current) setCases(answer);
    });
  };
  const read = useEffectEvent(reload);
  useEffect(() => read(), [keyword, category]);
  useArchiveChange(['cases'], reload);

  return { cases, reload, change: (edit) => setCases((now) => now && edit(now)) };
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
  return { liuyao, qimen, error };
}
