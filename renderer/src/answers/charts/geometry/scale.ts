export function fmtNum(value: number): string {
  if (!Number.isFinite(value)) return '—';
  if (Number.isInteger(value)) return String(value);
  return value.toFixed(Math.abs(value) >= 100 ? 0 : 1);
}

/** 1, 2 or 5 times a power of ten near a range: the next such number above it, or the closest. */
function niceNum(range: number, closest: boolean): number {
  if (range <= 0) return 1;
  const power = 10 ** Math.floor(Math.log10(range));
  const share = range / power;
  const limits = closest ? ([1.5, 3, 7] as const) : ([1, 2, 5] as const);
  const isBelow = (limit: number) => (closest ? share < limit : share <= limit);
  if (isBelow(limits[0])) return power;
  if (isBelow(limits[1])) return 2 * power;
  return (isBelow(limits[2]) ? 5 : 10) * power;
}

const MOST_TICKS = 41;

/**
 * Round values for the ticks of an axis. The first and the last one are its ends and enclose `min`
 * and `max`.
 */
export function niceTicks(min: number, max: number, count = 5): number[] {
  if (!Number.isFinite(max - min)) return [0, 1];
  const pad = min === max ? Math.abs(min) * 0.1 || 1 : 0;
  const [low, high] = [min - pad, max + pad];
  const step = niceNum(niceNum(high - low, false) / Math.max(1, count - 1), true);
  const first = Math.floor(low / step) * step;
  const last = Math.ceil(high / step) * step;
  const ticks: number[] = [];
  for (let value = first; value <= last + step / 2 && ticks.length < MOST_TICKS; value += step)
    // Removes rounding errors such as 0.6000000000000001.
    ticks.push(Number(value.toFixed(10)));
  return ticks.length < 2 ? [first, last] : ticks;
}

type Span = readonly [from: number, to: number];

export function linear([d0, d1]: Span, [r0, r1]: Span): (value: number) => number {
  if (d0 === d1) return () => (r0 + r1) / 2;
  return (value) => r0 + ((value - d0) / (d1 - d0)) * (r1 - r0);
}
