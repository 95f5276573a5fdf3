/** Blanks and punctuation, by character code: they part no pair. */
const SKIPPED = new Uint8Array(0x10000);
for (let code = 0; code < SKIPPED.length; code++)
  if (
    /[\p{White_Space}，。、？！：；（）()「」【】《》·,.:;?!"'`~—-]/u.test(
      String.fromCharCode(code),
    )
  )
    SKIPPED[code] = 1;

/** Every two adjacent characters of a text, overlapping; `visit` gets both as one number. */
function eachPair(text: string, visit: (pair: number) => void): void {
  let before = -1;
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at);
    if (SKIPPED[code]) continue;
    if (before >= 0) visit(before * 0x10000 + code);
    before = code;
  }
}

/** Tells which pairs of a question a text has too, by their place among the question's pairs. */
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
      // Most characters of a book begin no pair of the question.
      if (!begins[Math.floor(pair / 0x10000)]) return;
      const place = places.get(pair);
      if (place !== undefined) found.add(place);
    });
    return [...found];
  };
  return { count: places.size, find };
}
