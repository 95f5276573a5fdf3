/*
 * Checks how stored rows become list items and group chips, with incomplete and oddly typed values
 * among them. The functions are pure, so plain objects serve as rows.
 */
import type { PersonGroupRow, PersonRow, QimenCaseBrief } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import {
  capItems,
  filterByGroup,
  GROUP_UNGROUPED,
  groupChips,
  personArchiveItems,
  qimenArchiveItems,
} from './archiveItems';

/**
 * The cast allows partial rows and values of other types, such as a group id stored as text.
 */
const person = (row: Partial<Record<keyof PersonRow, unknown>>) => row as unknown as PersonRow;

test('persons are listed with their birth data, the latest first', () => {
  const items = personArchiveItems([
    person({
      uid: 'a',
      name: '甲',
      gender: 1,
      bornDate: '1990-05-03 08:07',
      updateTime: '2026-01',
    }),
    person({ uid: '', name: ' ', gender: 0, bazi: '甲子', dateType: 'CN', updateTime: '2026-02' }),
    person({ uid: 'c', name: '丙', dateType: 'XX', updateTime: '2026-01' }),
  ]);
  // The row without a uid gets its key from the place after sorting, hence `#0` although it was
  // given second. The other two have the same time and stay in their order.
  expect(items.map(({ key, title, meta, tag }) => [key, title, meta, tag])).toEqual([
    ['#0', '未命名', '女 · 甲子', '农历'],
    ['a', '甲', '男 · 1990-05-03 08:07', undefined],
    ['c', '丙', '', 'XX'],
  ]);
});

test('qimen cases are listed by their title or question', () => {
  const cases = [
    { uid: 'a', question: '何时动身', askTime: '2026-01-01 08:00', siZhu: '' },
    { uid: 'b', title: '出行', askTime: '2026-01-02 08:00', siZhu: '丙午', category: '其他' },
  ] as unknown as QimenCaseBrief[];
  const items = qimenArchiveItems(cases).map(({ title, meta, tag }) => [title, meta, tag]);
  expect(items).toEqual([
    ['出行', '2026-01-02 08:00 · 丙午', '其他'],
    ['何时动身', '2026-01-01 08:00', undefined],
  ]);
  // 1.9 is rounded down to one item; a negative number and NaN both give none.
  expect([capItems(items, 1.9), capItems(items, -1), capItems(items, Number.NaN)]).toEqual([
    [items[0]],
    [],
    [],
  ]);
});

test('persons are counted and shown by group', () => {
  const groups = [
    { id: 3, groupName: '家人' },
    { id: 4, groupName: '' },
  ] as PersonGroupRow[];
  // 3 and '3' are the same group, null and a blank are no group, and 9 is a group that is not
  // listed. That person counts only in the total, so 2 + 0 + 2 is less than 5.
  const persons = [3, '3', null, ' ', 9].map((groupId) => person({ groupId }));
  expect(groupChips(groups, persons).map(({ label, count }) => `${label} ${count}`)).toEqual([
    '全部命盘 5',
    '家人 2',
    '未命名分组 0',
    '未分组 2',
  ]);
  // The first two persons both have a group, so the chip for those without one is missing.
  expect(groupChips(groups, persons.slice(0, 2))).toHaveLength(3);
  const found = [null, 3, GROUP_UNGROUPED].map((id) => filterByGroup(persons, id).length);
  expect(found).toEqual([5, 2, 2]);
});
