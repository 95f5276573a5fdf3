import type { ChartTab } from '../../app';
import { shownPersonUid } from '../../app/tabs/chartTabs';
import { hasOwnHour, storedBirth } from '../../birth/storedBirth';
import { buildBaziCase } from '../../charts/bazi/baziCase';
import type { ChartData } from '../../charts/ziwei/types';
import type { PlateSettings } from '../../settings/types';
import type { CaseCtx } from './caseCtx';

/** Makes a case from an open tab. Null if there is no chart for its birth. */
export function caseOfTab(
  tab: ChartTab,
  chart: ChartData | undefined,
  settings: PlateSettings,
): CaseCtx | null {
  const { uid, name, person, shushu } = tab;
  const head: CaseCtx = {
    uid,
    name,
    gender: person.gender,
    bornDate: storedBirth(person, hasOwnHour(person)).bornDate,
    person,
    ...(uid && !shownPersonUid(tab) && { isStepped: true }),
  };
  if (shushu === 'ziwei') return chart ? { ...head, system: 'ziwei', chart } : null;
  const bazi = buildBaziCase(person, settings);
  return bazi && { ...head, system: 'bazi', baziFacts: bazi.facts, baziText: bazi.pillarsText };
}
