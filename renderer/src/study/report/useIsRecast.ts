import { useMemo } from 'react';
import { useApp } from '../../app';
import { keptPlateSettings } from '../../charts/plateSettings';
import { type CaseCtx, studyCaseSystem } from '../cases/caseCtx';
import { buildCasePayload } from '../cases/makeCase';
import { sentChartOf } from '../cases/sentChart';

export const RECAST_TEXT = '此后改过排盘规则，现在的盘和这份报告所说的不同';

/**
 * Whether today's rules give other charts than those of which a report speaks. Hexagrams and qimen
 * boards are stored as text with their report, so they stay the same. Only `shown`, the board beside
 * the report, may be a qimen board of the same time by other rules.
 */
export function useIsRecast(
  parties: readonly CaseCtx[] = [],
  shown: CaseCtx | null = null,
): boolean {
  const settings = useApp((app) => keptPlateSettings(app.settings));
  return useMemo(
    () =>
      parties.some((party) => {
        const { person, reported, bornDate } = party;
        if (!reported) return false;
        if (!person) {
          const isOfSameTime = shown?.qimenMarks && shown.bornDate === bornDate;
          return isOfSameTime && sentChartOf(shown).board !== reported;
        }
        const rules = { settings, miaoWangMap: {} };
        const today = buildCasePayload(person, studyCaseSystem(party), rules);
        return sentChartOf({ ...party, ...today }).board !== reported;
      }),
    [parties, shown, settings],
  );
}
