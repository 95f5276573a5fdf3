import { wuXingRelOf } from './ganZhi';
import type {
  WangShuaiConfig,
  WangShuaiMap,
  WangShuaiPreset,
  WangShuaiRelation,
  WuXingRelation,
} from './types';
import { warn } from './warn';

export const REL_KEYS: readonly WangShuaiRelation[] = [
  'woSheng',
  'tongWo',
  'shengWo',
  'woKe',
  'keWo',
];
const PRESETS: readonly WangShuaiPreset[] = ['month_wuxing', 'star_9', 'custom'];
const DEFAULT_STATE_ORDER: readonly string[] = '旺相休囚废死'.split('');

/** 旺相休囚死. */
export function monthWuxingMap(): WangShuaiMap {
  return { woSheng: '相', tongWo: '旺', shengWo: '休', woKe: '死', keWo: '囚' };
}

/**
 * 旺相休囚废, for the nine stars: 我生之月诚为旺，与我同行即为相，废于父母休于财，囚于鬼. There, 我
 * is the star, while the keys of a map start from the month.
 */
export function star9Map(): WangShuaiMap {
  return { woSheng: '废', tongWo: '相', shengWo: '旺', woKe: '囚', keWo: '休' };
}

/** The preset of the stars in configurations and boards that were stored without a version. */
const UNVERSIONED_STAR_MAP: WangShuaiMap = {
  woSheng: '旺',
  tongWo: '相',
  shengWo: '废',
  woKe: '休',
  keWo: '囚',
};

export function presetMapOf(preset: WangShuaiPreset): WangShuaiMap {
  return preset === 'star_9' ? star9Map() : monthWuxingMap();
}

export function defaultWangShuaiConfig(): WangShuaiConfig {
  return {
    preset: 'star_9',
    bySubject: { star: star9Map(), door: monthWuxingMap(), gan: monthWuxingMap() },
    stateOrder: [...DEFAULT_STATE_ORDER],
    applyToGong: false,
    version: 2,
  };
}

const warnedKeys = new Set<string>();

function warnOnce(key: string, message: string): void {
  if (warnedKeys.has(key)) return;
  warnedKeys.add(key);
  warn(`[qimen/wangShuai] ${message}`);
}

/** At most four characters; empty if the value is no text. */
function sanitizeStateWord(word: unknown): string {
  return typeof word === 'string' ? Array.from(word.trim()).slice(0, 4).join('') : '';
}

type Loose = Readonly<Record<string, unknown>>;

const recordOf = (value: unknown): Loose | undefined =>
  typeof value === 'object' && value !== null ? (value as Loose) : undefined;

function normalizeMap(input: unknown, fallback: WangShuaiMap): WangShuaiMap {
  const given = recordOf(input);
  const map = { ...fallback };
  for (const key of REL_KEYS) map[key] = sanitizeStateWord(given?.[key]) || fallback[key];
  return map;
}

/**
 * Puts today's words into the cells that an unversioned row has from the preset of the stars. The
 * user's own words stay, and so does a row that is closer to the other preset. Doors and stems can
 * have the words of the stars, too: the user can link them.
 */
function renewedRow(row: WangShuaiMap): WangShuaiMap {
  const shared = (preset: WangShuaiMap) => REL_KEYS.filter((key) => row[key] === preset[key]);
  const fromPreset = shared(UNVERSIONED_STAR_MAP);
  if (fromPreset.length <= shared(monthWuxingMap()).length) return row;
  const today = star9Map();
  return { ...row, ...Object.fromEntries(fromPreset.map((key) => [key, today[key]])) };
}

