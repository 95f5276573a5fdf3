/**
 * The tables write numbers in base 57. Their digits are consecutive characters that need no escape
 * in double quotes.
 */
export const DIGITS = 57;

const FIRST_DIGIT = 35;

export function digitAt(text: string, position: number): number {
  return text.charCodeAt(position) - FIRST_DIGIT;
}

export function fitted(fit: readonly [number, number, number] | undefined, x: number): number {
  if (!fit) throw new RangeError('no such row in the table');
  return fit[0] + (fit[1] + fit[2] * x) * x;
}
