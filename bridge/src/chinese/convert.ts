import { chinese } from './table';

/** Only these characters are converted, each to exactly one other. */
export const HAN = /[\u3400-\u9fff]/g;

/** Character by character, without regard to words: 天干 becomes 天幹. */
function tranStr(text: string, toTraditional: boolean): string {
  const [from, to] = toTraditional ? [chinese.S, chinese.T] : [chinese.T, chinese.S];
  // `indexOf` finds the first pair if a character occurs in several.
  return text.replace(HAN, (char) => to[from.indexOf(char)] ?? char);
}

export const s2t = (text: string): string => tranStr(text, true);
export const t2s = (text: string): string => tranStr(text, false);
