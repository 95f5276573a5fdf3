import type { PanType } from '@vondrel/bridge';
import { useEffect, useMemo, useState } from 'react';
import { type ChartTab, useApp } from '../../app';
import { applyChartLayer, buildChart } from '../../charts/ziwei/arrange';
import { arrangementSig, keptPlateSettings } from '../../charts/plateSettings';
import { currentLunarYear } from '../../charts/personFacts';
import { CHAR_TYPE_MAP } from '../../charts/ziwei/plateStyle';
import { type ChartData, DEFAULT_LAYER, type LayerState } from '../../charts/ziwei/types';
import { reportError } from '../../lib/reportError';
import { useClock } from '../../lib/useClock';
import { withOwnDecade } from './layers/ownDecade';

/** A tab's natal chart, and the same person's chart in the time layer that the user chose. */
export interface ZiweiChart {
  birth: ChartData;
  shown: ChartData;
  layer: LayerState;
  setLayer: (layer: LayerState) => void;
}

/** A chosen layer, with the tab, the style and the rules for which it was chosen. */
interface Held {
  id: string;
  panType: PanType;
  rules: string;
  layer: LayerState;
}

/** Kept outside the component, so that the board looks the same after a visit to the settings. */
let lastHeld: Held | undefined;

/** Null if the calendar has no such birth date, and for a tab of 八字. */
export function useZiweiChart({ id, person, shushu }: ChartTab): ZiweiChart | null {
  const panType = useApp((app) => app.panType);
  const settings = useApp((app) => keptPlateSettings(app.settings));
  const miaoWang = useApp((app) => app.miaoWangMap);

  // A change of tab, style or arrangement goes back to the natal layer.
  const rules = arrangementSig(settings);
  const [held, setHeld] = useState(lastHeld ?? { id, panType, rules, layer: DEFAULT_LAYER });
  useEffect(() => {
    lastHeld = held;
  }, [held]);
  const isHeld = held.id === id && held.panType === panType && held.rules === rules;
  if (!isHeld) setHeld({ id, panType, rules, layer: DEFAULT_LAYER });

  // Calculated while rendering, so that no frame shows one person's board under another's name. It
  // takes a fraction of a millisecond, and a second run would give the same chart.
  const isZiwei = shushu === 'ziwei';
  const year = useClock(currentLunarYear);
  const [birth, error] = useMemo(() => {
    if (!isZiwei) return [null, null];
    try {
      return [buildChart(person, CHAR_TYPE_MAP[panType], settings, miaoWang), null];
    } catch (thrown) {
      return [null, thrown];
    }
    // The engine marks the decade of the present year, which may end under an open chart.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [isZiwei, person, panType, settings, miaoWang, year]);
  useEffect(() => {
    if (error) reportError('命盘无法排出', error);
  }, [error]);

  const chosen = isHeld ? held.layer : DEFAULT_LAYER;
  const layer = useMemo(() => (birth ? withOwnDecade(birth, chosen) : chosen), [birth, chosen]);
  const shown = useMemo(
    () => birth && applyChartLayer(birth, layer, miaoWang),
    [birth, layer, miaoWang],
  );
  if (!birth || !shown) return null;
  return { birth, shown, layer, setLayer: (next) => setHeld({ ...held, layer: next }) };
}
