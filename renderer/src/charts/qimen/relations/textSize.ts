/** The largest factor by which texts may grow: the cards have no room for more. */
export const MOST_GROWTH = 1.5;

/** The size of a text of the base canvas in a drawing of scale `k`. */
export function textSizeOf(size: number, k: number): number {
  return Math.max(8.5, Math.min(20, Math.round(size * k * 10) / 10));
}

/** The width of a text in em, estimated without asking the browser. */
export function emsOf(text: string): number {
  let ems = 0;
  for (const character of text) ems += character === ' ' ? 0.3 : character < '\u0080' ? 0.6 : 1;
  return ems;
}
