import { draftOf, keepDraft, onDraftTyped } from '../../lib/drafts';

/** A note that is being typed, or a changed one. */
export interface NoteDraft {
  text: string;
  /** The stored note that it changes. */
  noteId?: number;
  /** A new note that was begun before this change; it comes back afterwards. */
  begun?: string;
}

const NO_NOTE: NoteDraft = { text: '' };

export const notePanelKeyOf = (uid: string | undefined, scopeKey: string): string =>
  uid ? `uid:${uid}` : `nosaved:${scopeKey}`;

/** What was typed before its record was saved has gone along with it. */
export function readNoteDraft(uid: string | undefined, scopeKey: string): NoteDraft {
  const key = notePanelKeyOf(uid, scopeKey);
  const unsavedKey = notePanelKeyOf(undefined, scopeKey);
  const draft = (draftOf(key) ?? draftOf(unsavedKey)) as NoteDraft | undefined;
  keepDraft(unsavedKey, null);
  keepDraft(key, draft);
  return draft ?? NO_NOTE;
}

export const keepNoteDraft = (key: string, draft: NoteDraft): void =>
  keepDraft(key, draft.text || draft.begun ? draft : null);

/** A half-written note is the same one in every window, wherever its user goes on with it. */
export const onNoteTyped = (key: string, show: (draft: NoteDraft) => void): (() => void) =>
  onDraftTyped(key, (draft) => show((draft as NoteDraft | undefined) ?? NO_NOTE));
