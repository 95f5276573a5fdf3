/*
 * Small helpers that turn raw texts and amounts from the service into displayable values, with
 * empty results for missing lists.
 */
import { headOf } from '../../lib/cutText';

export const RESPONSE_DELETED_PLACEHOLDER = '该评论已删除';

/** The addresses in a topic's list of pictures. */
export function parseImages(images = ''): string[] {
  try {
    // An empty text isn't valid JSON, so it is replaced by an empty list before parsing.
    const addresses = JSON.parse(images || '[]') as unknown;
    return Array.isArray(addresses) ? (addresses as string[]).filter(Boolean) : [];
  } catch {
    return [];
  }
}

export const truncate = (text: string, length: number): string =>
  text.length <= length ? text : `${headOf(text, length)}…`;

export const coinsText = (coins = 0): string => `${coins} Vond币`;

/** Splits a comma-separated list. */
export const partsOf = (text = ''): string[] => text.split(',').filter(Boolean);
