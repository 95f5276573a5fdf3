import { draftOf, keepDraft } from '../../lib/drafts';

/** A note that is being typed, or a changed one. */
export interface NoteDraft {
  text: string;
  /** The stored note that it changes. */
  noteId?: number;
  /** A new note that was begun before this change; it comes back afterwards. */
  begun?: string;
}

export const notePanelKeyOf = (uid: string | undefined, scopeKey: string): string =>
  uid ? `uid:${uid}` : `nosaved:${scopeKey}`;

/** What was typed before its record was saved has gone along with it. */
export function readNoteDraft(uid: string | undefined, scopeKey: string): NoteDraft {
  const key = notePanelKeyOf(uid, scopeKey);
  const unsavedKey = notePanelKeyOf(undefined, scopeKey);
  const draft = (draftOf(key) ?? draftOf(unsavedKey)) as NoteDraft | undefined;
  keepDraft(unsavedKey, null);
  keepDraft(key, draft);
  return draft ?? { text: '' };
}

export const keepNoteDraft = (key: string, draft: NoteDraft): void =>
  keepDraft(key, draft.text || draft.begun ? draft : null);
