import { getLiuYaoCase, updateLiuYaoFeedback } from '../db/dao/cases';
import { deleteKbEntry, getKbEntry, saveKbEntry } from '../db/dao/knowledge';

type NoteTexts = Partial<Record<'title' | 'tags' | 'body' | 'note', string>>;

const NOTE = 'draft:kb:';
const FEEDBACK = 'draft:feedback:';

export const isNewTextKey = (key: string): boolean =>
  key.startsWith(NOTE) || key.startsWith(FEEDBACK);

/**
 * Whether there is no text yet in the place of this draft: it is a new note, the first remark on an
 * entry, or the first 验卦 of a case.
 */
export function isNewText(key: string, text: string): boolean {
  if (key.startsWith(FEEDBACK)) {
    const stored = getLiuYaoCase(key.slice(FEEDBACK.length));
    return stored !== undefined && !stored.feedback;
  }
  if (!key.startsWith(NOTE)) return false;
  const row = getKbEntry(key.slice(NOTE.length));
  const names = Object.keys(JSON.parse(text) as NoteTexts) as (keyof NoteTexts)[];
  return row !== undefined && names.every((name) => !row[name]);
}

/** Stores a draft if `isNewText`. Returns false for any other draft. */
export function storeNewText(key: string, text: string): boolean {
  if (!isNewText(key, text)) return false;
  if (key.startsWith(NOTE)) storeNote(key.slice(NOTE.length), JSON.parse(text) as NoteTexts);
  else storeFeedback(key.slice(FEEDBACK.length), JSON.parse(text) as { text: string });
  return true;
}

function storeNote(id: string, typed: NoteTexts): void {
  const row = getKbEntry(id)!;
  if (Object.values(typed).some((text) => text.trim())) {
    saveKbEntry({ id, ...typed, title: typed.title?.trim(), tags: typed.tags?.trim() });
  } else if (row.level === 'self' && !row.title && !row.tags && !row.body && !row.note) {
    // 新建 has made the row, and nothing was written.
    deleteKbEntry(id);
  }
}

function storeFeedback(uid: string, { text }: { text: string }): void {
  if (text.trim()) updateLiuYaoFeedback(uid, text);
}
