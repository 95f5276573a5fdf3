import { present } from '@vondrel/engine';
import { formatBornDate } from '../birth/birthTime';
import { momentOfChart } from '../birth/storedBirth';
import { clockInput } from '../birth/birthInput';
import { genderText } from '../birth/personInput';
import type { PersonInput } from '../birth/types';

interface BirthTexts {
  /** The date in the calendar in which the user entered it. */
  entered: string;
  /** The date in the other calendar; null if that has no such date. */
  other: string | null;
}

/**
 * The birth in both calendars, by the clock. A Zi Wei board may count by true solar time or begin the
 * next day at 23:00, and says so itself.
 */
export function birthTexts(person: PersonInput): BirthTexts {
  const { entered, other } = withHour(person);
  const known = (text: string) => (person.isHourUnknown ? text.replace(HOUR, '') : text);
  return { entered: known(entered), other: other && known(other) };
}

/** In digits or as 辰时. */
const HOUR = / \d\d:\d\d$|.时$/;

function withHour(person: PersonInput): BirthTexts {
  const isLunar = person.dateType === 'lunar';
  const digits = momentOfChart(person);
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

/** Sex and birth, as the head of the page shows them: 女 · 1990-05-20 08:30 · 农历 … */
export function birthDetails(person: PersonInput): string {
  const { entered, other } = birthTexts(person);
  const unknown = person.isHourUnknown && `时辰不详，暂按 ${momentOfChart(person).slice(-5)} 排盘`;
  return [genderText(person), entered, other, unknown].filter(Boolean).join(' · ');
}
