import type { ChartTab } from '../../../app';
import { shownPersonUid } from '../../../app/tabs/chartTabs';
import { momentOfChart } from '../../../birth/storedBirth';
import type { PersonInput } from '../../../birth/types';
import { personFateBits } from '../../../charts/personFacts';
import type { NotedChart } from './saveStudyNote';

/**
 * Identifies a chart in the keys of its notes: by uid for a saved person's own chart, else by the
 * whole birth on the board. Name and day alone may fit many charts.
 */
export function studyUid(tab: ChartTab): string {
  const { uid, name, person } = tab;
  return shownPersonUid(tab) ?? `${uid ?? name}_${birthKey(person)}`;
}

/** For example 199001110830_solar_male, and the longitude if true solar time is used. */
function birthKey(person: PersonInput): string {
  const { gender, dateType, isLeap, longitude } = person;
  const digits = momentOfChart(person).replace(/\D/g, '');
  const calendar = dateType === 'lunar' && isLeap ? 'leap' : dateType;
  return [digits, calendar, gender, longitude].filter((part) => part !== undefined).join('_');
}

export const notedChart = ({ uid, person }: ChartTab): NotedChart => ({
  personUid: uid,
  birth: `生辰：${personFateBits(person).fate}`,
});
