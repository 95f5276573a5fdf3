/*
 * Checks the pure functions behind the pickers and the question text: list limits, merging,
 * grouping, validation and the skill prompt. They need no rendering or bridge calls, so plain
 * values go in and results are compared directly.
 */
import { expect, test } from 'vitest';
import { customSkillIdOfAssetId, validateCustomSkill, withCustomSkillPrompt } from './customSkill';
import { officialSkills } from './officialSkills';
import { addRefBook, toggleRefBook } from './refBooks';
import { assetTypeTabs } from './studyAssetGroup';

test('at most four reference books can be chosen, each only once', () => {
  const book = (assetId: string) => ({ assetId, name: assetId });
  const four = ['a', 'b', 'c', 'd'].map(book);
  // `toBe` demands the same array, so a refused book does not look like a change to React.
  expect(addRefBook(four, book('e'))).toBe(four);
  // Three books leave room for a fourth, so here it is the duplicate that is refused.
  expect(addRefBook(four.slice(1), book('b'))).toHaveLength(3);
  // Removing must work on a full list too.
  expect(toggleRefBook(four, book('a'))).toEqual(four.slice(1));
});

// A `minCharts` of 0 counts as lacking, so the later 2 fills it, while the first name stays. The
// row without an id is dropped.
test('two rows of the same skill are merged', () => {
  expect(
    officialSkills([
      { assetId: 'x', name: '合盘', minCharts: 0 },
      { name: '无名' },
      { assetId: 'x', name: '别名', minCharts: 2, category: 'BAZI' },
    ]),
  ).toEqual([{ assetId: 'x', name: '合盘', minCharts: 2, category: 'BAZI' }]);
});

test('rows are grouped by category; unknown categories come last', () => {
  const rows = ['BAZI', 'ZIWEI', null, 'FENGSHUI', 'OTHER'].map((category, i) => ({
    assetId: String(i),
    name: '',
    category,
  }));
  // `null`, FENGSHUI and OTHER share the last tab, which makes 3. Known categories keep the order
  // in which the rows bring them.
  expect(assetTypeTabs(rows).map(({ key, rows: own }) => [key, own.length])).toEqual([
    ['__all__', 5],
    ['BAZI', 1],
    ['ZIWEI', 1],
    ['__other__', 3],
  ]);
});

// The length of the content is counted untrimmed: 20000 characters and a space give 20001. The
// last case sits exactly on the limits and passes.
test.each([
  ['', '', 'x', '请填写技能标题'],
  ['字'.repeat(65), '', 'x', '标题最多 64 字'],
  ['字'.repeat(64), '字'.repeat(129), 'x', '描述最多 128 字'],
  ['名', '', ' ', '请填写技能内容（正文会原样注入给 AI）'],
  ['名', '', `${'字'.repeat(20_000)} `, '内容最多 20000 字（当前 20001 字）'],
  ['字'.repeat(64), '', '字'.repeat(20_000), ''],
])('validation of the user’s own skill: %#', (name, subtitle, content, message) => {
  expect(validateCustomSkill(name, subtitle, content)).toBe(message);
});

test('the user’s own skill is put before the question', () => {
  expect(withCustomSkillPrompt('问', { name: ' ', content: ' 先看命宫 ' })).toMatch(
    /^【方法论：自建技能】.+\n先看命宫\n\n【问题】\n问$/,
  );
  expect(withCustomSkillPrompt('问', { name: '空', content: ' ' })).toBe('问');
  // An id needs the prefix and a number above zero.
  const ids = ['custom:12', 'custom:0', 'custom:x', 'book:12'].map(customSkillIdOfAssetId);
  expect(ids).toEqual([12, undefined, undefined, undefined]);
});
