const CHINESE = /[\u3400-\u4DBF\u4E00-\u9FFF\uF900-\uFAFF]/g;
const SECOND_HALF = /[\uDC00-\uDFFF]/g;
const count = (text: string, kind: RegExp) => text.match(kind)?.length ?? 0;

/** Good enough to keep within a model's window: one for a Chinese character, less for all else. */
export function estimateTokens(text: string): number {
  const chinese = count(text, CHINESE);
  const others = text.length - count(text, SECOND_HALF) - chinese;
  return Math.ceil((chinese * 10 + others * 3) / 10);
}

/** For comparing with a budget. */
export const estimateWithSafety = (text: string): number =>
  Math.ceil((estimateTokens(text) * 12) / 10);
