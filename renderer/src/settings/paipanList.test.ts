import { expect, test } from 'vitest';
import { paipanAllowsShushu, parsePaipanList, togglePaipanKey } from './paipanList';

const ALL = ['ziwei', 'char8', 'liuyao', 'qimen'];

test.each([
  [undefined, ALL],
  ['', ALL],
  ['tarot', ALL],
  [' qimen , liuyao,x', ['liuyao', 'qimen']],
])('the list %j offers %j', (raw, keys) => {
  expect(parsePaipanList(raw)).toEqual(keys);
});

test('the last picked system stays', () => {
  expect(togglePaipanKey(['qimen'], 'qimen')).toEqual(['qimen']);
  expect(togglePaipanKey(['qimen'], 'ziwei')).toEqual(['ziwei', 'qimen']);
  expect(togglePaipanKey(['ziwei', 'qimen'], 'ziwei')).toEqual(['qimen']);
});

test('a list without birth charts forbids none elsewhere', () => {
  expect(paipanAllowsShushu('liuyao,qimen', 'char8')).toBe(true);
  expect(paipanAllowsShushu('char8', 'ziwei')).toBe(false);
});
