import { draftOf, findDraft, keepDraft, onDraftTyped } from '../../lib/drafts';

/** A note that is being typed, or a changed one. */
export interface NoteDraft {
  text: string;
  /** The stored note that it changes. */
  noteId?: number;
  /** What that note said when the change was begun. */
  from?: string;
  /** The same in another database, which may know another note by that number. */
  noteUid?: string;
  /** What it was typed beside: there it stays when the record is deleted. */
  scopeKey?: string;
  /** A new note that was begun before this change; it comes back afterwards. */
  begun?: string;
}

const NO_NOTE: NoteDraft = { text: '' };

export const notePanelKeyOf = (uid: string | undefined, scopeKey: string): string =>
  uid ? `uid:${uid}` : `nosaved:${scopeKey}`;

const noteAt = (key: string) => draftOf(key) as NoteDraft | undefined;

/** What was typed goes along when its record is saved, and stays when that is deleted. */
export function readNoteDraft(uid: string | undefined, scopeKey: string): NoteDraft {
  const key = notePanelKeyOf(uid, scopeKey);
  const formerKey = uid
    ? notePanelKeyOf(undefined, scopeKey)
    : findDraft((_key, draft) => (draft as NoteDraft).scopeKey === scopeKey);
  const here = noteAt(key);
  const former = formerKey && formerKey !== key ? noteAt(formerKey) : undefined;
  const draft = here && former ? withFormer(here, former) : (here ?? former);
  if (formerKey) keepDraft(formerKey, null);
  keepDraft(key, draft);
  return draft ?? NO_NOTE;
}

/** A case that becomes one of another hour has a note begun beside each of them. */
function withFormer(draft: NoteDraft, former: NoteDraft): NoteDraft {
  const isChange = draft.noteId !== undefined;
  const begun = isChange ? draft.begun : draft.text;
  const all = [begun, former.begun, former.text].filter(Boolean).join('\n');
  return { ...draft, [isChange ? 'begun' : 'text']: all };
}

export const keepNoteDraft = (key: string, draft: NoteDraft): void =>
  keepDraft(key, draft.text || draft.begun ? draft : null);

/** A half-written note is the same one in every window, wherever its user goes on with it. */
export const onNoteTyped = (key: string, show: (draft: NoteDraft) => void): (() => void) =>
  onDraftTyped(key, (draft) => show((draft as NoteDraft | undefined) ?? NO_NOTE));
