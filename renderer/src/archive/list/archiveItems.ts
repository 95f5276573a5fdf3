/*
 * Converts person and qimen rows into the common shape that the archive lists display, and groups
 * persons for the filter chips. Every value passes through `textOf` first, so null, missing and
 * blank values look the same to the code after it. Rows are sorted before they are converted, and
 * each item keeps its row for opening the record. Counting and filtering both use
 * `personGroupIdOf`, so a chip's number matches the rows it shows.
 */
import type { PersonGroupRow, PersonRow, QimenCaseBrief } from '@vondrel/bridge';

export interface ArchiveItem<Row> {
  /** Unique within the list. */
  key: string;
  title: string;
  /** May be empty. */
  meta: string;
  tag?: string;
  /** The whole row, which is needed to open the record. */
  row: Row;
}

/** Id that stands for persons without a group. */
export const GROUP_UNGROUPED = -1;

export interface GroupChip {
  /** Null for all persons. */
  id: number | null;
  label: string;
  count: number;
}

const GENDER_TEXT: Readonly<Record<string, string>> = { 0: '女', 1: '男' };
export const DATE_TYPE_TEXT: Readonly<Record<string, string>> = { CN: '农历', EN: '公历' };

/** The birth date as stored, with a leap month marked: 2020-闰04-10 08:07. */
export function bornDateText({
  bornDate,
  dateType,
  monthType,
}: Pick<PersonRow, 'bornDate' | 'dateType' | 'monthType'>): string {
  const date = textOf(bornDate);
  // Only the first hyphen is replaced, the one before the month: 2020-04-10 becomes 2020-闰04-10.
  return dateType === 'CN' && monthType === 'RUN' ? date.replace('-', '-闰') : date;
}

/** The same with the calendar, for lists without a column for it: 农历2020-闰04-10 08:07. */
export function bornText(row: Parameters<typeof bornDateText>[0]): string {
  const date = bornDateText(row);
  // An empty date stays empty, so the calendar never stands alone.
  return date && row.dateType === 'CN' ? `农历${date}` : date;
}

/**
 * With `??` a 0 survives as '0', which the lookup of the gender text needs.
 */
const textOf = (value: string | number | null | undefined) => String(value ?? '').trim();
const joined = (parts: readonly string[]) => parts.filter(Boolean).join(' · ');

/** Newest first; rows of the same time keep their order. */
function newestFirst<Row>(rows: readonly Row[], timeOf: (row: Row) => string | null): Row[] {
  const timed = rows.map((row) => ({ row, time: textOf(timeOf(row)) }));
  // Times are compared as text, which follows the calendar only if all have the same layout with
  // the year first. Rows without a time are empty texts and come last.
  timed.sort((a, b) => (a.time < b.time ? 1 : a.time > b.time ? -1 : 0));
  return timed.map(({ row }) => row);
}

export function personArchiveItems(persons: readonly PersonRow[]): ArchiveItem<PersonRow>[] {
  // The index is the place after sorting. It makes a key for a row without a uid, so such a key
  // can change when the order does.
  return newestFirst(persons, ({ updateTime }) => updateTime).map((row, index) => {
    // An unknown type is shown as it is, while an empty one gives no tag.
    const dateType = textOf(row.dateType);
    return {
      key: textOf(row.uid) || `#${index}`,
      title: textOf(row.name) || '未命名',
      meta: joined([GENDER_TEXT[textOf(row.gender)] ?? '', bornDateText(row), textOf(row.bazi)]),
      tag: (DATE_TYPE_TEXT[dateType] ?? dateType) || undefined,
      row,
    };
  });
}

export function qimenArchiveItems(cases: readonly QimenCaseBrief[]): ArchiveItem<QimenCaseBrief>[] {
  return newestFirst(cases, ({ askTime }) => askTime).map((row, index) => ({
    key: textOf(row.uid) || `#${index}`,
    title: textOf(row.title) || textOf(row.question) || '未命名',
    meta: joined([textOf(row.askTime), textOf(row.siZhu)]),
    tag: textOf(row.category) || undefined,
    row,
  }));
}

/**
 * Any `max` that is not finite, Infinity included, gives an empty list.
 */
export function capItems<Item>(items: readonly Item[], max: number): Item[] {
  return Number.isFinite(max) ? items.slice(0, Math.max(0, Math.floor(max))) : [];
}

/** Old rows may have the id as text. */
export function personGroupIdOf({ groupId }: Pick<PersonRow, 'groupId'>): number | null {
  const text = textOf(groupId);
  // The empty text has to be excluded first, because `Number('')` is 0 and would pass as a group
  // id.
  return text !== '' && Number.isFinite(Number(text)) ? Number(text) : null;
}

export function groupChips(
  groups: readonly PersonGroupRow[],
  persons: readonly PersonRow[],
): GroupChip[] {
  // Persons without a group are counted under null, not under `GROUP_UNGROUPED`.
  const counts = new Map<number | null, number>();
  for (const person of persons) {
    const id = personGroupIdOf(person);
    counts.set(id, (counts.get(id) ?? 0) + 1);
  }
  const ungrouped = counts.get(null) ?? 0;
  return [
    { id: null, label: '全部命盘', count: persons.length },
    ...groups.map(({ id, groupName }) => ({
      id,
      label: textOf(groupName) || '未命名分组',
      count: counts.get(id) ?? 0,
    })),
    ...(ungrouped > 0 ? [{ id: GROUP_UNGROUPED, label: '未分组', count: ungrouped }] : []),
  ];
}

export function filterByGroup(
  persons: readonly PersonRow[],
  groupId: number | null,
): readonly PersonRow[] {
  if (groupId === null) return persons;
  // The chip's -1 is translated back to the null that `personGroupIdOf` returns for these persons.
  const wanted = groupId === GROUP_UNGROUPED ? null : groupId;
  return persons.filter((person) => personGroupIdOf(person) === wanted);
}
