import { Lunar, Solar } from '@vondrel/engine';
import { twoDigits } from '../lib/twoDigits';

/**
 * A birth as the archive keeps it: YYYY-MM-DD HH:MM in the calendar of `dateType`. If the hour is not
 * known, there is only a date, and none of these functions adds a time.
 */
export interface StoredBirth {
  bornDate: string | null | undefined;
  dateType: string | null | undefined;
  monthType: string | null | undefined;
}

/** The birth in both calendars, in the stored format. A leap month is not marked. */
export interface FateDates {
  solarDate: string;
  lunarDate: string;
}

type Moment = [year: number, month: number, day: number, hour: number, minute: number];

const timeOf = (bornDate: string | null | undefined) => (bornDate ?? '').split(' ')[1];

function momentOf(bornDate: string | null | undefined): Moment {
  const [date = ''] = (bornDate ?? '').split(' ');
  const [year, month, day] = date.split('-').map(Number);
  // Noon stands for an unknown hour, to find the date in the other calendar.
  const [hour, minute] = (timeOf(bornDate) || '12:00').split(':').map(Number);
  return [year, month, day, hour, minute] as Moment;
}

/**
 * The birth in the service's format. Other programs stored births without leading zeros, or with
 * seconds.
 */
export const birthText = (bornDate: string | null | undefined): string =>
  bornDate && isBirthText(bornDate) ? bornDate : textOf(momentOf(bornDate), timeOf(bornDate));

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
  const time = timeOf(bornDate);
  const ownText = textOf(own, time);
  const ok = isBirthText(ownText);
  if (dateType === 'CN') {
    const isLeap = monthType === 'RUN';
    return { ok, lunarDate: ownText, solarDate: converted(() => solarOf(own, isLeap), time) };
  }
  return { ok, solarDate: ownText, lunarDate: converted(() => new Solar(...own).getLunar(), time) };
}

export function computeFateDates(bornDate: string, dateType: string, monthType: string): FateDates {
  const { solarDate, lunarDate } = datesOf({ bornDate, dateType, monthType });
  return { solarDate, lunarDate };
}

function solarOf([year, month, day, hour, minute]: Moment, isLeap: boolean): Solar {
  return new Lunar(year, isLeap ? -month : month, day, hour, minute).getSolar();
}

function converted(convert: () => Solar | Lunar, time: string | undefined): string {
  try {
    const found = convert();
    const day = [found.getYear(), Math.abs(found.getMonth()), found.getDay()] as const;
    return textOf([...day, found.getHour(), found.getMinute()], time);
  } catch {
    return '';
  }
}

function textOf([year, month, day, hour, minute]: Moment, time: string | undefined): string {
  const date = `${year}-${twoDigits(month)}-${twoDigits(day)}`;
  return time ? `${date} ${twoDigits(hour)}:${twoDigits(minute)}` : date;
}
