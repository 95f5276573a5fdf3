import { toSolar } from '../../birth/toSolar';

const KEY =
  /^(ziwei|bazi) (\w+) (\d+) (\d+) (\d+) (\d+) (\d+) (solar|lunar) ?(leap)? *(?:真太阳时 (\d+):\d+)?$/;

/** The birth in the key of a `SentChart`. */
export interface KeyedBirth {
  system: string;
  gender: string;
  /** The birth by the clock in minutes, whatever calendar it was entered in. */
  minute: number;
  /** The day and the double hour of a 紫微 board. 早子 and 晚子 are two. */
  hour: string;
  /** The same by the clock, if the board follows the sun. */
  hourByClock: string;
}

/** Undefined for the key of a hexagram or a qimen board, and for a date that does not exist. */
export function birthInKey(key = ''): KeyedBirth | undefined {
  const [, system, gender, ...rest] = KEY.exec(key) ?? [];
  if (!system || !gender) return undefined;
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = rest.slice(0, 5).map(Number);
  const [dateType, leap, hourBySun] = rest.slice(5);
  try {
    const isLeap = leap !== undefined;
    const calendar = dateType === 'lunar' ? 'lunar' : 'solar';
    const solar = toSolar({ year, month, day, hour, minute, isLeap, dateType: calendar });
    if (!solar) return undefined;
    const date = Date.UTC(solar.year, solar.month - 1, solar.day) / 60_000;
    const doubleHour = (time: number) => `${date} ${Math.floor((time + 1) / 2)}`;
    return {
      system,
      gender,
      minute: date + 60 * hour + minute,
      hour: doubleHour(Number(hourBySun ?? hour)),
      hourByClock: doubleHour(hour),
    };
  } catch {
    // The archive may come from somebody else.
    return undefined;
  }
}
