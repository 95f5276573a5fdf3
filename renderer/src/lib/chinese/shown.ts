import { HAN, s2t } from './convert';
import { WORDS } from './words';

interface Word {
  text: string;
  /** Where in it the character stands. */
  place: number;
  /** How the character is written there. */
  shown: string;
}

/** The words of each character that has several forms, the longest first. */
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
 * A text as the page shows it in traditional characters, each at its place: 天干, but 能幹. The names
 * of persons in it stay as they were typed.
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

/** A converted text with the names in it as they are in the original one. */
export const withNames = (shown: string, text: string, names: readonly string[]): string =>
  names.filter(Boolean).reduce((kept, name) => withName(kept, text, name), shown);

function withName(shown: string, text: string, name: string): string {
  let kept = shown;
  for (let at = text.indexOf(name); at >= 0; at = text.indexOf(name, at + name.length)) {
    kept = kept.slice(0, at) + name + kept.slice(at + name.length);
  }
  return kept;
}
