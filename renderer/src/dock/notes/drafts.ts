/** A note that is being typed, or a changed one. */
export interface NoteDraft {
  text: string;
  /** The stored note that it changes. */
  noteId?: number;
}

/** They wait for their records as long as the window is open. */
const drafts = new Map<string, NoteDraft>();

export const notePanelKeyOf = (uid: string | undefined, scopeKey: string): string =>
  uid ? `uid:${uid}` : `nosaved:${scopeKey}`;

/** What was typed before its record was saved has gone along with it. */
export function readDraft(uid: string | undefined, scopeKey: string): NoteDraft {
  const key = notePanelKeyOf(uid, scopeKey);
  const unsavedKey = notePanelKeyOf(undefined, scopeKey);
  const draft = drafts.get(key) ?? drafts.get(unsavedKey) ?? { text: '' };
  if (uid) drafts.delete(unsavedKey);
  keepDraft(key, draft);
  return draft;
}

export function keepDraft(key: string, draft: NoteDraft): void {
  if (draft.text) drafts.set(key, draft);
  else drafts.delete(key);
}
