import { dateOfJulianDay, julianDayNumber } from '@vondrel/astronomy';
import { StringUtil } from '../core/utils';

/** A date and clock time without a time zone; a `Solar` is one as well. */
export interface LocalDateTime {
  readonly year: number;
  /** 1 to 12. */
  readonly month: number;
  readonly day: number;
  readonly hour: number;
  readonly minute: number;
  readonly second: number;
  readonly millisecond?: number;
}

const DAY = 86_400_000;
const MINUTE = 60_000;
/** Beijing time is the mean solar time of this meridian. */
const ZONE_MERIDIAN = 120;

// Counts the days without `Date`, because the machine's time zone may have summer time, as China
// had from 1986 to 1991.
function add(date: LocalDateTime, milliseconds: number): LocalDateTime {
  const clock =
    ((date.hour * 60 + date.minute) * 60 + date.second) * 1000 + (date.millisecond ?? 0);
  const total = clock + Math.round(milliseconds);
  const days = Math.floor(total / DAY);
  const rest = total - days * DAY;
  const [year, month, day] = dateOfJulianDay(
    julianDayNumber(date.year, date.month, date.day) + days,
  );
  return {
    year,
    month,
    day,
    hour: Math.floor(rest / 3_600_000),
    minute: Math.floor(rest / MINUTE) % 60,
    second: Math.floor(rest / 1000) % 60,
    millisecond: rest % 1000,
  };
}

/** 真太阳时: the clock time corrected to the sun of the birth place. */
export const LocalDateUtil = {
  calculateTrueSolarTime(date: LocalDateTime, longitude: number): LocalDateTime {
    if (!Number.isFinite(longitude) || Math.abs(longitude) > 180) {
      throw new Error(
        `经度越界：${longitude}（合法范围为 [-180, 180]，东经为正、西经为负）。经度越界会静默产出错盘，故此处直接报错而不是夹取。`,
      );
    }
    const mean = LocalDateUtil.calculateMeanSolarTime(date, longitude);
    const dayOfYear = LocalDateUtil.calculateDayOfYear(mean);
    return add(mean, LocalDateUtil.calculateDeltaT(mean.year, dayOfYear) * MINUTE);
  },

  /** Four minutes for each degree from the zone's meridian. */
  calculateMeanSolarTime(date: LocalDateTime, longitude: number): LocalDateTime {
    return add(date, (longitude - ZONE_MERIDIAN) * 4 * MINUTE);
  },

  calculateDayOfYear(date: LocalDateTime): number {
    return julianDayNumber(date.year, date.month, date.day) - julianDayNumber(date.year, 1, 1) + 1;
  },

  /** The equation of time in minutes. */
  calculateDeltaT(year: number, dayOfYear: number): number {
    const first = 79.6764 + 0.2422 * (year - 1985) - Math.floor(0.25 * (year - 1985));
    const angle = (2 * Math.PI * (dayOfYear - first)) / 365.2422;
    return 9.87 * Math.sin(2 * angle) - 7.53 * Math.cos(angle) - 1.5 * Math.sin(angle);
  },

  formatTrueSolarTime(date: LocalDateTime): string {
    const [month, day, hour, minute] = [date.month, date.day, date.hour, date.minute].map((n) =>
      StringUtil.prefixInteger(n, 2),
    );
    return `${date.year}-${month}-${day} ${hour}:${minute}`;
  },
};
