/** 六合 and 六冲, both symmetric. */

function pairsOf(text: string): Readonly<Record<string, string>> {
  // Array destructuring splits each pair into its characters, so 子丑 gives both 子 to 丑 and 丑 to 子.
  return Object.fromEntries(
    text.split(' ').flatMap(([a = '', b = '']) => [
      [a, b],
      [b, a],
    ]),
  );
}

export const LIU_HE = pairsOf('子丑 寅亥 卯戌 辰酉 巳申 午未');
export const LIU_CHONG = pairsOf('子午 丑未 寅申 卯酉 辰戌 巳亥');
