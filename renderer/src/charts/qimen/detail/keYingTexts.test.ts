/*
 * Checks the phrases for how two parts of a palace act on each other, joined from element chain,
 * relation and side note, along with the splitting of compound names.
 */
import { expect, test } from 'vitest';
import { nameTags, relPhrase, shengSideNote, wuXingChainOf } from './keYingTexts';

/** The door is the subject. */
test.each([
  ['克', 'in', '开门', '天英', '金', '火', '火克金 → 天英克开门'],
  ['生', 'out', '伤门', '天英', '木', '火', '木生火 → 伤门生天英（门力泄于星）'],
  ['生', 'in', '生门', '天英', '土', '火', '火生土 → 天英生生门（星力耗于门）'],
  ['比和', 'both', '杜门', '天冲', '木', '木', '杜门与天冲比和'],
] as const)('%s %s of %s and %s', (type, direction, door, star, doorWx, starWx, text) => {
  const chain = wuXingChainOf(type, direction, doorWx, starWx);
  const phrase = relPhrase(type, direction, door, star) + shengSideNote(type, direction);
  // 比和 has an empty chain, and the && then drops the arrow too, leaving the phrase alone.
  expect((chain && `${chain} → `) + phrase).toBe(text);
});

test('stems that act on each other', () => {
  expect(relPhrase('合', 'both', '乙', '庚')).toBe('乙与庚合');
  expect(relPhrase('冲', 'out', '乙', '辛')).toBe('乙辛相冲');
  expect(nameTags('太白同宫、战格')).toEqual(['太白同宫', '战格']);
});
