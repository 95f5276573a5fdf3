import { Lunar, Solar } from '@vondrel/engine';

/** A date as the tabs step it: a lunar leap month is negative. */
interface SteppedDate {
  year: number;
  month: number;
  day: number;
  dateType: 'solar' | 'lunar';
}

/** The date `delta` whole days later, or earlier for a negative number. */
export function shiftDay(
  { year, month, day, dateType }: SteppedDate,
  delta: number,
): Omit<SteppedDate, 'dateType'> {
  const isLunar = dateType === 'lunar';
  const from = isLunar ? new Lunar(year, month, day).solar : new Solar(year, month, day);
  const to = from.next(delta);
  const date = isLunar ? to.getLunar() : to;
  return { year: date.year, month: date.month, day: date.day };
}
