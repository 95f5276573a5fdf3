import { readLocal, writeLocal } from '../../lib/localCopy';

/** Where a chapter stands in its scroll area: by the block at the top. */
export interface Anchor {
  /** Which block of the chapter. */
  i: number;
  /** Its upper edge below that of the area, in pixels; negative when it is cut. */
  off: number;
}

/** The last place in a book. Installed versions and those to come read the same record. */
export interface Progress {
  /** The chapter, counted from 0. */
  ch: number;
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

export function writeProgress(assetId: string, ch: number, r: number, a?: Anchor): void {
  const progress: Progress = { ch, r, t: Date.now(), ...(a && { a }) };
  writeLocal(KEY, JSON.stringify({ ...readStore(), [assetId]: progress }));
}

/** A store that cannot be read is replaced by the next position. */
function readStore(): Record<string, unknown> {
  try {
    const store: unknown = JSON.parse(readLocal(KEY) ?? '{}');
    const isStore = typeof store === 'object' && store !== null && !Array.isArray(store);
    return isStore ? (store as Record<string, unknown>) : {};
  } catch {
    return {};
  }
}
