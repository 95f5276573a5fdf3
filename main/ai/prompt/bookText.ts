import { getPackBook, getPackEntries } from '../../packs/content';
import { clip, renderChapters, renderEntries } from './entryText';
import { retrievalBudget, selectRelevantEntries } from './relevantEntries';
import type { RetrievalResult } from './relevantEntries';

/** The text of a whole book, cut at `maxChars`; null if the book isn't on this computer. */
export function readBookMaterial(assetId: string, maxChars: number): string | null {
  const entries = getPackEntries(assetId);
  if (entries.length > 0) return clip(renderEntries(entries), maxChars);
  const chapters = getPackBook(assetId)?.chapters ?? [];
  return chapters.length > 0 ? clip(renderChapters(chapters), maxChars) : null;
}

/**
 * The entries of a book that match the question. A book without entries is read from its beginning.
 */
export function readBookMaterialRelevant(
  assetId: string,
  question: string,
  maxChars: number,
): RetrievalResult | null {
  const entries = getPackEntries(assetId);
  if (entries.length > 0) return selectRelevantEntries(entries, question, maxChars);
  const text = readBookMaterial(assetId, retrievalBudget(maxChars));
  return text === null ? null : { text, hitCount: 0, total: 0, matched: [] };
}
