/*
 * Runs the forms on sample replies to fix what they accept, correct and refuse. The `topic` form
 * is tried alone first and then as the row of `rows`, `list` and `record`, where misfits are
 * dropped, reported or read as empty. Records are corrected in place, so a test that reads the
 * same data twice has to build it anew.
 */
import { expect, test } from 'vitest';
import {
  flag,
  given,
  id,
  ifGiven,
  key,
  list,
  number,
  optional,
  record,
  rows,
  words,
} from './forms';

/**
 * `fee` throws if it is sent but unreadable, while `views` then just counts as missing.
 */
const topic = record({
  no: key,
  fee: ifGiven(number),
  views: optional(number),
  title: words,
  isOpen: ifGiven(flag, false),
});

// "1.2万" is not a number to `Number`, so `views` becomes undefined instead of failing the row.
test.each([
  [
    { no: 7, fee: '12.50', views: '3' },
    { no: '7', fee: 12.5, views: 3 },
  ],
  [
    { no: 'a', fee: null, views: '1.2万', title: { zh: '问' } },
    { no: 'a', fee: undefined, views: undefined, title: '', isOpen: false },
  ],
  [
    { no: 'a', title: 2024, isOpen: 1, later: [null] },
    { title: '2024', isOpen: true, later: [null] },
  ],
  [
    { no: 'a', fee: '', isOpen: '' },
    { fee: undefined, isOpen: false },
  ],
])('%#: reads what a page needs', (sent, expected) => {
  expect(topic(sent)).toMatchObject(expected);
});

// null is read as a record without fields, so it fails only at `no`; a list is refused as a whole.
test.each([
  [null, 'no 不是文字'],
  [[], '不是一组数据'],
  [{}, 'no 不是文字'],
  [{ no: '' }, 'no 不是编号'],
  [{ no: 'a', fee: '很多' }, 'fee 不是数字'],
  [{ no: 'a', isOpen: 'yes' }, 'isOpen 不是数字'],
])('%#: refuses %o', (sent, reason) => {
  expect(() => topic(sent)).toThrow(reason);
});

test('a long id stays as it was sent', () => {
  // As a number the first id would be rounded to 9007199254740992.
  expect(['9007199254740993', 7].map(id)).toEqual(['9007199254740993', 7]);
});

test('a broken row is left out of a list that is only shown, unless all are broken', () => {
  // A function, because reading writes corrected fields into the rows.
  const sent = () => [{ no: 'a' }, null, { no: 'b' }, {}];
  expect(rows(topic)(sent()).map(({ no }) => no)).toEqual(['a', 'b']);
  expect(rows(topic)([])).toEqual([]);
  // With no readable row left, `rows` hands the data to `list`, which names the first misfit by
  // its index.
  expect(() => rows(topic)([null, {}])).toThrow('0 不是数据');
  expect(() => list(topic)(sent())).toThrow('1 不是数据');
});

test('a missing list or record is empty, unless it has to be given', () => {
  const page = record({ list: rows(topic), chosen: list(topic) });
  for (const sent of [undefined, null, {}, { list: null }])
    expect(page(sent)).toEqual({ list: [], chosen: [] });
  expect(() => given(page)(null)).toThrow('不是数据');
});
