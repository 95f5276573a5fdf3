import type { RawPackEntry } from '@vondrel/bridge';
import { textFinder } from '@vondrel/bridge/chinese';

/** An entry of a pack. Packs name their fields differently; here the names are always the same. */
export interface PackEntry {
  key: string;
  bookTitle: string;
  /** Its heading. */
  section: string;
  originalText: string;
  vernacularText: string;
  tags: string[];
  starNames: string[];
  palaceNames: string[];
  patternNames: string[];
  sihua: string[];
}

export function toPackEntry(raw: RawPackEntry, position: number): PackEntry {
  return {
    key: String(raw.id ?? raw.key ?? raw.entryCode ?? position),
    bookTitle: String(raw.bookTitle ?? raw.source ?? ''),
    section: String(raw.section ?? ''),
    originalText: String(raw.originalText ?? ''),
    vernacularText: String(raw.vernacularText ?? ''),
    tags: normArr(raw.tags),
    starNames: normArr(raw.starNames ?? raw.stars),
    palaceNames: normArr(raw.palaceNames ?? raw.palaces),
    patternNames: normArr(raw.patternNames ?? raw.patterns),
    sihua: normArr(raw.sihua),
  };
}

/** A single text becomes one item; it isn't split at commas. */
function normArr(value: unknown): string[] {
  if (Array.isArray(value)) return value.map(String);
  return typeof value === 'string' && value !== '' ? [value] : [];
}

/** Searches the headings, texts and tags of entries. The text to search is built only once. */
export function entryFinder(entries: readonly PackEntry[]) {
  let texts: string[] | undefined;
  return (search: string): readonly PackEntry[] => {
    const wanted = search.trim();
    if (!wanted) return entries;
    texts ??= entries.map(({ section, originalText, vernacularText, tags }) =>
      [section, originalText, vernacularText, ...tags].join('\n'),
    );
    const holds = textFinder(wanted);
    return entries.filter((_, place) => holds(texts![place]));
  };
}
