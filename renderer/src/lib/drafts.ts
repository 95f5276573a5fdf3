import { readLocal, writeLocal } from './localCopy';

/** Shared by all windows, and still there after a restart. */
const DRAFTS_KEY = 'vdl.drafts';
/** Whoever left so many others behind misses none of them. */
const MOST = 50;

/** What the storage did not take; this window at least remembers it. */
let unstored: string | null = null;

/** What was typed there and neither saved nor sent. */
export const draftOf = (key: string): unknown => allDrafts().get(key);

/** The key of the draft that answers so. */
export const findDraft = (isWanted: (key: string, draft: unknown) => boolean) =>
  [...allDrafts()].find(([key, draft]) => isWanted(key, draft))?.[0];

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
export const onDraftTyped = (key: string, run: (draft: unknown) => void): (() => void) =>
  onDraftsTyped((typed, draft) => {
    if (typed === key) run(draft);
  });

/** The same for all drafts. */
export function onDraftsTyped(run: (key: string, draft: unknown) => void): () => void {
  const hear = ({ key, oldValue, newValue }: StorageEvent) => {
    if (key !== DRAFTS_KEY) return;
    const before = parseDrafts(oldValue);
    const now = parseDrafts(newValue);
    for (const typed of new Set([...before.keys(), ...now.keys()])) {
      // One that made room for another has not ended: its text still stands there.
      if (!now.has(typed) && now.size === MOST) continue;
      const draft = now.get(typed);
      if (JSON.stringify(draft) !== JSON.stringify(before.get(typed))) run(typed, draft);
    }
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
