import { readLocal, writeLocal } from '../../lib/localCopy';

/** The scroll position in a chapter, relative to the block at the top. */
export interface Anchor {
  /** The index of the block in the chapter. */
  i: number;
  /**
   * The distance in pixels from the top of the area to the block; negative if the block is cut off.
   */
  off: number;
}

/** A chapter and its place in the book, counted from 0. An update can change the place. */
export interface ChapterPlace {
  ch: number;
  title?: string;
}

/** The last position in a book. Older and newer versions read the same record. */
export interface Progress extends ChapterPlace {
  /** How far down it was scrolled, from 0 to 1. */
  r: number;
  /** When it was stored. */
  t: number;
  a?: Anchor;
}

const KEY = 'vdl.bookprogress.v1';

export function readProgress(assetId: string): Progress | undefined {
  const progress = readStore()[assetId] as Partial<Progress> | null | undefined;
  return typeof progress?.ch === 'number' ? (progress as Progress) : undefined;
}

export function writeProgress(assetId: string, place: ChapterPlace, r: number, a?: Anchor): void {
  const progress: Progress = { ...place, r, t: Date.now(), ...(a && { a }) };
  writeLocal(KEY, JSON.stringify({ ...readStore(), [assetId]: progress }));
}

/** An unreadable store counts as empty; saving the next position replaces it. */
function readStore(): Record<string, unknown> {
  try {
    const store: unknown = JSON.parse(readLocal(KEY) ?? '{}');
    const isStore = typeof store === 'object' && store !== null && !Array.isArray(store);
    return isStore ? (store as Record<string, unknown>) : {};
  } catch {
    return {};
  }
}

/** The chapter's place in the book now: the nearest one with the same title, else the old place. */
export function placeOfChapter(
  chapters: readonly Pick<ChapterPlace, 'title'>[],
  { ch, title }: ChapterPlace,
): number {
  let nearest = -1;
  for (const [place, chapter] of chapters.entries()) {
    if (!title || chapter.title !== title) continue;
    if (nearest < 0 || Math.abs(place - ch) < Math.abs(nearest - ch)) nearest = place;
  }
  return nearest < 0 ? ch : nearest;
}
