import { formatBornDate } from './birthTime';
import type { PersonInput } from './types';

type Birth = Omit<PersonInput, 'name' | 'gender'>;

/** The moment for which the chart is cast. If the hour is unknown, nobody was born then. */
export const momentOfChart = (birth: Birth): string =>
  formatBornDate({ ...birth, isHourUnknown: undefined });

/** False while the chart takes 12:00 for an unknown hour. The user may have stepped to another one. */
export const hasOwnHour = ({ isHourUnknown, hour, minute }: Birth): boolean =>
  !isHourUnknown || hour !== 12 || minute !== 0;

/**
 * The birth in the form of the archive. `birthOfRow` reads it back. Without `hasHour`, only the date
 * is stored.
 */
export function storedBirth(birth: Birth, hasHour = true) {
  const isLunar = birth.dateType === 'lunar';
  const moment = momentOfChart(birth);
  return {
    bornDate: hasHour ? moment : moment.slice(0, moment.indexOf(' ')),
    dateType: isLunar ? 'CN' : 'EN',
    monthType: isLunar && birth.isLeap ? 'RUN' : 'NORMAL',
  } as const;
}