/** Makes a complete configuration from any stored value. */
export function normalizeWangShuaiConfig(input: unknown): WangShuaiConfig {
  // The user has not set 旺衰: no reason for a warning.
  if (input === undefined || input === null) return defaultWangShuaiConfig();
  const given = recordOf(input);
  if (!given) {
    warnOnce('not-object', '旺衰配置不是对象，已回退默认（star_9 九星 + month_wuxing 门/干）');
    return defaultWangShuaiConfig();
  }
  const named = given['preset'];
  const known = PRESETS.find((preset) => preset === named);
  if (!known) {
    const text = typeof named === 'string' ? named : JSON.stringify(named);
    warnOnce('bad-preset', `未知 preset=${text}，已按默认 star_9 处理`);
  }
  const preset = known ?? 'star_9';
  const maps = recordOf(given['bySubject']);
  const rowOf = (subject: WangShuaiSubject, fallback: WangShuaiMap): WangShuaiMap => {
    const row = normalizeMap(maps?.[subject], fallback);
    return given['version'] === 2 ? row : renewedRow(row);
  };
  const bySubject: WangShuaiConfig['bySubject'] = {
    star: rowOf('star', preset === 'month_wuxing' ? monthWuxingMap() : star9Map()),
    door: rowOf('door', monthWuxingMap()),
    gan: rowOf('gan', monthWuxingMap()),
  };
  if (maps?.['diGan']) bySubject.diGan = rowOf('diGan', presetMapOf(preset));

  const order: readonly unknown[] = Array.isArray(given['stateOrder'])
    ? given['stateOrder']
    : DEFAULT_STATE_ORDER;
  const used = Object.values(bySubject).flatMap((map) => REL_KEYS.map((key) => map[key]));
  const words = new Set([...order.map(sanitizeStateWord), ...used]);
  words.delete('');
  return {
    preset,
    bySubject,
    stateOrder: [...words],
    applyToGong: given['applyToGong'] === true,
    version: 2,
  };
}

export function parseWangShuaiSetting(raw: unknown): WangShuaiConfig {
  if (typeof raw !== 'string' || !raw.trim()) return defaultWangShuaiConfig();
  let stored: unknown;
  try {
    stored = JSON.parse(raw);
  } catch {
    warnOnce('bad-json', '旺衰配置 JSON 解析失败，已回退默认');
    return defaultWangShuaiConfig();
  }
  return normalizeWangShuaiConfig(stored);
}

const sameMap = (a: WangShuaiMap, b: WangShuaiMap): boolean =>
  REL_KEYS.every((key) => a[key] === b[key]);

/** Whether a configuration differs from its preset. */
export function isCustomWangShuai(config: WangShuaiConfig | undefined): boolean {
  if (!config) return false;
  const { preset, bySubject, applyToGong } = config;
  const { star, door, gan, diGan } = bySubject;
  return (
    preset === 'custom' ||
    applyToGong ||
    !sameMap(star, presetMapOf(preset)) ||
    !sameMap(door, monthWuxingMap()) ||
    !sameMap(gan, monthWuxingMap()) ||
    (diGan !== undefined && !sameMap(diGan, gan))
  );
}

const REL_KEY_OF: Readonly<Record<WuXingRelation, WangShuaiRelation>> = {
  same: 'tongWo',
  sheng: 'woSheng',
  beiSheng: 'shengWo',
  ke: 'woKe',
  beiKe: 'keWo',
};

export type WangShuaiSubject = 'star' | 'door' | 'gan' | 'diGan' | 'gong';

/**
 * 旺衰 of a subject in the month. Undefined if an element is missing, or for a palace while
 * `applyToGong` is off.
 */
export function wangShuaiWord(
  subject: WangShuaiSubject,
  subjectWuXing: string | undefined,
  monthWuXing: string | undefined,
  config: WangShuaiConfig,
): string | undefined {
  const relation = wuXingRelOf(monthWuXing, subjectWuXing);
  if (!relation || (subject === 'gong' && !config.applyToGong)) return undefined;
  const { star, door, gan, diGan = gan } = config.bySubject;
  return { star, door, gan, diGan, gong: gan }[subject][REL_KEY_OF[relation]];
}
