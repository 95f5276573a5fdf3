/*
 * Checks that a keyword finds a text whichever script either of them is written in, and that names
 * compare the same way. The pairs run in both directions because the pattern is built from one
 * side only.
 */
import { expect, test } from 'vitest';
import { isSameName, textFinder, writingsOf } from './search';
import { shownInTraditional } from './shown';

test.each([
  ['紫微斗数要义'],
  ['其余的关系'],
  ['历史与农历'],
  ['复制'],
  ['于谦'],
  ['覆盖'],
  ['天山遁'],
  ['相克为用'],
])('%s is found in the characters that a traditional page shows', (text) => {
  expect(textFinder(shownInTraditional(text))(text)).toBe(true);
  expect(writingsOf(shownInTraditional(text))).toContain(text);
});

test.each([
  ['家裡', '家里'],
  ['看著辦', '看着办'],
  ['臺北', '台北'],
  ['瞭解', '了解'],
  ['痊癒', '痊愈'],
  ['輪迴', '轮回'],
  ['乾洗', '干洗'],
  ['回覆', '回复'],
  ['家里', '家裏'],
  ['壟', '垅'],
  ['ABC 合夥', 'abc 合伙'],
])('%s and %s are the same text', (typed, stored) => {
  // The surrounding characters show that the finder matches inside a text, while `isSameName`
  // below has to match the whole name.
  expect([textFinder(typed)(`在${stored}。`), textFinder(stored)(`在${typed}。`)]).toEqual([
    true,
    true,
  ]);
  expect([isSameName(typed, stored), isSameName(stored, typed)]).toEqual([true, true]);
});

// A lone 乾 matches only itself and a lone 干 leaves 乾 out, though inside longer keywords they are
// interchangeable. The dot is escaped to its code point and so matches literally.
test('similar texts are not the same', () => {
  expect(textFinder('乾')('天干')).toBe(false);
  expect(textFinder('干')('乾宫')).toBe(false);
  expect(textFinder('a.c')('abc')).toBe(false);
  expect(isSameName('客户', '老客戶')).toBe(false);
  expect(isSameName('财运', '财源')).toBe(false);
});
