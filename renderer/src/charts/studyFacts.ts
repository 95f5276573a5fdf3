/** What a board says about one of its elements: a palace, a star, a cell or a relation. */
export interface StudyFacts {
  title: string;
  /** Where the element stands; may be empty. */
  subtitle: string;
  /** From the chart; a line may itself hold line breaks. */
  factLines: string[];
  /** A short reading. */
  brief: string;
  /** Says what `brief` is about if that isn't exactly this element. */
  briefIntro?: string;
  keywords: string[];
  /** Names the element within its chart. A note on it is stored under this key. */
  cacheKey: string;
  /** 八字 only: the word under which entry packs are searched. */
  vocabKey?: string;
  /** What the entry packs say about it. */
  thick?: ThickBlock;
}

/** Excerpts of the entry packs on one word. */
export interface ThickBlock {
  entries: readonly PackExcerpt[];
  /** Packs of the catalogue that are not on this machine. */
  pending: readonly EntryPack[];
}

export interface PackExcerpt {
  book: string;
  topic: string;
  source?: string;
  text: string;
}

export interface EntryPack {
  assetId: string;
  name: string;
}

/** The keywords without empty and repeated ones, at most `max`. */
export function chips(keywords: readonly (string | undefined)[], max = 10): string[] {
  return [...new Set(keywords)].filter((word): word is string => !!word?.trim()).slice(0, max);
}
