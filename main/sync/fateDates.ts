import { twoDigits } from '@vondrel/bridge';
import { Lunar, Solar } from '@vondrel/engine';

/**
 * A birth as the archive keeps it: YYYY-MM-DD HH:MM in the calendar of `dateType`, or only the date
 * if the hour is not known.
 */
export interface StoredBirth {
  bornDate: string | null | undefined;
  dateType: string | null | undefined;
  monthType: string | null | undefined;
}

/** The birth in both calendars, always with a time. A leap month is not marked. */
export interface FateDates {
  solarDate: string;
  lunarDate: string;
}

type Moment = [year: number, month: number, day: number, hour: number, minute: number];

export function momentOf(bornDate: string | null | undefined): Moment {
  const [date = '', time] = (bornDate ?? '').split(' ');
  const [year, month, day] = date.split('-').map(Number);
  const [hour, minute] = (time || '00:00').split(':').map(Number);
  return [year, month, day, hour, minute] as Moment;
}

export const hasHour = (bornDate: string | null | undefined): boolean =>
  Boolean((bornDate ?? '').split(' ')[1]);

/**
 * The birth in the archive's format. Other programs stored births without leading zeros, or with
 * seconds.
 */
export function birthText(bornDate: string | null | undefined): string {
  if (bornDate && isBirthText(bornDate)) return bornDate;
  const text = textOf(momentOf(bornDate));
  return hasHour(bornDate) ? text : dayOf(text);
}

export const dayOf = (birth: string): string => birth.replace(/ .*/, '');

export const isBirthText = (text: string): boolean => /^\d{4}-\d\d-\d\d( \d\d:\d\d)?$/.test(text);

/**
 * `ok` is true for a complete date. If the calendar refuses the date, the text for the other
 * calendar is empty.
 */
export function datesOf({
  bornDate,
  dateType,
  monthType,
}: StoredBirth): FateDates & { ok: boolean } {
  const own = momentOf(bornDate);
  const ownText = textOf(own);
  const ok = isBirthText(ownText);
  if (dateType === 'CN') {
    const isLeap = monthType === 'RUN';
    return { ok, lunarDate: ownText, solarDate: converted(() => solarOf(own, isLeap)) };
  }
  return { ok, solarDate: ownText, lunarDate: converted(() => new Solar(...own).getLunar()) };
}

export function computeFateDates(bornDate: string, dateType: string, monthType: string): FateDates {
  const { solarDate, lunarDate } = datesOf({ bornDate, dateType, monthType });
  return { solarDate, lunarDate };
}

function solarOf([year, month, day, hour, minute]: Moment, isLeap: boolean): Solar {
  return new Lunar(year, isLeap ? -month : month, day, hour, minute).getSolar();
}

function converted(convert: () => Solar | Lunar): string {
  try {
    const found = convert();
    const day = [found.getYear(), Math.abs(found.getMonth()), found.getDay()] as const;
    return textOf([...day, found.getHour(), found.getMinute()]);
  } catch {
    return '';
  }
}

function textOf([year, month, day, hour, minute]: Moment): string {
  return `${year}-${twoDigits(month)}-${twoDigits(day)} ${twoDigits(hour)}:${twoDigits(minute)}`;
}
