const CHINESE = /[\u3400-\u4DBF\u4E00-\u9FFF\uF900-\uFAFF]/g;
const SECOND_HALF = /[\uDC00-\uDFFF]/g;
const count = (text: string, kind: RegExp) => text.match(kind)?.length ?? 0;

/** A rough estimate: one token for a Chinese character, 0.3 for any other. */
export function estimateTokens(text: string): number {
  const chinese = count(text, CHINESE);
  const others = text.length - count(text, SECOND_HALF) - chinese;
  return Math.ceil((chinese * 10 + others * 3) / 10);
}

/** The estimate with a margin of 20 %, for comparing it with a budget. */
export const estimateWithSafety = (text: string): number =>
  Math.ceil((estimateTokens(text) * 12) / 10);
