import type { MdList } from './parseMd';

/**
 * The padding of a list whose numbers are longer than usual, such as the years of 流年. They stand in
 * it, and what reached beyond it would be cut off.
 */
export function numberRoom({ kind, items, start = 1, years = [] }: MdList): string | undefined {
  const digits = String(Math.max(start + items.length - 1, ...years)).length;
  return kind === 'ol' && digits > 2 ? `${(digits * 0.65 + 0.7).toFixed(2)}em` : undefined;
}
