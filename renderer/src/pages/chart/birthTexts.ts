import { present } from '@vondrel/engine';
import { formatBornDate } from '../../birth/birthTime';
import { clockInput } from '../../birth/birthInput';
import type { PersonInput } from '../../birth/types';

interface BirthTexts {
  /** The date in the calendar in which the user entered it. */
  entered: string;
  /** The date in the other calendar; null if that has no such date. */
  other: string | null;
}

export function birthTexts(person: PersonInput): BirthTexts {
  const isLunar = person.dateType === 'lunar';
  const digits = formatBornDate(person);
  try {
    const { solar, lunar } = clockInput(person);
    const lunarText = `农历 ${present(lunar).toString()}`;
    return isLunar
      ? { entered: lunarText, other: `公历 ${formatBornDate(present(solar))}` }
      : { entered: digits, other: lunarText };
  } catch {
    return { entered: isLunar ? `农历 ${digits}` : digits, other: null };
  }
}
