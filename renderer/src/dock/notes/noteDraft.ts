import { draftOf, findDraft, keepDraft, onDraftTyped } from '../../lib/drafts';

/** A note that is being typed, or a changed one. */
export interface NoteDraft {
  text: string;
  /** The stored note that it changes. */
  noteId?: number;
  /** The text of that note when editing began. */
  from?: string;
  /** Identifies the note in other databases too, where `noteId` may be another note. */
  noteUid?: string;
  /** The board beside which it was typed. It stays there if the record is deleted. */
  scopeKey?: string;
  /** A new note that was begun before this change; it comes back afterwards. */
  begun?: string;
}

const NO_NOTE: NoteDraft = { text: '' };

export const notePanelKeyOf = (uid: string | undefined, scopeKey: string): string =>
  uid ? `uid:${uid}` : `nosaved:${scopeKey}`;

const noteAt = (key: string) => draftOf(key) as NoteDraft | undefined;

/** A draft moves along when its board is saved as a record, and back when the record is deleted. */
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

/** Joins two drafts: a case saved with another hour may have one from each board. */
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
