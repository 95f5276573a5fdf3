import type { PanType } from '@vondrel/bridge';
import { type ReactNode, useMemo } from 'react';
import { useApp } from '../../app';
import type { PersonInput } from '../../birth/types';
import { currentLunarYear } from '../../charts/personFacts';
import { buildChart } from '../../charts/ziwei/arrange';
import { ChartPlate } from '../../charts/ziwei/board/ChartPlate';
import { CHAR_TYPE_MAP } from '../../charts/ziwei/plateStyle';
import { type ChartData, DEFAULT_LAYER } from '../../charts/ziwei/types';
import { useClock } from '../../lib/useClock';

interface NatalPlateProps {
  person: PersonInput | null | undefined;
  /** Used if the birth is unknown. */
  chart?: ChartData | null;
  panType: PanType;
  compact: boolean;
  /** Shown if there is no chart. */
  none?: ReactNode;
}

/** The natal Zi Wei board of a person without a tab. It uses this user's settings. */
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
    // `year` is a dependency, because the engine marks the current 大限, which may end while the
    // board is open.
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
    />
  );
}
