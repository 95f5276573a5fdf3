import type { PersonGroupRow, PersonRow, PersonStatRow } from '@vondrel/bridge';
import { getShengxiaoChar, LunarUtil } from '@vondrel/engine';
import { eightCharOf } from '../birth/eightChar';
import { birthOfRow } from '../birth/personInput';
import { wuxingOf } from '../charts/wuxing';

type Counts = Readonly<Record<string, number>>;

export interface ArchiveStats {
  total: number;
  groups: number;
  male: number;
  female: number;
  solar: number;
  lunar: number;
  /** Persons by 生肖. */
  shengxiao: Counts;
  /** Number of characters of each element, and of the persons who have all eight. */
  wuxing: Counts;
  wuxingCount: number;
  /**
   * Number of persons by the branch of 命宫 and of 紫微, and of all persons who have these values.
   */
  mingGong: Counts;
  ziwei: Counts;
  statCount: number;
}

export const DIZHI_12 = LunarUtil.ZHI.slice(1);
/** Starts with 鼠, the animal of the year 4. */
export const SHENGXIAO = DIZHI_12.map((_, i) => getShengxiaoChar(4 + i));
export const WX_KEYS = '金木水火土'.split('');

export function countArchive(
  persons: readonly PersonRow[],
  groups: readonly PersonGroupRow[],
  stats: readonly PersonStatRow[],
): ArchiveStats {
  const female = persons.filter(({ gender }) => gender === 0).length;
  const lunar = persons.filter(({ dateType }) => dateType === 'CN').length;
  const known = persons
    .map(({ bazi }) => baziWuxing(bazi))
    .filter((counts) => counts !== undefined);
  return {
    total: persons.length,
    groups: groups.length,
    male: persons.length - female,
    female,
    solar: persons.length - lunar,
    lunar,
    shengxiao: tally(persons.map(shengxiaoOf)),
    wuxing: Object.fromEntries(
      WX_KEYS.map((key) => [key, known.reduce((sum, counts) => sum + (counts[key] ?? 0), 0)]),
    ),
    wuxingCount: known.length,
    mingGong: palaceDist(stats, 'mingDizhi'),
    ziwei: palaceDist(stats, 'ziweiDizhi'),
    statCount: stats.length,
  };
}

function tally(keys: readonly (string | null | undefined)[]): Counts {
  const counts: Record<string, number> = {};
  for (const key of keys) if (key) counts[key] = (counts[key] ?? 0) + 1;
  return counts;
}

function palaceDist(stats: readonly PersonStatRow[], key: 'mingDizhi' | 'ziweiDizhi'): Counts {
  return tally(stats.map((row) => row[key]));
}

/** Uses the year pillar, so that a birth in January gets the same animal as in its chart. */
export function shengxiaoOf(person: PersonRow): string | undefined {
  const branch = DIZHI_12.indexOf(person.bazi?.[1] ?? '');
  return branch < 0 ? shengxiaoOfBirth(person) : SHENGXIAO[branch];
}

/** For persons whose pillars are not stored yet. */
function shengxiaoOfBirth(person: PersonRow): string | undefined {
  const year = Number.parseInt(person.bornDate ?? '', 10);
  if (!year) return undefined;
  try {
    const birth = birthOfRow(person);
    return getShengxiaoChar(birth ? eightCharOf(birth, {}).getLunar().yearExact : year);
  } catch {
    // The calendar has no such day.
    return getShengxiaoChar(year);
  }
}

/** Counts the characters of each element. Undefined if there are none. */
export function baziWuxing(bazi: string | null): Counts | undefined {
  const elements = (bazi ?? '').split('').map(wuxingOf);
  if (!elements.some(Boolean)) return undefined;
  return { ...Object.fromEntries(WX_KEYS.map((key) => [key, 0])), ...tally(elements) };
}
