/*
 * Turns the unknown values of a chart description into typed ones for parseChartSpec. A reader
 * returns the checked value or throws a SpecError, whose message becomes the reason shown for the
 * chart. Lists and numbers are strict, so one bad entry rejects the whole chart, while an unusable
 * optional text is dropped and an unusable name replaced. Texts over their limit are cut, but
 * lists over their limit are refused. No state is kept between calls.
 */
import { isRecord } from '@vondrel/bridge';
import { headOf } from '../../lib/cutText';
import type { Notes, Series, Summary } from './types';

/**
 * The message for `maxBytes` in parseObject has "32KB" as fixed text, so both must change
 * together. The other limits are inserted into their messages.
 */
export const CHART_LIMITS = {
  maxSeries: 6,
  maxPoints: 60,
  maxAxes: 12,
  maxLabelChars: 20,
  maxTitleChars: 40,
  maxUnitChars: 8,
  maxBytes: 32 * 1024,
  maxSummaryChars: 200,
  maxSummaryKeys: 12,
  minMultiSeries: 3,
} as const;

const { maxAxes, maxLabelChars, maxPoints, maxSeries, maxSummaryChars, maxSummaryKeys } =
  CHART_LIMITS;

/** The reason why a chart cannot be drawn, as a message for the user. */
export class SpecError extends Error {}

export type Fields = Readonly<Record<string, unknown>>;

/**
 * A text of nothing but whitespace counts as missing.
 */
const isText = (value: unknown): value is string => typeof value === 'string' && !!value.trim();

/**
 * The ellipsis counts towards the limit: a title of 41 characters with a limit of 40 becomes 39
 * characters and "…".
 */
function clampText(text: string, limit: number): string {
  const trimmed = text.trim();
  return trimmed.length <= limit ? trimmed : `${headOf(trimmed, limit - 1)}…`;
}

const label = (text: string) => clampText(text, maxLabelChars);

export function optString(value: unknown, limit: number): string | undefined {
  return isText(value) ? clampText(value, limit) : undefined;
}

export function readName(value: unknown, otherwise: string): string {
  return optString(value, maxLabelChars) ?? otherwise;
}

/** Returns the first of these names that exists in `fields`. */
function heldKey(fields: Fields, keys: readonly string[]): string | undefined {
  // Checks own keys, so inherited names such as "constructor" don't count. A key that holds null
  // does count.
  return keys.find((key) => Object.hasOwn(fields, key));
}

/**
 * The order of `keys` is their priority. The first existing key wins even if its value is useless;
 * later ones are then not tried.
 */
export function pick(fields: Fields, ...keys: readonly string[]): unknown {
  const key = heldKey(fields, keys);
  return key === undefined ? undefined : fields[key];
}

/**
 * Length is checked before any entry is read. `field` is the name used in the messages, whichever
 * alias held the list.
 */
function readList(value: unknown, most: number, field: string): unknown[] {
  if (!Array.isArray(value)) throw new SpecError(`${field} 必须是数组`);
  if (value.length === 0) throw new SpecError(`${field} 不能为空`);
  if (value.length > most) throw new SpecError(`${field} 超过上限 ${most}`);
  return value;
}

export function readLabelArray(value: unknown, most: number, field: string): string[] {
  return readList(value, most, field).map((entry) => {
    if (!isText(entry)) throw new SpecError(`${field} 含非法标签`);
    return label(entry);
  });
}

/**
 * Nothing is converted, so "5" fails. JSON.parse reads 1e999 as Infinity, which fails here too.
 */
export function readNumber(value: unknown, field: string): number {
  if (!Number.isFinite(value)) throw new SpecError(`${field} 非有限数值`);
  return value as number;
}

export function readNumberArray(value: unknown, most: number, field: string): number[] {
  const list = readList(value, most, field);
  if (!list.every(Number.isFinite)) throw new SpecError(`${field} 含非有限数值`);
  return list as number[];
}

/**
 * Accepts short forms: a list of numbers is one series without a name, a list of lists is several.
 */
function withoutShortForms(value: unknown): unknown {
  // An empty list must leave early: `every` is true for it, so it would become one series without
  // values instead of failing the count in readSeries.
  if (!Array.isArray(value) || value.length === 0) return value;
  if (value.every((entry) => typeof entry === 'number')) return [{ values: value }];
  // A mixed list such as [1, {}] matches neither form and is returned unchanged, so readSeries
  // rejects its first entry.
  if (value.every(Array.isArray)) return value.map((values) => ({ values }));
  return value;
}

