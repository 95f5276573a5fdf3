import { twoDigits } from '@vondrel/bridge';
import { InputInfo, Lunar, LunarYear, Solar } from '@vondrel/engine';

export type BirthMode = 'solar' | 'lunar' | 'bazi';

/** One of the four pillars; either character is empty until chosen. */
export interface Pillar {
  gan: string;
  zhi: string;
}

export type Pillars = readonly [year: Pillar, month: Pillar, day: Pillar, hour: Pillar];

/** What the user sees while entering a moment; numbers are decimal texts. */
export interface BirthTimeState {
  mode: BirthMode;
  /** Solar or lunar by the mode, like `day`. */
  year: string;
  /** The solar month. */
  month: string;
  day: string;
  hour: string;
  minute: string;
  /** Negative for a leap month. */
  lunarMonth: number;
  pillars: Pillars;
  /** First year of the sixty in which the pillars are looked for. */
  starYear: number;
  /** The solar date, if it was read from the clock and the user has entered no other one. */
  today?: readonly [year: number, month: number, day: number] | undefined;
}

interface BirthMoment {
  year: number;
  /** 1 to 12, also for a leap month. */
  month: number;
  day: number;
  hour: number;
  minute: number;
}

export interface BirthValue extends BirthMoment {
  dateType: 'solar' | 'lunar';
  isLeap: boolean;
  /** The eight characters, when the moment was entered by them. */
  bazi?: string;
}

export type BirthTimeResult = { ok: true; value: BirthValue } | { ok: false; error: string };

const FIRST_LUNAR_YEAR = 1903;
const LAST_LUNAR_YEAR = 2099;
/** The search for pillars covers one cycle of sixty years. */
export const CYCLE_YEARS = 60;
const MONTHS = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12];
const EMPTY_PILLAR: Pillar = { gan: '', zhi: '' };

export function defaultBirthTime(): BirthTimeState {
  return {
    mode: 'solar',
    year: '2000',
    month: '1',
    day: '1',
    hour: '12',
    minute: '0',
    lunarMonth: 1,
    pillars: [EMPTY_PILLAR, EMPTY_PILLAR, EMPTY_PILLAR, EMPTY_PILLAR],
    starYear: 1984,
  };
}

export function stateFromDate(date: Date): BirthTimeState {
  const today = [date.getFullYear(), date.getMonth() + 1, date.getDate()] as const;
  const [year, month, day] = today.map(String) as [string, string, string];
  return {
    ...defaultBirthTime(),
    year,
    month,
    day,
    hour: String(date.getHours()),
    minute: String(date.getMinutes()),
    today,
  };
}

/**
 * Changes the way in which the time is entered. An entered date keeps its figures, because they may
 * have been meant for the other calendar; one that was read from the clock stays the same day.
 */
export function withMode(state: BirthTimeState, mode: BirthMode): BirthTimeState {
  if (!state.today || mode === 'bazi') return { ...state, mode };
  const solar = new Solar(...state.today);
  const { year, month, day } = mode === 'lunar' ? solar.getLunar() : solar;
  return {
    ...state,
    mode,
    year: String(year),
    month: String(Math.abs(month)),
    day: String(day),
    ...(mode === 'lunar' && { lunarMonth: month }),
  };
}

/** Checks the date, but not hour and minute. */
export function resolveBirthTime(state: BirthTimeState): BirthTimeResult {
  if (state.mode === 'bazi') return resolvePillars(state);
  const isLunar = state.mode === 'lunar';
  const year = Number(state.year);
  const month = isLunar ? state.lunarMonth : Number(state.month);
  const day = Number(state.day);
  if (isLunar && !isValidLunar(year, month, day)) {
    return { ok: false, error: '农历日期无效，请检查该年是否闰月/该月天数' };
  }
  if (!isLunar && !isValidSolar(year, month, day)) {
    return { ok: false, error: '公历日期无效，请检查月份天数' };
  }
  return {
    ok: true,
    value: {
      year,
      month: Math.abs(month),
      day,
      hour: Number(state.hour),
      minute: Number(state.minute),
      dateType: isLunar ? 'lunar' : 'solar',
      isLeap: month < 0,
    },
  };
}

/** 四柱反推 */
function resolvePillars({ pillars, starYear }: BirthTimeState): BirthTimeResult {
  if (pillars.some(({ gan, zhi }) => !gan || !zhi)) {
    return { ok: false, error: '请完整选择四柱的天干地支' };
  }
  const [year, month, day, hour] = pillars;
  const input = new InputInfo();
  try {
    input.setEightChar({
      yearGan: year.gan,
      yearZhi: year.zhi,
      monthGan: month.gan,
      monthZhi: month.zhi,
      dayGan: day.gan,
      dayZhi: day.zhi,
      hourGan: hour.gan,
      hourZhi: hour.zhi,
      starYear,
      endYear: starYear + CYCLE_YEARS,
    });
  } catch {
    return { ok: false, error: '八字反推失败，请检查干支组合' };
  }
  return {
    ok: true,
    value: {
      year: input.year,
      month: input.month,
      day: input.day,
      hour: input.hour,
      minute: input.minute,
      dateType: 'solar',
      isLeap: false,
      bazi: pillars.map(({ gan, zhi }) => gan + zhi).join(''),
    },
  };
}

/**
 * Such as 1990-05-03 08:07, in the calendar of the value. For a person whose hour may be unknown, see
 * `storedBirth.ts`.
 */
export function formatBornDate(birth: BirthMoment & { isHourUnknown?: undefined }): string {
  const { year, month, day, hour, minute } = birth;
  const [mm, dd, hh, min] = [month, day, hour, minute].map(twoDigits);
  return `${year}-${mm}-${dd} ${hh}:${min}`;
}

function isValidSolar(year: number, month: number, day: number): boolean {
  return (
    year >= 1 &&
    year <= 9999 &&
    MONTHS.includes(month) &&
    day <= solarDayCount(year, month) &&
    exists(() => new Solar(year, month, day))
  );
}

function isValidLunar(year: number, month: number, day: number): boolean {
  return (
    isLunarYear(year) &&
    lunarMonthsOf(year).includes(month) &&
    exists(() => new Lunar(year, month, day))
  );
}

const isLunarYear = (year: number) => year >= FIRST_LUNAR_YEAR && year <= LAST_LUNAR_YEAR;

/** Whether a date exists: the calendar throws if it does not. */
function exists(make: () => unknown): boolean {
  try {
    make();
    return true;
  } catch {
    return false;
  }
}

export function solarDayCount(year: number, month: number): number {
  if (!year || !(month >= 1 && month <= 12)) return 31;
  const lastDay = new Date(0);
  lastDay.setUTCFullYear(year, month, 0);
  return lastDay.getUTCDate();
}

export function lunarDayCount(year: number, month: number): number {
  return !isLunarYear(year) || exists(() => new Lunar(year, month, 30)) ? 30 : 29;
}

/** The months of a lunar year in their order, a leap month as a negative number. */
export function lunarMonthsOf(year: number): number[] {
  if (!isLunarYear(year)) return MONTHS;
  const { months } = new LunarYear(year);
  return months.filter((month) => month.year === year).map(({ month }) => month);
}
