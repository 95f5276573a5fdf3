/*
 * Pins down how the stored list is read: unknown names are dropped, the fixed order wins over the
 * written one, and a list without valid keys means all four.
 */
import { expect, test } from 'vitest';
import { paipanAllowsShushu, parsePaipanList } from './paipanList';

const ALL = ['ziwei', 'char8', 'liuyao', 'qimen'];

test.each([
  [undefined, ALL],
  ['', ALL],
  ['tarot', ALL],
  [' qimen , liuyao,x', ['liuyao', 'qimen']],
])('the list %j offers %j', (raw, keys) => {
  expect(parsePaipanList(raw)).toEqual(keys);
});

test('a list without birth charts does not restrict them elsewhere', () => {
  expect(paipanAllowsShushu('liuyao,qimen', 'char8')).toBe(true);
  expect(paipanAllowsShushu('char8', 'ziwei')).toBe(false);
});
