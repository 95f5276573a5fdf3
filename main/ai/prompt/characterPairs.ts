const BLANKS =
  '\t\n\v\f\r \u0085\u00a0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u200a\u2028\u2029\u202f\u205f\u3000';
const PUNCTUATION = `，。、？！：；（）()「」【】《》·,.:;?!"'\`~—-`;

/**
 * Indexed by character code. Blanks and punctuation are skipped, so 「善，动」 has the pair 善动.
 */
const SKIPPED = new Uint8Array(0x10000);
for (const character of BLANKS + PUNCTUATION) SKIPPED[character.charCodeAt(0)] = 1;

/** Calls `visit` with every two adjacent characters, as one number. Pairs overlap. */
function eachPair(text: string, visit: (pair: number) => void): void {
  let before = -1;
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at);
    if (SKIPPED[code]) continue;
    if (before >= 0) visit(before * 0x10000 + code);
    before = code;
  }
}

/** Finds the character pairs of a question in other texts. `find` returns their indexes. */
export function pairFinder(question: string): { count: number; find: (text: string) => number[] } {
  const places = new Map<number, number>();
  const begins = new Uint8Array(0x10000);
  eachPair(question, (pair) => {
    if (!places.has(pair)) places.set(pair, places.size);
    begins[Math.floor(pair / 0x10000)] = 1;
  });
  const find = (text: string) => {
    const found = new Set<number>();
    eachPair(text, (pair) => {
      // A quick test first: most characters of a book begin no pair of the question.
      if (!begins[Math.floor(pair / 0x10000)]) return;
      const place = places.get(pair);
      if (place !== undefined) found.add(place);
    });
    return [...found];
  };
  return { count: places.size, find };
}
