import { GenderEnum, InputInfo, LocalDateUtil } from '@vondrel/engine';
import { solarDayCount } from './birthTime';
import type { PersonInput } from './types';

/** The birth by the clock, with its solar and lunar dates. A date that does not exist throws. */
export function clockInput(person: PersonInput): InputInfo {
  const { year, month, day, hour, minute } = person;
  const input = new InputInfo();
  input.name = person.name;
  input.gender = person.gender === 'female' ? GenderEnum.FEMAIL : GenderEnum.MAIL;
  if (person.dateType === 'lunar') {
    input.setLunarDate(year, month, day, hour, minute, person.isLeap ?? false);
  } else {
    // The calendar itself takes any day up to 31 and counts on into the next month.
    if (day > solarDayCount(year, month)) throw new Error(`no day ${day} in ${year}-${month}`);
    input.setSolarDate(year, month, day, hour, minute);
  }
  return input;
}

/** The birth that a Zi Wei chart is arranged for. A longitude beyond ±180° throws. */
export function buildInput(person: PersonInput): InputInfo {
  const input = clockInput(person);
  if (typeof person.longitude === 'number') {
    const clock = input.convertToDate();
    input.setLocalDate(LocalDateUtil.calculateTrueSolarTime(clock, person.longitude));
  }
  return input;
}
