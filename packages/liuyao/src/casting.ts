import { type Lunar, Solar } from '@vondrel/engine';
import { combineYao, DI_ZHI } from './tables';

/** Trigram numbers 1 to 8 and the one moving line. */
export interface CastGua {
  upper: number;
  lower: number;
  moving: number;
}

/** v modulo n, with n in place of 0. */
export function modN(v: number, n: number): number {
  const rest = ((v % n) + n) % n;
  return rest === 0 ? n : rest;
}

/**
 * Beyond the safe integers, different numbers have the same value and would cast the same hexagram.
 */
function wholeNumber(value: number): number {
  const whole = Math.abs(Math.trunc(value));
  if (!Number.isSafeInteger(whole)) {
    throw new Error(`报数过大或无效，请输入不超过 ${Number.MAX_SAFE_INTEGER} 的数字`);
  }
  return whole;
}

/** That the upper trigram gets the odd digit is meant (docs/rules-of-the-craft.md). */
export function numberToGua(
  method: string,
  nums: readonly number[],
  hourZhiNumber: number,
  opts: { addHourToMoving?: boolean } = {},
): CastGua {
  if (method === 'NUMBER_1') {
    const digits = (nums.length > 0 ? nums : [1]).map(wholeNumber);
    const half = Math.ceil(digits.length / 2);
    const front = sumModulo24(digits.slice(0, half));
    const back = sumModulo24(digits.slice(half));
    return { upper: modN(front, 8), lower: modN(back, 8), moving: modN(front + back, 6) };
  }
  const a = wholeNumber(nums[0] ?? 1);
  const b = wholeNumber(nums[1] ?? 1);
  const hour = Number.isFinite(hourZhiNumber) ? hourZhiNumber : 1;
  const added = opts.addHourToMoving ? hour : 0;
  return { upper: modN(a, 8), lower: modN(b, 8), moving: modN((a % 6) + (b % 6) + added, 6) };
}

/**
 * The sum modulo 24, which is enough for the trigram (modulo 8) and the moving line (modulo 6). The
 * plain sum could exceed the safe integers.
 */
function sumModulo24(values: number[]): number {
  return values.reduce((sum, value) => (sum + (value % 24)) % 24, 0);
}

/**
 * The year of 立春 with the lunar month and day: this is meant, too. From 23:00 on, `day` is the next
 * day, but its 立春 may still be to come. So the year is that of the moment itself.
 */
export function timeToGua(lunar: Lunar, hourZhiNumber: number, day: Lunar): CastGua {
  const year = DI_ZHI.indexOf(lunar.getYearInGanZhiExact().at(-1) ?? '') + 1;
  const base = year + Math.abs(day.getMonth()) + day.getDay();
  return {
    upper: modN(base, 8),
    lower: modN(base + hourZhiNumber, 8),
    moving: modN(base + hourZhiNumber, 6),
  };
}

/** From 23:00 on a cast belongs to the next day, whose lunar date is read at noon. */
export function castDayLunar(askTime: Solar, lunar: Lunar): Lunar {
  if (askTime.hour < 23) return lunar;
  const { year, month, day } = askTime.next(1);
  return new Solar(year, month, day, 12).getLunar();
}

export function guaToYaoValues(upper: number, lower: number, moving: number): number[] {
  return combineYao(lower - 1, upper - 1).map((bit, i) => {
    if (i + 1 === moving) return bit === 1 ? 9 : 6;
    return bit === 1 ? 7 : 8;
  });
}

export function isYinOf(value: number): boolean {
  return value === 6 || value === 8;
}

export function isMovingOf(value: number): boolean {
  return value === 6 || value === 9;
}

/** 一背为单 (少阳), 二背为拆 (少阴), 三背为重 (老阳), 三字为交 (老阴). */
export function backsToYaoValue(backs: number): number {
  return [6, 7, 8, 9][backs] ?? 6;
}
