import type { NoteCountRow, PersonRow, PersonStatRow } from '@vondrel/bridge';
import type { AppState } from '../../app';
import { bornDateText, GROUP_UNGROUPED, personGroupIdOf } from '../../archive/list/archiveItems';
import { textFinder } from '@vondrel/bridge/chinese';

/** One person of the table, with the stored results of their chart. */
export interface PersonEntry {
  row: PersonRow;
  groupId: number | null;
  mingDizhi: string;
  ziweiDizhi: string;
  notes: number;
}

const SORT_KEYS = [
  'name',
  'gender',
  'bornDate',
  'dateType',
  'bazi',
  'mingDizhi',
  'ziweiDizhi',
  'updateTime',
] as const;
export type SortKey = (typeof SORT_KEYS)[number];

export interface Sorting {
  key: SortKey;
  direction: 'asc' | 'desc';
}

export interface RowFilter {
  /** Null for all persons, `GROUP_UNGROUPED` for those without a group. */
  groupId: number | null;
  keyword: string;
  branches: AppState['libraryFilter'];
}

export function personEntries(
  persons: readonly PersonRow[],
  stats: readonly PersonStatRow[],
  noteCounts: readonly NoteCountRow[] = [],
): PersonEntry[] {
  const statOf = new Map(stats.map((stat) => [stat.uid, stat]));
  const notesOf = new Map(noteCounts.map(({ personUid, count }) => [personUid, count]));
  return persons.map((row) => ({
    row,
    groupId: personGroupIdOf(row),
    mingDizhi: statOf.get(row.uid)?.mingDizhi ?? '',
    ziweiDizhi: statOf.get(row.uid)?.ziweiDizhi ?? '',
    notes: notesOf.get(row.uid) ?? 0,
  }));
}

function textOf(entry: PersonEntry, key: SortKey): string {
  const value = key === 'mingDizhi' || key === 'ziweiDizhi' ? entry[key] : entry.row[key];
  return String(value ?? '');
}

type Ranks = ReadonlyMap<string, number>;

/** Sorts one list. Texts are compared only once for each column, not every time. */
export function personSorter(entries: readonly PersonEntry[]): (sorting: Sorting) => PersonEntry[] {
  const ranks = new Map<SortKey, Ranks>();
  const ranksOf = (key: SortKey): Ranks => {
    const texts = new Set(entries.map((entry) => textOf(entry, key)));
    texts.delete('');
    // Sorts Chinese characters by pinyin. The first collator of a page is slow to create, so it is
    // made here and not before the first frame.
    const { compare } = new Intl.Collator('zh');
    return new Map([...texts].sort(compare).map((text, rank) => [text, rank]));
  };
  return ({ key, direction }) => {
    const known = ranks.get(key) ?? ranksOf(key);
    ranks.set(key, known);
    const sign = direction === 'asc' ? 1 : -1;
    return entries
      .map((entry) => ({ entry, rank: known.get(textOf(entry, key)) }))
      .sort((a, b) => {
        if (a.rank === undefined || b.rank === undefined) {
          return Number(a.rank === undefined) - Number(b.rank === undefined);
        }
        return sign * (a.rank - b.rank);
      })
      .map(({ entry }) => entry);
  };
}

/** The entries that pass the filter, in the same order. */
export function filterEntries(
  entries: readonly PersonEntry[],
  { groupId, keyword, branches }: RowFilter,
): readonly PersonEntry[] {
  const isWanted = textFinder(keyword.trim());
  // Users type pillars with spaces, but they are stored without.
  const hasPillars = textFinder(keyword.replace(/\s/g, ''));
  const isBirth = textFinder(asStoredDate(keyword.trim()));
  const group = groupId === GROUP_UNGROUPED ? null : groupId;
  return entries.filter((entry) => {
    if (groupId !== null && entry.groupId !== group) return false;
    if (branches?.ming && entry.mingDizhi !== branches.ming) return false;
    if (branches?.ziwei && entry.ziweiDizhi !== branches.ziwei) return false;
    const { name, bazi, bornDate } = entry.row;
    const births = [bornDate, bornDateText(entry.row)];
    return hasPillars(bazi) || [name, ...births].some(isWanted) || births.some(isBirth);
  });
}

/** 1990年5月3日, 1990/5/3 and 19900503 as births are stored: 1990-05-03. */
const asStoredDate = (typed: string): string =>
  typed
    .replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3')
    // Otherwise 5月 would also be found in the year 1905.
    .replace(/^(?=[闰閏]?\d+月)/, '-')
    .replace(/(\d)\s*[年月/.]\s*/g, '$1-')
    .replace(/(-\d+)日/, '$1')
    .replace(/(?<!\d)\d(?!\d)/g, '0$&');
