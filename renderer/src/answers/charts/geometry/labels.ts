/** The font size of axis labels, in pixels of the drawing. */
const AXIS_FONT_PX = 9.5;
const GAP = 8;

/** Full-width characters. */
const WIDE =
  /[\u1100-\u115F\u2E80-\uA4CF\uA960-\uA97F\uAC00-\uD7FF\uF900-\uFAFF\uFE30-\uFE4F\uFF00-\uFF60\uFFE0-\uFFE6]/;

/** An estimate, which avoids measuring the text. */
export function estimateLabelWidth(label: string): number {
  let ems = 0;
  for (const letter of label) ems += WIDE.test(letter) ? 1 : 0.55;
  return ems * AXIS_FONT_PX;
}

/** Splits a label at its first space into two lines: the name of a period and its years. */
export function axisLabelLines(label: string): string[] {
  const [first = '', ...rest] = label.trim().split(/\s+/);
  return rest.length > 0 ? [first, rest.join(' ')] : [first];
}

const axisLabelWidth = (label: string): number =>
  Math.max(...axisLabelLines(label).map(estimateLabelWidth));

/** Selects the labels to show if they are `band` pixels apart, so that they don't overlap. */
export function pickAxisLabelIndices(labels: readonly string[], band: number): number[] {
  const last = labels.length - 1;
  if (last < 1) return labels.map((_, i) => i);
  const least = Math.max(1, ...labels.map(axisLabelWidth)) + GAP;
  const step = Math.max(1, Math.ceil(least / Math.max(band, 0.01)));
  const picked = labels.map((_, i) => i).filter((i) => i % step === 0);
  // The last label shows where the axis ends, so it may replace the one before it.
  const hasRoomAfter = (index: number | undefined) =>
    index !== undefined && (last - index) * band >= least;
  if (picked.at(-1) === last) return picked;
  if (hasRoomAfter(picked.at(-1))) return [...picked, last];
  return hasRoomAfter(picked.at(-2)) ? [...picked.slice(0, -1), last] : picked;
}
