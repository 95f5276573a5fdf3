import { lunarDayCount, lunarMonthsOf, solarDayCount } from '../archive/birthTime';

/** A date as the tabs step it: a lunar leap month is negative. */
interface SteppedDate {
  year: number;
  month: number;
  day: number;
  dateType: 'solar' | 'lunar';
}

const SOLAR_MONTHS = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12];

/** The number of month ends that one step may cross. */
const MAX_ROUNDS = 1000;

/** The date `delta` whole days later, or earlier for a negative number. */
export function shiftDay(
  { year, month, day, dateType }: SteppedDate,
  delta: number,
): Omit<SteppedDate, 'dateType'> {
  const monthsOf = dateType === 'solar' ? () => SOLAR_MONTHS : lunarMonthsOf;
  const length = () =>
    Math.max(1, dateType === 'solar' ? solarDayCount(year, month) : lunarDayCount(year, month));

  day += delta;
  for (let round = 0; day > length() && round < MAX_ROUNDS; round++) {
    day -= length();
    const months = monthsOf(year);
    const place = months.indexOf(month);
    const next = place < 0 ? undefined : months[place + 1];
    if (next === undefined) year++;
    month = next ?? 1;
  }
  for (let round = 0; day < 1 && round < MAX_ROUNDS; round++) {
    const place = monthsOf(year).indexOf(month);
    const previous = monthsOf(year)[place - 1];
    if (previous === undefined) year--;
    month = previous ?? monthsOf(year).at(-1) ?? 12;
    day += length();
  }
  return { year, month, day };
}
