import { readLocal, writeLocal } from './localCopy';

/** Shared by all windows, and still there after a restart. */
const DRAFTS_KEY = 'vdl.drafts';
/** Only the newest 50 drafts are kept. */
const MOST = 50;

/** Drafts that could not be written to the storage; only this window has them. */
let unstored: string | null = null;

/** What was typed under this key and neither saved nor sent. */
export const draftOf = (key: string): unknown => allDrafts().get(key);

export const findDraft = (isWanted: (key: string, draft: unknown) => boolean) =>
  [...allDrafts()].find(([key, draft]) => isWanted(key, draft))?.[0];

/** Without a draft, removes the key. */
export function keepDraft(key: string, draft: unknown): void {
  const drafts = allDrafts();
  if (!drafts.delete(key) && !draft) return;
  if (draft) drafts.set(key, draft);
  // The latest stands last.
  const text = JSON.stringify([...drafts].slice(-MOST));
  writeLocal(DRAFTS_KEY, text);
  unstored = readLocal(DRAFTS_KEY) === text ? null : text;
}

/**
 * Moves drafts to another tab, where they are appended to what was typed there. Sends this window
 * the same event that other windows get.
 */
export function moveDrafts(fromTab: string, toTab: string): void {
  if (fromTab === toTab) return;
  const oldValue = readLocal(DRAFTS_KEY);
  for (const [key, draft] of allDrafts()) {
    if (!key.includes(fromTab)) continue;
    const there = key.replace(fromTab, toTab);
    keepDraft(there, joined(draftOf(there), draft));
    keepDraft(key, null);
  }
  const change = { key: DRAFTS_KEY, oldValue, newValue: readLocal(DRAFTS_KEY) };
  if (change.newValue !== oldValue) {
    window.dispatchEvent(Object.assign(new Event('storage'), change));
  }
}

/** Joins two texts, or two objects by their `text`. Of other drafts, keeps the first one. */
function joined(first: unknown, second: unknown): unknown {
  if (typeof first === 'string' && typeof second === 'string') return `${first}\n${second}`;
  if (!hasText(first) || !hasText(second)) return first ?? second;
  return { ...first, text: [first.text, second.text].filter(Boolean).join('\n') };
}

const hasText = (draft: unknown): draft is { text: string } =>
  typeof draft === 'object' && draft !== null && 'text' in draft;

/** Calls `run` when another window changes or removes the draft. Returns a function to stop. */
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
      // A draft dropped from a full list has not ended: its text is still in its field.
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
