import { StarDecorateTable } from '@vondrel/engine';
import { ensureEngineInit } from '../../charts/engineConfig';
import { readSetting } from '../../settings/table';
import type { Settings } from '../../settings/types';
import { readSessionMemory, writeSessionMemory } from '../formMemory';
import { buildSihuaMap, type Sihua, type SihuaField, starsOf } from './sihuaMap';

const FANTUI_MEMORY_KEY = 'fantui.conditions';
export const FANTUI_CACHE_KEY = 'mingpan.fantui.cache';

/** Each range includes both years. */
export const TIME_RANGES = ['1924 - 1984', '1984 - 2044', '2044 - 2104'];

/** The conditions for the chart. An empty text means unknown. */
export interface FanTuiConditions extends Sihua {
  /* The branches of these stars and of the year, and the stem and the branch of 命宫. */
  ziwei: string;
  zuofu: string;
  wenqu: string;
  hongluan: string;
  santai: string;
  nianzhi: string;
  mingGan: string;
  mingZhi: string;
  gender: '男' | '女';
  /** Index in `TIME_RANGES`. */
  timeRange: number;
}

/** 四化 of all stems according to the settings, and the stars to choose from. */
export interface SihuaOffer {
  rows: readonly Sihua[];
  stars: Readonly<Record<SihuaField, readonly string[]>>;
}

export function offeredSihua(settings: Settings): SihuaOffer {
  ensureEngineInit(settings);
  const rows = buildSihuaMap(StarDecorateTable.getInstance());
  const stars = {
    lu: starsOf(rows, 'lu'),
    quan: starsOf(rows, 'quan'),
    ke: starsOf(rows, 'ke'),
    ji: starsOf(rows, 'ji'),
  };
  return { rows, stars };
}

/** The conditions of the last time, but 四化 starts again with the first 化禄. */
export function openConditions(settings: Settings, { rows, stars }: SihuaOffer): FanTuiConditions {
  const row = rows.find(({ lu }) => lu === stars.lu[0]);
  return {
    lu: row?.lu ?? '',
    quan: row?.quan ?? '',
    ke: row?.ke ?? '',
    ji: row?.ji ?? '',
    ziwei: '寅',
    zuofu: '寅',
    wenqu: '戌',
    hongluan: '',
    santai: '',
    nianzhi: '',
    mingGan: '甲',
    mingZhi: '寅',
    gender: '男',
    timeRange: 1,
    ...remembered(settings),
  };
}

const TEXT_FIELDS = [
  'ziwei',
  'zuofu',
  'wenqu',
  'hongluan',
  'santai',
  'nianzhi',
  'mingGan',
  'mingZhi',
] as const;

function remembered(settings: Settings): Partial<FanTuiConditions> {
  const kept = (readSessionMemory(FANTUI_MEMORY_KEY) ??
    parseRecord(readSetting(settings, FANTUI_CACHE_KEY))) as Partial<FanTuiConditions>;
  const known: Partial<FanTuiConditions> = {};
  for (const field of TEXT_FIELDS) {
    if (typeof kept[field] === 'string') known[field] = kept[field];
  }
  if (kept.gender === '男' || kept.gender === '女') known.gender = kept.gender;
  if (typeof kept.timeRange === 'number') known.timeRange = kept.timeRange;
  return known;
}

function parseRecord(text: string): unknown {
  try {
    return JSON.parse(text) ?? {};
  } catch {
    return {};
  }
}

/**
 * Remembers the conditions until the page is reloaded. Returns them as JSON, which the caller
 * stores in a setting.
 */
export function rememberConditions(conditions: FanTuiConditions, { stars }: SihuaOffer): string {
  const { lu: luStars, quan: quanStars, ke: keStars, ji: jiStars } = stars;
  const record = { luStars, quanStars, keStars, jiStars, ...conditions };
  writeSessionMemory(FANTUI_MEMORY_KEY, record);
  return JSON.stringify(record);
}
