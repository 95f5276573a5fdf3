/** Median wall time of one call in milliseconds; the first `warmUp` calls are not counted. */
export function medianMs(runs: number, call: (run: number) => unknown, warmUp = 20): number {
  for (let run = 0; run < warmUp; run++) call(run);
  const times: number[] = [];
  for (let run = 0; run < runs; run++) {
    const start = performance.now();
    call(run);
    times.push(performance.now() - start);
  }
  return percentile(times, 0.5);
}

export function percentile(values: number[], share: number): number {
  const sorted = [...values].sort((a, b) => a - b);
  return sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))] ?? Number.NaN;
}

const short = (value: number): string =>
  value >= 100 ? value.toFixed(0) : String(Number(value.toPrecision(3)));

/** Prints one figure beside the limit it is held against. */
export function figure(name: string, value: number, unit: string, limit?: number): void {
  const over = limit !== undefined && value > limit ? ', OVER' : '';
  const held = limit === undefined ? '' : `  (limit ${short(limit)} ${unit}${over})`;
  console.log(`${name}: ${short(value)} ${unit}${held}`);
}
