import type { MdList } from './parseMd';

/**
 * The padding for lists with long numbers, such as the years of 流年. The numbers are drawn in the
 * padding and would be cut off.
 */
export function numberRoom({ kind, items, start = 1, years = [] }: MdList): string | undefined {
  const highest = years.reduce((a, b) => Math.max(a, b), start + items.length - 1);
  const digits = String(highest).length;
  return kind === 'ol' && digits > 2 ? `${(digits * 0.65 + 0.7).toFixed(2)}em` : undefined;
}
