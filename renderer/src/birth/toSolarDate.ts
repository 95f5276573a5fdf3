import { Lunar } from '@vondrel/engine';
import { type BirthValue, toDate } from './birthTime';

/** The moment that a form gives, in local time and the solar calendar. */
export function toSolarDate(value: BirthValue): Date {
  if (value.dateType !== 'lunar') return toDate(value);
  const month = value.isLeap ? -value.month : value.month;
  const { solar } = new Lunar(value.year, month, value.day);
  return toDate({ ...value, year: solar.year, month: solar.month, day: solar.day });
}
