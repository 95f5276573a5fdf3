import { formatBornDate } from './birthTime';
import type { PersonInput } from './types';

/**
 * The birth in the form of the archive. `birthOfRow` reads it back. Without `hasHour`, only the date
 * is stored.
 */
export function storedBirth(birth: Omit<PersonInput, 'name' | 'gender'>, hasHour = true) {
  const isLunar = birth.dateType === 'lunar';
  const moment = formatBornDate(birth);
  return {
    bornDate: hasHour ? moment : moment.slice(0, moment.indexOf(' ')),
    dateType: isLunar ? 'CN' : 'EN',
    monthType: isLunar && birth.isLeap ? 'RUN' : 'NORMAL',
  } as const;
}
