/*
 * Pins down which book entries are chosen for a question and how skill documents are shortened to
 * a limit. The first four tests run selectRelevantEntries, three of them on the small BOOK through
 * found and one on generated entries whose lengths decide what fits. The others run clipSkillSmart
 * and renderContentFile, mostly on documents built with section, where title and length decide
 * what is kept.
 */
import type { RawPackEntry } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { selectRelevantEntries } from './relevantEntries';
import { clipSkillSmart, renderContentFile } from './skillText';

const entry = (title: string, originalText: string, more: Partial<RawPackEntry> = {}) => ({
  title,
  originalText,
  ...more,
});

const BOOK = [
  entry('天机', '天机主智，善动。'),
  entry('官禄总论', '看人做事的路数。', { palaceNames: ['官禄'] }),
  entry('紫微', '紫微为帝座，宜有辅弼。'),
  entry('夹宫', '左右两宫夹之。', { section: null, patternNames: ['左右夹命'] }),
];
const found = (question: string, maxChars = 12_000) =>
  selectRelevantEntries(BOOK, question, maxChars);

test('a term finds the entries tagged with it, in the order of the book', () => {
  expect(found('紫微在官禄如何？')).toEqual({
    text: '【官禄总论】\n看人做事的路数。\n\n【紫微】\n紫微为帝座，宜有辅弼。',
    hitCount: 2,
    total: 4,
    matched: ['官禄', '紫微'],
  });
  // 左右夹命 is in none of the lists of terms.ts; it matches because an entry carries it in
  // patternNames.
  expect(found('左右夹命好不好').matched).toEqual(['左右夹命']);
});

test('punctuation between two characters is ignored', () => {
  // 善动 stands in the text of 天机 but is no listed term, so there is a hit while matched stays
  // empty.
  expect(found('善，动')).toMatchObject({ hitCount: 1, matched: [] });
});

test('a question that finds nothing gets the table of contents', () => {
  const { text, hitCount, fallback } = found('');
  expect(text).toMatch(/^【目录】\n天机 \/ 官禄总论 \/ 紫微 \/ 夹宫\n\n【开头条目】\n【天机】/);
  expect({ hitCount, fallback }).toEqual({ hitCount: 4, fallback: true });
});

test('the best entry is taken whole, and the first further one that does not fit ends the list', () => {
  const tagged = (title: string, length: number, ...tags: string[]) =>
    entry(title, '文'.repeat(length), { tags });
  const entries = [
    tagged('一', 50, '化禄'),
    tagged('二', 1500, '化禄', '化权'),
    tagged('三', 1500, '化禄', '化权', '化科'),
    tagged('四', 2500, '化忌', '化科', '自化', '化权'),
  ];
  const titles = (question: string) =>
    selectRelevantEntries(entries, question, 0).text.match(/【.】/g)?.join('');
  // 三 has all three tags. 二 comes next with two, and as it doesn't fit, the list ends there,
  // although 一 has only 50 characters.
  expect(titles('化禄、化权、化科')).toBe('【三】');
  expect(titles('化忌、化权、化科')).toBe('【四】');
  expect(titles('化禄')).toBe('【一】【二】');
});

const section = (title: string, length: number) => `## ${title}\n${'字'.repeat(length)}\n`;
const DOCUMENT = `# 技能\n${section('背景', 3000)}${section('步骤', 800)}${section('输出格式', 500)}`;

test('a skill keeps the section that says what an answer looks like', () => {
  const { text, clipped, omitted } = clipSkillSmart(DOCUMENT, 2000);
  expect(text.match(/^## .+$/gm)).toEqual(['## 输出格式', '## 步骤']);
  // At 900 only one of the two shorter sections fits: 509 characters for the answer format or 807
  // for 步骤. The format wins only if its traditional title is recognised and moved ahead.
  const traditional = clipSkillSmart(DOCUMENT.replace('输出格式', '輸出格式'), 900);
  expect(traditional.text).toMatch(/^## 輸出格式$/m);
  expect({ clipped, omitted }).toEqual({ clipped: true, omitted: ['背景'] });
  expect(text).toContain('已省略 1 个小节：背景。');
});

test('a single section that is too long is cut, a text without sections too', () => {
  // The text before the section takes 3 characters, which leaves 2,997, above the 2,400 that a cut
  // needs. No section is left out, so clipped is false.
  const one = clipSkillSmart(`前言\n${section('方法', 5000)}`, 3000);
  expect(one).toMatchObject({ clipped: false, omitted: [] });
  expect(one.text).toHaveLength(3000);
  expect(clipSkillSmart('字'.repeat(50), 10)).toMatchObject({ clipped: true, omitted: [] });
});

test('files that a skill brings are read like books', () => {
  const chapters = [{ title: '', sections: [{ paras: [{ kind: 'text', text: '一' }] }] }];
  expect(renderContentFile('a.JSON', JSON.stringify({ entries: BOOK.slice(0, 1) }))).toBe(
    '【天机】\n天机主智，善动。',
  );
  expect(renderContentFile('b.json', JSON.stringify({ book: { chapters } }))).toBe('【正文】\n一');
  expect(renderContentFile('c.json', '[1]')).toBe('[1]');
  expect(renderContentFile('d.json', '{')).toBe('{');
});
