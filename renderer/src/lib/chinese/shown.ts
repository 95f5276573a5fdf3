import { HAN, s2t } from './convert';
import { WORDS } from './words';

interface Word {
  text: string;
  /** The index of the character in `text`. */
  place: number;
  /** The traditional form of the character in this word. */
  shown: string;
}

/** For characters with several traditional forms: the words that decide, the longest first. */
const wordsOf = new Map<string, Word[]>();
for (const [[char = '', shown = ''], words] of Object.entries(WORDS)) {
  const list = wordsOf.get(char) ?? [];
  wordsOf.set(char, list);
  for (const text of words.trim().split(/\s+/)) {
    for (let place = 0; place < text.length; place++) {
      if (text[place] === char) list.push({ text, place, shown });
    }
  }
}
for (const list of wordsOf.values()) list.sort((a, b) => b.text.length - a.text.length);

const singles = new Map<string, string>();

function shownAlone(char: string): string {
  const known = singles.get(char) ?? s2t(char);
  singles.set(char, known);
  return known;
}

/**
 * Converts a text to traditional characters, by the words they stand in: 天干, but 能幹. The length
 * stays the same, and so do the names of persons.
 */
export function shownInTraditional(text: string, names: readonly string[] = []): string {
  const whole = `^${text}$`;
  const shown = text.replace(HAN, (char, at: number) => {
    const word = wordsOf
      .get(char)
      ?.find((each) => whole.startsWith(each.text, at + 1 - each.place));
    return word?.shown ?? shownAlone(char);
  });
  return withNames(shown, text, names);
}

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
    kept = kept.slice(0, at) + name + kept.slice(end);
  }
  return kept;
}

const isHan = (char: string | undefined) => char !== undefined && char.search(HAN) === 0;
