import { chinese } from './table';

/** Character by character, without regard to words: 天干 becomes 天幹. */
export function tranStr(text: string, toTraditional: boolean): string {
  const [from, to] = toTraditional ? [chinese.S, chinese.T] : [chinese.T, chinese.S];
  // Of a character that stands twice the first place counts.
  return text.replace(/[\u3400-\u9fff]/g, (char) => to[from.indexOf(char)] ?? char);
}

export const s2t = (text: string): string => tranStr(text, true);
export const t2s = (text: string): string => tranStr(text, false);
