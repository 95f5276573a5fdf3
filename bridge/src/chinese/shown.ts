import { HAN, s2t } from './convert';
import { typedInTraditional } from './typed';
import { SURNAMES, TITLES, WORDS } from './words';

interface Word {
  text: string;
  /** The index of the character in `text`. */
  place: number;
  /** The traditional form of the character in this word. */
  shown: string;
  /** The word is the character between any marks. */
  isAlone: boolean;
}

/** For characters with several traditional forms: the words that decide, the longest first. */
const wordsOf = new Map<string, Word[]>();
for (const [[char = '', shown = ''], words] of Object.entries(WORDS)) {
  const list = wordsOf.get(char) ?? [];
  wordsOf.set(char, list);
  for (const text of words.trim().split(/\s+/)) {
    for (let place = 0; place < text.length; place++) {
      if (text[place] === char) list.push({ text, place, shown, isAlone: text === `^${char}$` });
    }
  }
}
for (const list of wordsOf.values()) list.sort((a, b) => b.text.length - a.text.length);

/** Surnames whose form differs from that of the word, before a title or after 姓. */
const surnames = new RegExp(
  Object.entries(SURNAMES)
    .map(
      ([[char], endings]) =>
        `${char}(?:(?<![${endings}]${char})(?=${TITLES})|(?<=(?<!百)姓${char}))`,
    )
    .join('|'),
  'g',
);
const surnameForms = new Map(Object.keys(SURNAMES).map(([char = '', shown = '']) => [char, shown]));

const singles = new Map<string, string>();

function shownAlone(char: string): string {
  const known = singles.get(char) ?? s2t(char);
  singles.set(char, known);
  return known;
}

/**
 * Converts a text to traditional characters, by the words they stand in: 天干, but 能幹. The length
 * stays the same, and so do the names of persons and what was typed in traditional characters.
 */
export function shownInTraditional(text: string, names: readonly string[] = []): string {
  const whole = `^${text}$`;
  let shown = text.replace(HAN, (char, at: number) => {
    const word = wordsOf
      .get(char)
      ?.find(
        (each) =>
          whole.startsWith(each.text, at + 1 - each.place) ||
          (each.isAlone && !isHan(text[at - 1]) && !isHan(text[at + 1])),
      );
    return word?.shown ?? shownAlone(char);
  });
  for (const { 0: char, index } of text.matchAll(surnames))
    shown = withPart(shown, index, surnameForms.get(char) ?? char);
  for (const { start, part } of typedInTraditional(text)) shown = withPart(shown, start, part);
  for (const { 0: path, index } of text.matchAll(PATHS)) shown = withPart(shown, index, path);
  return withNames(shown, text, names);
}

/**
 * Files in messages, up to the end of the line: another name would not be found. /chat/completions
 * is an address.
 */
const PATHS = /(?<![^\s：「])(?:[A-Za-z]:\\|\\\\|\/(?!chat\/)[^\s/]+\/)[^\n」]*/g;

const withPart = (text: string, at: number, part: string) =>
  text.slice(0, at) + part + text.slice(at + part.length);

/**
 * Puts the original names back into a converted text. In labels of the page, names stand between
 * marks, such as 「于谦」. The same characters are not a name within a word of a label, or as a whole
 * label.
 */
export const withNames = (
  shown: string,
  text: string,
  names: readonly string[],
  isLabel = false,
): string =>
  names.filter(Boolean).reduce((kept, name) => withName(kept, text, name, isLabel), shown);

function withName(shown: string, text: string, name: string, isLabel: boolean): string {
  let kept = shown;
  for (let at = text.indexOf(name); at >= 0; at = text.indexOf(name, at + name.length)) {
    const end = at + name.length;
    const isWord = text === name || isHan(text[at - 1]) || isHan(text[end]);
    if (isLabel && isWord) continue;
    kept = withPart(kept, at, name);
  }
  return kept;
}

const isHan = (char: string | undefined) => char !== undefined && char.search(HAN) === 0;
