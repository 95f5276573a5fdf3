/**
 * Sorts a value of unknown shape into a tab strip by its fields alone. A `person` rules out both
 * other kinds, and whatever matches neither, even null, counts as a chart.
 */
type Unchecked = Readonly<Record<string, unknown>>;

const recordOf = (value: unknown): Unchecked =>
  typeof value === 'object' && value !== null ? (value as Unchecked) : {};

export function looksLikeLiuYaoTab(value: unknown): boolean {
  const { person, chart } = recordOf(value);
  return person === undefined && typeof recordOf(recordOf(chart)['benGua'])['name'] === 'string';
}

export function looksLikeQimenTab(value: unknown): boolean {
  const { person, askTime, config } = recordOf(value);
  // A 六爻 tab has an `askTime` too, so it must be ruled out first.
  if (person !== undefined || looksLikeLiuYaoTab(value)) return false;
  return typeof askTime === 'string' || (typeof config === 'object' && config !== null);
}

/** Finds the tab strip for a tab that comes from another window. */
export function mergeGroupOf(tab: unknown): 'chart' | 'qimen' | 'liuyao' {
  if (looksLikeLiuYaoTab(tab)) return 'liuyao';
  return looksLikeQimenTab(tab) ? 'qimen' : 'chart';
}
