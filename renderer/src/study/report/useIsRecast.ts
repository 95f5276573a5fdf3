import { useMemo } from 'react';
import { useApp } from '../../app';
import { keptPlateSettings } from '../../charts/plateSettings';
import { type CaseCtx, studyCaseSystem } from '../cases/caseCtx';
import { buildCasePayload } from '../cases/makeCase';
import { sentChartOf } from '../cases/sentChart';

export const RECAST_TEXT = '此后改过排盘规则，现在的盘和这份报告所说的不同';

/**
 * Whether today's rules give other charts than those of which a report speaks. Hexagrams and qimen
 * boards are stored as text with their report, so they stay the same.
 */
export function useIsRecast(parties: readonly CaseCtx[] = []): boolean {
  const settings = useApp((app) => keptPlateSettings(app.settings));
  return useMemo(
    () =>
      parties.some((party) => {
        const { person, reported } = party;
        if (!person || !reported) return false;
        const rules = { settings, miaoWangMap: {} };
        const today = buildCasePayload(person, studyCaseSystem(party), rules);
        return sentChartOf({ ...party, ...today }).board !== reported;
      }),
    [parties, settings],
  );
}
