import { HAN, s2t, t2s } from './convert';
import { shownInTraditional } from './shown';
import { chinese } from './table';
import { WORDS } from './words';

/**
 * Forms that a character has only in certain words, such as 餘 for 余. Pairs with 乾 or 覆 are left
 * out, because these are simplified characters, too.
 */
const FURTHER_FORMS = Object.keys(WORDS).filter((pair) => !/^(.)\1|[乾覆]/.test(pair));

/** All characters that look the same on a traditional page, such as 张 and 張. */
function writtenAs(char: string): string[] {
  const shown = s2t(char);
  const stored = Array.from(chinese.S).filter((_, i) => chinese.T[i] === shown);
  const further = FURTHER_FORMS.filter((pair) => pair.includes(char)).join('');
  return [char, shown, ...stored, ...further];
}

const escaped = (char: string) => `\\u{${char.codePointAt(0)?.toString(16)}}`;

/**
 * Returns a function that tells whether a text contains the keyword, in any case, in simplified or
 * traditional characters.
 */
export function textFinder(keyword: string): (text: string | null | undefined) => boolean {
  const classes = Array.from(keyword, (char) => `[${writtenAs(char).map(escaped).join('')}]`);
  const pattern = new RegExp(classes.join(''), 'iu');
  return (text) => pattern.test(text ?? '');
}

/** Converts a keyword to simplified characters, also from the forms that the page shows. */
export const inSimplified = (keyword: string): string =>
  t2s(keyword).replace(
    HAN,
    (char) => FURTHER_FORMS.find(([, shown]) => shown === char)?.[0] ?? char,
  );

/**
 * The keyword as typed, in simplified and in traditional characters, for searches that don't
 * convert.
 */
export const writingsOf = (keyword: string): string[] => [
  ...new Set([keyword, inSimplified(keyword), s2t(keyword), shownInTraditional(keyword)]),
];
