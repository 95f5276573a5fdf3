/*
 * Checks sorting and filtering on one small set of persons, whose gaps are deliberate: a missing
 * name, missing births, missing or empty chart results. Each table row gives the sorting or filter
 * and the names expected, in order. Equal entries must keep the order of the list, so that order
 * matters to the expectations.
 */
import type { PersonRow, PersonStatRow } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { GROUP_UNGROUPED } from '../../archive/list/archiveItems';
import {
  filterEntries,
  personEntries,
  personSorter,
  type RowFilter,
  type Sorting,
} from './personRows';

/**
 * The uid is the name unless overridden, which lets the stats refer to persons by name.
 */
const person = (name: string, rest: Partial<PersonRow> = {}) =>
  ({
    uid: name,
    name,
    bornDate: '',
    gender: 1,
    dateType: 'EN',
    groupId: null,
    ...rest,
  }) as PersonRow;

// As the store lists them: the latest first.
const entries = personEntries(
  [
    person('张三', { gender: 0, groupId: 3, bazi: '甲子乙丑丙寅丁卯' }),
    person('安琪', {
      dateType: 'CN',
      monthType: 'RUN',
      bornDate: '2020-04-10 08:07',
      groupId: '3' as never,
    }),
    person('李四', { bornDate: '1990-05-03 08:07' }),
    person('', { uid: 'x' }),
    person('陈晨', { gender: 0 }),
  ],
  [
    { uid: '张三', mingDizhi: '午', ziweiDizhi: '子' },
    { uid: '李四', mingDizhi: '丑', ziweiDizhi: '子' },
    { uid: '陈晨', mingDizhi: '', ziweiDizhi: null },
  ] as PersonStatRow[],
);
/**
 * Shows the person without a name as ?, so that their place is checked as well.
 */
const names = (rows: readonly { row: PersonRow }[]) =>
  rows.map(({ row }) => row.name || '?').join(' ');

// Names go by pinyin: an, chen, li, zhang. Empty values stay last in both directions, as 安琪, ? and
// 陈晨 do for `mingDizhi`, where just the two known ones swap.
test.each<[Sorting['key'], Sorting['direction'], string]>([
  ['name', 'asc', '安琪 陈晨 李四 张三 ?'],
  ['name', 'desc', '张三 李四 陈晨 安琪 ?'],
  ['mingDizhi', 'asc', '李四 张三 安琪 ? 陈晨'],
  ['mingDizhi', 'desc', '张三 李四 安琪 ? 陈晨'],
  ['gender', 'asc', '张三 陈晨 安琪 李四 ?'],
  ['dateType', 'asc', '安琪 张三 李四 ? 陈晨'],
])('sorted by %s, %s', (key, direction, expected) => {
  expect(names(personSorter(entries)({ key, direction }))).toBe(expected);
});

// Dates are rewritten before the search: 5月3日 becomes -05-03, which is part of 1990-05-03. 20月
// becomes -20-, and its leading hyphen keeps it from matching the year 2020. The group of 安琪 is
// stored as the text 3, yet must match the number.
test.each<[string, Partial<RowFilter>, string]>([
  ['a group', { groupId: 3 }, '张三 安琪'],
  ['no group', { groupId: GROUP_UNGROUPED }, '李四 ? 陈晨'],
  ['part of the eight characters', { keyword: ' 丙寅 ' }, '张三'],
  ['pillars with blanks in between', { keyword: '甲子 乙丑 丙寅' }, '张三'],
  ['traditional characters', { keyword: '張三' }, '张三'],
  ['a pillar as it is shown in them', { keyword: '乙醜' }, '张三'],
  ['part of the birth date', { keyword: '05-03' }, '李四'],
  ...['1990-5-3', '1990/05/03', '1990.5.3', '19900503', '1990年5月3日', '5月3日', '1990年'].map(
    (keyword): [string, Partial<RowFilter>, string] => [keyword, { keyword }, '李四'],
  ),
  ['a month that is no year', { keyword: '20月' }, ''],
  ['a leap month', { keyword: '闰04' }, '安琪'],
  ['a leap month in words', { keyword: '閏4月10日' }, '安琪'],
  ['a month, leap or not', { keyword: '2020-04' }, '安琪'],
  ['what is no text but a pattern', { keyword: '.' }, ''],
  ['a branch of 紫微', { branches: { ziwei: '子' } }, '张三 李四'],
  ['both branches', { branches: { ziwei: '子', ming: '丑' } }, '李四'],
  ['a group and a keyword', { groupId: 3, keyword: '琪' }, '安琪'],
])('filtered by %s', (_what, filter, expected) => {
  // Lets everyone pass. It has to be spread first, so that the fields of the case override it.
  const everyone = { groupId: null, keyword: '', branches: null };
  expect(names(filterEntries(entries, { ...everyone, ...filter }))).toBe(expected);
});
