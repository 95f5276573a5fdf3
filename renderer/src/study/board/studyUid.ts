import type { ChartTab } from '../../app';
import { shownPersonUid } from '../../app/tabs/chartTabs';
import { formatBornDate } from '../../birth/birthTime';
import type { PersonInput } from '../../birth/types';
import { personFateBits } from '../../charts/personFacts';
import type { NotedChart } from './saveStudyNote';

/**
 * Names a chart in the keys of its notes: a saved person's own chart by the person, any other by the
 * whole birth on the board. One name and one day may have many charts.
 */
export function studyUid(tab: ChartTab): string {
  const { uid, name, person } = tab;
  return shownPersonUid(tab) ?? `${uid ?? name}_${birthKey(person)}`;
}

/** 199001110830_solar_male, with the longitude where true solar time is used. */
function birthKey(person: PersonInput): string {
  const { gender, dateType, isLeap, longitude } = person;
  const digits = formatBornDate(person).replace(/\D/g, '');
  const calendar = dateType === 'lunar' && isLeap ? 'leap' : dateType;
  return [digits, calendar, gender, longitude].filter((part) => part !== undefined).join('_');
}

/** Such a chart is told apart in the note, too. */
export function notedChart(tab: ChartTab): NotedChart {
  const { fate } = personFateBits(tab.person);
  return { personUid: tab.uid, birth: shownPersonUid(tab) ? undefined : `生辰：${fate}` };
}
