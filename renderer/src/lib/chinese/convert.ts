import { chinese } from './table';

/** Only these characters are converted, each to exactly one other. */
export const HAN = /[\u3400-\u9fff]/g;

/** Character by character, without regard to words: 天干 becomes 天幹. */
export function tranStr(text: string, toTraditional: boolean): string {
  const [from, to] = toTraditional ? [chinese.S, chinese.T] : [chinese.T, chinese.S];
  // Of a character that stands twice the first place counts.
  return text.replace(HAN, (char) => to[from.indexOf(char)] ?? char);
}

export const s2t = (text: string): string => tranStr(text, true);
export const t2s = (text: string): string => tranStr(text, false);

/** Converts only the text, because tags contain addresses and font names. */
export const htmlToT = (html: string): string =>
  html.replace(/(<[^>]*>)|[^<]+/g, (part, tag?: string) => tag ?? s2t(part));
