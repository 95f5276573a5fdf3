/*
 * Checks the helpers behind the covers with fixed examples: how titles are sized, cut and split
 * into columns, how Markdown shrinks to one line, and which colour a seed gets.
 */
import { expect, test } from 'vitest';
import { coverColor } from './coverColor';
import { coverTitle, titleColumns } from './coverTitle';
import { plainMd } from './plainMd';

// At size 9 a character takes 9 · 1.08 = 9.72 pixels, so 138 pixels hold 14. With 15 characters,
// 13 stay and the ellipsis takes the last place.
test.each([
  ['《紫微斗数全书》', '紫微斗数全书', 14],
  ['九个字的书名在这里', '九个字的书名在这里', 12.5],
  ['一二三四五六七八九十一二三四', '一二三四五六七八九十一二三四', 9],
  ['一二三四五六七八九十一二三四五', '一二三四五六七八九十一二三…', 9],
])('%s is shown as %s in size %d', (name, text, size) => {
  expect(coverTitle(name)).toEqual({ text, size });
});

test('a long name is split into several columns', () => {
  expect(titleColumns('紫微斗数')).toEqual(['紫微斗数']);
  expect(titleColumns('一二三四五六七八九十一二三四五')).toEqual([
    '一二三四五六七八九十一二三四',
    '五',
  ]);
});

test.each([
  ['**先定格局**`命宫`', '先定格局命宫'],
  ['# 目录\n\n- 命宫\n- 身宫', '目录 命宫 身宫'],
  ['```\n代码\n```', ''],
  ['- [x] 看三方', '看三方'],
  ['1. *先看* ~~旧法~~\n> 引文', '先看 旧法 引文'],
  ['![图](img/a.svg)见[说明](https://a.b)', '图见说明'],
  ['上文\n\n---\n\n下文', '上文 下文'],
])('%j becomes plain text in one line', (markdown, plain) => {
  expect(plainMd(markdown)).toBe(plain);
});

test('a cover always gets the same colour', () => {
  // Calculated by hand: 66·31+79 = 2125, and 2125 mod 10 = 5.
  expect(coverColor('BO')).toBe('#2f6d78');
});
