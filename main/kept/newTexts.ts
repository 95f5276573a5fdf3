import { getLiuYaoCase, updateLiuYaoFeedback } from '../db/dao/cases';
import { deleteKbEntry, getKbEntry, saveKbEntry } from '../db/dao/knowledge';

type NoteTexts = Partial<Record<'title' | 'tags' | 'body' | 'note', string>>;

const NOTE = 'draft:kb:';
const FEEDBACK = 'draft:feedback:';

export const isNewTextKey = (key: string): boolean =>
  key.startsWith(NOTE) || key.startsWith(FEEDBACK);

/**
 * Stores a draft if there was no text in its place yet: a new note, the first remark on an entry,
 * the first 验卦 of a case. Returns false for any other draft.
 */
export function storeNewText(key: string, text: string): boolean {
  if (key.startsWith(NOTE)) return storeNote(key.slice(NOTE.length), JSON.parse(text) as NoteTexts);
  if (!key.startsWith(FEEDBACK)) return false;
  return storeFeedback(key.slice(FEEDBACK.length), JSON.parse(text) as { text: string });
}

function storeNote(id: string, typed: NoteTexts): boolean {
  const row = getKbEntry(id);
  if (!row || (Object.keys(typed) as (keyof NoteTexts)[]).some((name) => row[name])) return false;
  if (Object.values(typed).some((text) => text.trim())) {
    saveKbEntry({ id, ...typed, title: typed.title?.trim(), tags: typed.tags?.trim() });
  } else if (row.level === 'self' && !row.title && !row.tags && !row.body && !row.note) {
    // 新建 has made the row, and nothing was written.
    deleteKbEntry(id);
  }
  return true;
}

function storeFeedback(uid: string, { text }: { text: string }): boolean {
  const stored = getLiuYaoCase(uid);
  if (!stored || stored.feedback) return false;
  if (text.trim()) updateLiuYaoFeedback(uid, text);
  return true;
}
