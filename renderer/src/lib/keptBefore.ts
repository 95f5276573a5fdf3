import { prependDraft, draftOf } from './drafts';
import { keepText, keptKeys, keptText, storeText } from './kept';
import { readLocal, writeLocal } from './localCopy';

const DRAFTS_KEY = 'vdl.drafts';
const SESSION_KEY = 'vdl.session.v1';
const MOVED_KEYS = /^(vdl\.(drafts|session\.v1|miaoWangDraft)|__exam_answers__.*)$/;
/** Prefix for copies of the texts that were taken over. They show whether a text has come back. */
const TAKEN = 'taken:';
/** If this version ends before it has a window, the older build starts and needs the texts. */
const PROVEN_MS = 10_000;

/**
 * Moves the texts that builds before 1.0.0 kept in local storage. The browser writes a removal to
 * the disk only after a while, so after a power cut the same text may be there again.
 */
export function takeOverLocal(): void {
  const found = localKeys().filter((key) => MOVED_KEYS.test(key));
  for (const key of found) {
    const text = readLocal(key);
    if (text !== null && text !== keptText(TAKEN + key)) {
      takeOver(key, text);
      keepText(TAKEN + key, text);
    }
  }
  setTimeout(() => found.forEach(removeLocal), PROVEN_MS);
  for (const key of keptKeys()) {
    if (key.startsWith(TAKEN) && !found.includes(key.slice(TAKEN.length))) keepText(key, null);
  }
}

/** A full disk takes no texts. They stay in local storage then, and the next start tries again. */
function removeLocal(key: string): void {
  storeText(TAKEN + key, readLocal(key)).then(
    () => writeLocal(key, null),
    () => {},
  );
}

function takeOver(key: string, text: string): void {
  if (key === SESSION_KEY) return keepText(key, withTabsOf(keptText(key), text));
  if (key !== DRAFTS_KEY) return keepText(key, text);
  const taken = new Map(draftsIn(keptText(TAKEN + key)));
  for (const [name, draft] of draftsIn(text)) {
    // This draft was taken over before, perhaps just before the application was killed.
    if (draft === taken.get(name) || JSON.stringify(draftOf(name)) === draft) continue;
    if (name.startsWith('unanswered:')) keepText(name, draft);
    // If an update fails to start, the older build runs again and does not see the newer draft.
    else prependDraft(name, JSON.parse(draft));
  }
}

/** Names and drafts, each draft as JSON. */
function draftsIn(text: string | null): [string, string][] {
  try {
    const drafts = JSON.parse(text ?? '[]') as [string, unknown][];
    return drafts.map(([name, draft]) => [name, JSON.stringify(draft)]);
  } catch {
    // The text is damaged. The older build could not read drafts from it either.
    return [];
  }
}

/** Adds the newer tabs to the session of the older build, which did not see them. */
function withTabsOf(newer: string | null, text: string): string {
  if (newer === null) return text;
  try {
    const session = JSON.parse(text) as Record<string, unknown>;
    for (const [name, tabs] of Object.entries(JSON.parse(newer) as Record<string, unknown>)) {
      const own = session[name];
      if (!Array.isArray(tabs) || !Array.isArray(own)) continue;
      const ids = new Set((own as Tab[]).map(({ id }) => id));
      session[name] = [...(own as Tab[]), ...(tabs as Tab[]).filter(({ id }) => !ids.has(id))];
    }
    return JSON.stringify(session);
  } catch {
    return text;
  }
}

interface Tab {
  id: string;
}

function localKeys(): string[] {
  try {
    return Array.from({ length: localStorage.length }, (_, at) => localStorage.key(at) ?? '');
  } catch {
    return [];
  }
}
