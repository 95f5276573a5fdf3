import { keepText, keptKeys, keptText } from './kept';
import { readLocal, writeLocal } from './localCopy';

const DRAFTS_KEY = 'vdl.drafts';
const SESSION_KEY = 'vdl.session.v1';
const MOVED_KEYS = /^(vdl\.(drafts|session\.v1|miaoWangDraft)|__exam_answers__.*)$/;
/** Prefix for copies of the texts that were taken over. They show whether a text has come back. */
const TAKEN = 'taken:';

/**
 * Moves the texts that the first version kept in local storage. The browser writes a removal to the
 * disk only after a while, so after a power cut the same text may be there again.
 */
export function takeOverLocal(): void {
  const found = localKeys().filter((key) => MOVED_KEYS.test(key));
  for (const key of found) {
    const text = readLocal(key);
    if (text !== null && text !== keptText(TAKEN + key)) {
      takeOver(key, text);
      keepText(TAKEN + key, text);
    }
    writeLocal(key, null);
  }
  for (const key of keptKeys()) {
    if (key.startsWith(TAKEN) && !found.includes(key.slice(TAKEN.length))) keepText(key, null);
  }
}

function takeOver(key: string, text: string): void {
  if (key === SESSION_KEY) return keepText(key, withTabsOf(keptText(key), text));
  if (key !== DRAFTS_KEY) return keepText(key, text);
  try {
    for (const [name, draft] of JSON.parse(text) as [string, unknown][]) {
      keepText(name.startsWith('unanswered:') ? name : `draft:${name}`, JSON.stringify(draft));
    }
  } catch {
    // The text is damaged. The first version could not read drafts from it either.
  }
}

/**
 * If an update fails to start, the first version runs again and does not see the newer tabs. This
 * adds them to the session that it has left.
 */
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
