import { useMemo } from 'react';
import { useApp } from '../../app';
import { useWindowValue } from '../../lib/useWindowValue';
import { type CaseCtx, caseHasChart, studyCaseSystem } from '../../study/cases/caseCtx';
import { caseOfPerson } from '../../study/cases/makeCase';
import { isPersonSystem } from '../../study/studySystem';
import { useLoading } from '../../ui/useLoading';

const ANCHORS = new Map<string, CaseCtx>();

/**
 * 甲方 of a reopened report. It is used instead of the board as long as the archive has the person.
 * A new report uses the birth that is stored now, but a stepped hour stays as it was.
 */
export function useAnchor(
  key: string,
): [CaseCtx | null, (first: CaseCtx | null | undefined) => void] {
  const [first, setFirst] = useWindowValue(ANCHORS, key);
  const settings = useApp((app) => app.settings);
  const miaoWangMap = useApp((app) => app.miaoWangMap);
  const uid = first?.uid ?? '';
  const { value: row } = useLoading(async () => (uid ? desk.db.getPerson(uid) : undefined), [uid], {
    subjects: ['persons'],
  });
  const anchor = useMemo(() => {
    if (!first || !row) return null;
    const system = studyCaseSystem(first);
    if (!isPersonSystem(system)) return null;
    const party = first.isStepped ? first : caseOfPerson(row, system, { settings, miaoWangMap });
    return caseHasChart(party) ? party : null;
  }, [first, row, settings, miaoWangMap]);
  return [anchor, (next) => setFirst(next ?? undefined)];
}
