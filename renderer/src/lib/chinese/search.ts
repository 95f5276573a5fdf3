import { s2t, t2s } from './convert';
import { chinese } from './table';

/** The characters that are shown alike once the display is traditional, such as 张 and 張. */
function writtenAs(char: string): string[] {
  const shown = s2t(char);
  const stored = Array.from(chinese.S).filter((_, i) => chinese.T[i] === shown);
  return [char, shown, ...stored];
}

const escaped = (char: string) => `\\u{${char.codePointAt(0)?.toString(16)}}`;

/** Tells whether a text contains the keyword, in any case, in simplified or traditional characters. */
export function textFinder(keyword: string): (text: string | null | undefined) => boolean {
  const classes = Array.from(keyword, (char) => `[${writtenAs(char).map(escaped).join('')}]`);
  const pattern = new RegExp(classes.join(''), 'iu');
  return (text) => pattern.test(text ?? '');
}

/** A keyword as it was typed and in either script, for a search that knows of none. */
export const writingsOf = (keyword: string): string[] => [
  ...new Set([keyword, t2s(keyword), s2t(keyword)]),
];
