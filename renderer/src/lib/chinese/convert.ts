import { chinese } from './table';

/** For a character that stands twice the earlier row counts. */
function indexOf(from: string, to: string): ReadonlyMap<string, string> {
  const index = new Map<string, string>();
  for (const [row, char] of from.split('').entries()) {
    if (!index.has(char)) index.set(char, to.charAt(row));
  }
  return index;
}

const traditional = indexOf(chinese.S, chinese.T);
const simplified = indexOf(chinese.T, chinese.S);

/** Character by character, without regard to words: 天干 becomes 天幹. */
export function tranStr(text: string, toTraditional: boolean): string {
  const index = toTraditional ? traditional : simplified;
  return text.replace(/[\u3400-\u9fff]/g, (char) => index.get(char) ?? char);
}

export const s2t = (text: string): string => tranStr(text, true);
export const t2s = (text: string): string => tranStr(text, false);
