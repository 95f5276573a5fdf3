import { type ReactNode, useMemo } from 'react';
import { useApp } from '../../app';
import type { PersonInput } from '../../birth/types';
import { currentLunarYear } from '../../charts/personFacts';
import { buildChart } from '../../charts/ziwei/arrange';
import { boardMarksOf } from '../../charts/ziwei/board/boardMarks';
import { ChartPlate } from '../../charts/ziwei/board/ChartPlate';
import { CHAR_TYPE_MAP } from '../../charts/ziwei/plateStyle';
import { type ChartData, DEFAULT_LAYER } from '../../charts/ziwei/types';
import { useClock } from '../../lib/useClock';
import type { PanKind } from '../../settings/types';

interface NatalPlateProps {
  person: PersonInput | null | undefined;
  /** For when the birth is not known. */
  chart?: ChartData | null;
  panType: PanKind;
  compact: boolean;
  /** In place of a board that cannot be arranged. */
  none?: ReactNode;
}

/** The natal Zi Wei board of a person who is on no tab, by the rules of whoever looks at it. */
export function NatalPlate({ person, chart, panType, compact, none }: NatalPlateProps) {
  const settings = useApp((app) => app.settings);
  const miaoWang = useApp((app) => app.miaoWangMap);
  const fenxiang = useApp((app) => app.fenxiang);
  const year = useClock(currentLunarYear);
  const data = useMemo(() => {
    if (!person) return chart;
    try {
      return buildChart(person, CHAR_TYPE_MAP[panType], settings, miaoWang);
    } catch (error) {
      console.warn('[chart] 排盘失败:', error);
      return chart;
    }
    // The engine marks the decade of the present year, which may end under an open board.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [person, chart, panType, settings, miaoWang, year]);
  if (!data) return none;
  return (
    <ChartPlate
      className="canvas-area"
      data={data}
      layer={DEFAULT_LAYER}
      settings={settings}
      fenxiang={fenxiang}
      compact={compact}
      mingpanProps={boardMarksOf(settings, panType)}
    />
  );
}
