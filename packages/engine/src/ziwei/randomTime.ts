import type { LocalDateTime } from '../calendar';

/** Mulberry32: fractions in [0, 1) that depend only on the 32-bit seed. */
function mulberry32(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** A moment of the years 4000 to 4099, from the clock and a number of the user's. */
export function genRandomTime(number: number): LocalDateTime {
  const draw = mulberry32((Date.now() + number) >>> 0);
  const upTo = (count: number): number => Math.floor(draw() * count);
  const year = 4000 + upTo(100);
  const month = 1 + upTo(12);
  let day = 1 + upTo(30);
  if (month === 2) day = 1 + upTo(28);
  else if (![4, 6, 9, 11].includes(month)) day = 1 + upTo(31);
  return { year, month, day, hour: upTo(24), minute: upTo(60), second: 0 };
}
