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

/** Runs with what another window has typed there, or ended; answers how to hear no more of it. */
export function onDraftTyped(key: string, run: (draft: unknown) => void): () => void {
  const hear = ({ key: changed, oldValue, newValue }: StorageEvent) => {
    if (changed !== DRAFTS_KEY) return;
    const [before, now] = [oldValue, newValue].map((text) => parseDrafts(text).get(key));
    if (JSON.stringify(now) !== JSON.stringify(before)) run(now);
  };
  window.addEventListener('storage', hear);
  return () => window.removeEventListener('storage', hear);
}

/** Read anew each time: other windows write there, too. */
const allDrafts = () => parseDrafts(unstored ?? readLocal(DRAFTS_KEY));

function parseDrafts(text: string | null): Map<string, unknown> {
  try {
    return new Map(JSON.parse(text ?? '[]') as [string, unknown][]);
  } catch {
    return new Map();
  }
}
