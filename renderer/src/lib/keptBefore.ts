import { keepText, keptKeys, keptText } from './kept';
import { readLocal, writeLocal } from './localCopy';

const DRAFTS_KEY = 'vdl.drafts';
const SESSION_KEY = 'vdl.session.v1';
const MOVED_KEYS = /^(vdl\.(drafts|session\.v1|miaoWangDraft)|__exam_answers__.*)$/;
/** A copy of what was taken over, under which it is known when it comes again. */
const TAKEN = 'taken:';

/**
 * Takes over what the first version kept in the browser's local storage. The browser writes a removal
 * to the disk only after a while, so the same text may still be there after a power cut.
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
    // It was damaged before, and no draft was read from it.
  }
}

/** When an update fails to start, the first version runs once more and does not see the newer tabs. */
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