/** Reads the series. Each must have `length` values, one for each label. */
export function readSeries(value: unknown, length: number, fewest = 1): Series[] {
  const list = withoutShortForms(value);
  if (!Array.isArray(list)) throw new SpecError('series 必须是数组');
  if (list.length < fewest) throw new SpecError(`series 至少 ${fewest} 个`);
  if (list.length > maxSeries) throw new SpecError(`series 超过上限 ${maxSeries}`);
  return list.map((entry: unknown, i) => {
    if (!isRecord(entry)) throw new SpecError(`series[${i}] 必须是对象`);
    const field = `series[${i}].values`;
    const held = pick(entry, 'values', 'data', 'value', 'points');
    const values = readNumberArray(held, maxPoints, field);
    // chartSpecToTable looks up values by the position of the label, so a series of another length
    // would shift or lack values.
    if (values.length !== length)
      throw new SpecError(`${field} 长度(${values.length})与坐标轴(${length})不一致`);
    return { name: readName(pick(entry, 'name', 'label', 'seriesName'), `系列${i + 1}`), values };
  });
}

/**
 * In order of priority. They all come before `indicators`.
 */
const AXES_KEYS = ['axes', 'dimensions', 'labels', 'axisLabels'];

const isPositive = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value > 0;

/** Reads the axes of a radar chart, and its maximum if the `indicators` have one. */
export function readAxes(fields: Fields): { axes: string[]; max?: number } {
  // If one of these keys exists, `indicators` is not read at all, not even for its maximum.
  const key = heldKey(fields, AXES_KEYS);
  if (key) return { axes: readLabelArray(fields[key], maxAxes, 'axes') };
  const { indicators } = fields;
  if (!Array.isArray(indicators))
    throw new SpecError('axes 必须是数组（或提供 indicators / dimensions）');
  const axes = indicators.map((entry: unknown) => {
    if (isText(entry)) return label(entry);
    if (!isRecord(entry)) throw new SpecError('indicators 含非法项');
    const name = pick(entry, 'name', 'label', 'text');
    // Unlike a series, an axis without a name gets no substitute.
    if (!isText(name)) throw new SpecError('indicators 项缺少 name');
    return label(name);
  });
  if (axes.length === 0) throw new SpecError('indicators 不能为空');
  if (axes.length > maxAxes) throw new SpecError(`axes 超过上限 ${maxAxes}`);
  // Takes the first usable maximum, not the greatest: of none, -1, 10 and 20 it is 10. Without
  // one, `max` stays undefined and readMax uses its default.
  const max = indicators
    .map((entry: unknown) => isRecord(entry) && pick(entry, 'max', 'maxValue'))
    .find(isPositive);
  return { axes, max };
}

export function readMax(fields: Fields, otherwise = 100): number {
  // A missing or null `max` gives way to `otherwise`, but 0 or "5" is an error.
  const max = pick(fields, 'max', 'maxValue') ?? otherwise;
  if (!isPositive(max)) throw new SpecError('max 必须是正数');
  return max;
}

function readEntries(value: object, field: string): [string, unknown][] {
  const entries = Object.entries(value);
  // Counts all keys, also those whose values are dropped later.
  if (entries.length > maxSummaryKeys)
    throw new SpecError(`${field} 键数超过上限 ${maxSummaryKeys}`);
  return entries;
}

export function readSummary(value: unknown): Summary | undefined {
  if (value === undefined || value === null) return undefined;
  if (typeof value === 'string') return optString(value, maxSummaryChars);
  if (!isRecord(value)) throw new SpecError('summary 必须是字符串或对象');
  const summary = new Map<string, string | number | boolean>();
  for (const [key, entry] of readEntries(value, 'summary')) {
    // An empty text is kept here. Null, nested objects and lists match no branch and are left out
    // without an error.
    if (typeof entry === 'string') summary.set(key, clampText(entry, maxSummaryChars));
    else if (typeof entry === 'boolean' || (typeof entry === 'number' && Number.isFinite(entry)))
      summary.set(key, entry);
  }
  return summary;
}

export function readNotes(value: unknown): Notes | undefined {
  if (value === undefined || value === null) return undefined;
  if (!isRecord(value)) throw new SpecError('notes 必须是对象');
  const notes = new Map<string, string>();
  // Keys are cut in the same way as axis names, so the note of a long axis still has the same key
  // as its axis. If two keys become equal, the later note wins.
  for (const [key, entry] of readEntries(value, 'notes'))
    if (isText(entry)) notes.set(label(key), clampText(entry, maxSummaryChars));
  return notes.size > 0 ? notes : undefined;
}
