import { keepText, keptKeys, keptText, onKeptChange, parsedText, storeText } from './kept';

/** The main process knows this prefix: it keeps only the newest drafts at a start. */
const PREFIX = 'draft:';

type Listener = (key: string, draft: unknown) => void;
const listeners = new Set<Listener>();
const tell: Listener = (key, draft) => listeners.forEach((listener) => listener(key, draft));

onKeptChange(({ key, text }) => {
  if (key.startsWith(PREFIX)) tell(key.slice(PREFIX.length), parsedText(text));
});

/** The text that was typed under this key and neither saved nor sent. */
export const draftOf = (key: string): unknown => parsedText(keptText(PREFIX + key));

const draftKeys = () =>
  keptKeys().flatMap((key) => (key.startsWith(PREFIX) ? [key.slice(PREFIX.length)] : []));

type Wanted = (key: string, draft: unknown) => boolean;

const isFound = (isWanted: Wanted) => (key: string) => {
  const draft = draftOf(key);
  return draft !== undefined && isWanted(key, draft);
};

export const findDraft = (isWanted: Wanted) => draftKeys().find(isFound(isWanted));

/** Finds the one that was changed last. */
export const findLastDraft = (isWanted: Wanted) => draftKeys().findLast(isFound(isWanted));

/** An empty draft removes the key. */
export function keepDraft(key: string, draft: unknown): void {
  const text = draft ? JSON.stringify(draft) : null;
  if (text !== keptText(PREFIX + key)) keepText(PREFIX + key, text);
}

/** Removes a draft that was sent, also from a field of this window that shows it again. */
export function endDraft(key: string): void {
  keepDraft(key, null);
  tell(key, undefined);
}

/** Puts a text before the one that is there. Any other draft replaces the one that is there. */
export const prependDraft = (key: string, draft: unknown): void =>
  keepDraft(key, joined(draft, draftOf(key)));

/** The same as `keepDraft`, but resolves when the draft is on the disk. */
export const storeDraft = (key: string, draft: object): Promise<void> =>
  storeText(PREFIX + key, JSON.stringify(draft));

/**
 * Stores the draft in the archive if there was no text in its place. Call this when the user leaves
 * it. Any other draft stays.
 */
export async function storeNewDraft(key: string): Promise<void> {
  const text = keptText(PREFIX + key);
  if (text === null || !(await desk.kept.storeNew(PREFIX + key))) return;
  // The user may have come back and typed more.
  if (keptText(PREFIX + key) === text) keepText(PREFIX + key, null);
}

/**
 * Moves the drafts of a tab, whose keys contain its id, to another tab and appends them to what was
 * typed there. The listeners of this window are called, as for changes by other windows.
 */
export function moveDrafts(fromTab: string, toTab: string): void {
  if (fromTab === toTab) return;
  for (const key of draftKeys()) {
    if (!key.includes(fromTab)) continue;
    const there = key.replace(fromTab, toTab);
    const moved = joined(draftOf(there), draftOf(key));
    keepDraft(there, moved);
    keepDraft(key, null);
    tell(there, moved);
    tell(key, undefined);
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
export function onDraftsTyped(run: Listener): () => void {
  listeners.add(run);
  return () => listeners.delete(run);
}
