const isHigh = (unit: number) => unit >= 0xd800 && unit < 0xdc00;

/** The first `max` characters, or one fewer if the cut would split a surrogate pair. */
export function headOf(text: string, max: number): string {
  if (text.length <= max) return text;
  return text.slice(0, isHigh(text.charCodeAt(max - 1)) ? max - 1 : max);
}

/** The last `max` characters, with the same rule. */
export function tailOf(text: string, max: number): string {
  const start = text.length - max;
  if (start <= 0) return text;
  return text.slice(isHigh(text.charCodeAt(start - 1)) ? start + 1 : start);
}

const QUOTED = 40;

/** 「…」 with the first words of a text, by which the user recognises it in a question. */
export function quoted(text: string): string {
  const words = text.trim().replace(/\s+/g, ' ');
  return `「${words.length > QUOTED ? `${headOf(words, QUOTED)}…` : words}」`;
}
