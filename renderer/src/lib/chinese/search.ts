import { HAN, s2t, t2s } from './convert';
import { shownInTraditional } from './shown';
import { chinese } from './table';
import { WORDS } from './words';

/** The further forms of single words, such as 余 and 餘; 乾 and 覆 are simplified characters, too. */
const FURTHER_FORMS = Object.keys(WORDS).filter((pair) => !/^(.)\1|[乾覆]/.test(pair));

/** The characters that are shown alike once the display is traditional, such as 张 and 張. */
function writtenAs(char: string): string[] {
  const shown = s2t(char);
  const stored = Array.from(chinese.S).filter((_, i) => chinese.T[i] === shown);
  const further = FURTHER_FORMS.filter((pair) => pair.includes(char)).join('');
  return [char, shown, ...stored, ...further];
}

const escaped = (char: string) => `\\u{${char.codePointAt(0)?.toString(16)}}`;

/** Tells whether a text contains the keyword, in any case, in simplified or traditional characters. */
export function textFinder(keyword: string): (text: string | null | undefined) => boolean {
  const classes = Array.from(keyword, (char) => `[${writtenAs(char).map(escaped).join('')}]`);
  const pattern = new RegExp(classes.join(''), 'iu');
  return (text) => pattern.test(text ?? '');
}

/** A keyword in simplified characters, also one that was typed as the page shows it. */
export const inSimplified = (keyword: string): string =>
  t2s(keyword).replace(
    HAN,
    (char) => FURTHER_FORMS.find(([, shown]) => shown === char)?.[0] ?? char,
  );

/** A keyword as it was typed and in either script, for a search that knows of none. */
export const writingsOf = (keyword: string): string[] => [
  ...new Set([keyword, inSimplified(keyword), s2t(keyword), shownInTraditional(keyword)]),
];
