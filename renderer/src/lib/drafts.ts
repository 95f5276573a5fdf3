import { readLocal, writeLocal } from './localCopy';

/** Shared by all windows, and still there after a restart. */
const DRAFTS_KEY = 'vdl.drafts';
/** Whoever left so many others behind misses none of them. */
const MOST = 50;

/** What the storage did not take; this window at least remembers it. */
let unstored: string | null = null;

/** What was typed there and neither saved nor sent. */
export const draftOf = (key: string): unknown => allDrafts().get(key);

/** Without a draft the key is forgotten. */
export function keepDraft(key: string, draft: unknown): void {
  const drafts = allDrafts();
  if (!drafts.delete(key) && !draft) return;
  if (draft) drafts.set(key, draft);
  // The latest stands last.
  const text = JSON.stringify([...drafts].slice(-MOST));
  writeLocal(DRAFTS_KEY, text);
  unstored = readLocal(DRAFTS_KEY) === text ? null : text;
}

/** Runs when another window has ended its draft there; answers how to hear no more of it. */
export function onDraftEnded(key: string, run: () => void): () => void {
  const hear = (event: StorageEvent) => {
    if (event.key === DRAFTS_KEY && draftOf(key) === undefined) run();
  };
  window.addEventListener('storage', hear);
  return () => window.removeEventListener('storage', hear);
}

/** Read anew each time: other windows write there, too. */
function allDrafts(): Map<string, unknown> {
  try {
    return new Map(JSON.parse(unstored ?? readLocal(DRAFTS_KEY) ?? '[]') as [string, unknown][]);
  } catch {
    return new Map();
  }
}
