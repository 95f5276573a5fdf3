/*
 * Checks how matches are marked in rendered text and which sections a search keeps. The cases
 * include matches that cross bold words, differ in case, or mix traditional and simplified
 * characters.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { highlight } from './highlight';
import { countSections, searchHelp } from './search';

test.each([
  ['先点**引用案例**，再问', '案例', '先点<b>引用<mark>案例</mark></b>，再问'],
  ['先点**引用案例**，再问', '点引用', '先<mark>点</mark><b><mark>引用</mark>案例</b>，再问'],
  ['自带 `BYOK` 与 byok', ' byok ', '自带 <code><mark>BYOK</mark></code> 与 <mark>byok</mark>'],
  ['先看命宮里的**化忌**', '裏的化忌', '先看命宮<mark>里的</mark><b><mark>化忌</mark></b>'],
  ['两颗**星**', '**', '两颗<b>星</b>'],
])('%s, searched for %s', (text, query, drawn) => {
  expect(renderToStaticMarkup(highlight(text, query))).toBe(drawn);
});

test('a search keeps only the sections that contain the query', () => {
  const found = searchHelp('真太阳时') ?? [];
  expect(found.map(({ id }) => id)).toContain('start');
  expect(countSections(found)).toBeLessThan(10);
  expect(searchHelp('真太陽時')).toEqual(found);
  // A blank query gives null, while one without hits gives an empty array; Help tells the two
  // apart.
  expect([searchHelp('  '), searchHelp('快速上手'), searchHelp('*')]).toEqual([null, [], []]);
});
