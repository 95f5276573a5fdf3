import { twoDigits } from '@vondrel/bridge';
import { Solar } from '@vondrel/engine';
import { genderText } from '../birth/personInput';
import { momentOfChart } from '../birth/storedBirth';
import type { PersonInput } from '../birth/types';

/*
 * Facts about a person and about today that accompany the facts of a chart. They are sent as JSON:
 * absent fields are left out, and the order of the fields must not change.
 */

export interface PersonFateBits {
  /** The other three fields in one line, with the birth as it was entered. */
  fate?: string;
  gender?: string;
  calendar?: string;
  birthPlace?: string;
}

export function personFateBits(person: PersonInput | undefined): PersonFateBits {
  if (!person) return {};
  const gender = genderText(person);
  const calendar = calendarOf(person);
  const birthPlace = birthPlaceOf(person);
  const birth = [gender, calendar, birthMomentText(person)];
  if (!birthPlace) return { fate: birth.join(' '), gender, calendar };
  return { fate: [...birth, `出生地 ${birthPlace}`].join(' '), gender, calendar, birthPlace };
}

/** Also says if the hour is only the one that the chart takes for an unknown hour. */
export function birthMomentText(person: PersonInput): string {
  const born = momentOfChart(person);
  return person.isHourUnknown ? `${born}（出生时辰不详，命盘暂按 ${born.slice(-5)} 排出）` : born;
}

function calendarOf({ dateType, isLeap }: PersonInput): string {
  if (dateType !== 'lunar') return '公历';
  return isLeap ? '农历（闰月）' : '农历';
}

function birthPlaceOf({ cityName, longitude, latitude }: PersonInput): string {
  if (!cityName || longitude === undefined) return cityName ?? '';
  const north = latitude === undefined ? '' : `，北纬 ${latitude}`;
  return `${cityName}（东经 ${longitude}${north}）`;
}

/** The local date: YYYY-MM-DD. */
export function todayText(now = new Date()): string {
  return [now.getFullYear(), twoDigits(now.getMonth() + 1), twoDigits(now.getDate())].join('-');
}

/** The lunar year of today, which changes at the lunar new year. */
export function currentLunarYear(now = new Date()): number {
  try {
    const year = Solar.fromDate(now).getLunar().getYear();
    if (year > 0) return year;
  } catch {
    // The machine's clock is set to a date beyond the calendar.
  }
  return now.getFullYear();
}
