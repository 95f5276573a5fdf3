import { Solar } from '@vondrel/engine';
import { birthText, datesOf, dayOf, hasHour, momentOf } from './fateDates';
import type { StoredBirth } from './fateDates';

/*
 * The service has no form for an unknown hour, so it is sent as 00:00. The eight characters tell it
 * apart: a birth at 00:00 is always sent with them, and one without an hour never.
 */

const isMidnight = (bornDate: string) => birthText(bornDate).endsWith(' 00:00');

/**
 * Builds before 1.0.0 took the hour from true solar time, which in China can be more than three
 * hours before the clock and one after it. For an unknown hour they stored the pillar of noon.
 */
const isOfMidnight = (eightChar: string) => /^.{7}[戌亥子丑]$/.test(eightChar);

/** What is sent for a person with these eight characters, or with none. */
export function eightCharToSend(birth: StoredBirth, stored: string): string {
  const { bornDate } = birth;
  if (!bornDate || !hasHour(bornDate)) return '';
  return isMidnight(bornDate) && !isOfMidnight(stored) ? computed(birth) : stored;
}

function computed(birth: StoredBirth): string {
  const { solarDate, lunarDate } = datesOf(birth);
  // The calendar doesn't know the date.
  if (!solarDate || !lunarDate) return '';
  return new Solar(...momentOf(solarDate)).getLunar().getEightChar().getPillars().join('');
}

/** The birth of a person in the account, in the archive's format. */
export const receivedBirth = (sent: string, eightChar: string): string =>
  isMidnight(sent) && !isOfMidnight(eightChar) ? dayOf(birthText(sent)) : sent;
