import { Lunar, Solar } from '@vondrel/engine';
import type { BirthValue } from './birthTime';

/**
 * The moment that a form gives, in the solar calendar. Undefined if the day has no such hour or
 * minute. It is no `Date`, which lacks the hours that summer time has skipped here.
 */
export function toSolar(value: BirthValue): Solar | undefined {
  const { dateType, isLeap, month, hour, minute } = value;
  const date =
    dateType === 'lunar' ? new Lunar(value.year, isLeap ? -month : month, value.day).solar : value;
  try {
    return new Solar(date.year, date.month, date.day, hour, minute);
  } catch {
    return undefined;
  }
}
