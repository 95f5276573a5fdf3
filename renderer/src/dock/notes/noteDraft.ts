import type { NoteRow } from '@vondrel/bridge';
import { draftOf, findDraft, keepDraft, onDraftTyped } from '../../lib/drafts';

/** The text of a new note, or a changed one. */
interface NoteText {
  text: string;
  /** The id of the stored note that is being edited. */
  noteId?: number;
  /** The text of that note when editing began. */
  from?: string;
  /** Identifies the note in other databases too, where `noteId` may be another note. */
  noteUid?: string;
}

/** What is in the field for notes, and what waits until that is done. */
export interface NoteDraft extends NoteText {
  /** The board beside which it was typed. It stays there if the record is deleted. */
  scopeKey?: string;
  /** Text of a new note that the user had begun before editing this one. */
  begun?: string;
  /** Changes of other notes that the user had begun before, the latest last. */
  changes?: readonly NoteText[];
}

const NO_NOTE: NoteDraft = { text: '' };

/**
 * Begins to edit a stored note, or goes on if it was changed before. `isChange` tells whether the
 * draft is the text of another one.
 */
export function editNote(
  draft: NoteDraft,
  { id, noteUid, note }: Pick<NoteRow, 'id' | 'noteUid' | 'note'>,
  isChange: boolean,
): NoteDraft {
  const { begun, changes = [], scopeKey: _, ...shown } = draft;
  const isChanged = isChange && shown.text !== '' && shown.text !== shown.from;
  const waiting = isChanged ? [...changes, shown] : changes;
  const isThis = (each: NoteText) =>
    each.noteId === id && (!each.noteUid || each.noteUid === noteUid);
  const text = note ?? '';
  return {
    ...(waiting.find(isThis) ?? { text, noteId: id, from: text, ...(noteUid && { noteUid }) }),
    begun: isChange ? begun : [shown.text, begun].filter(Boolean).join('\n'),
    changes: waiting.filter((each) => !isThis(each)),
  };
}

/** The draft after its text was saved or discarded: what the user had begun before. */
export function nextNote({ begun = '', changes = [] }: NoteDraft): NoteDraft {
  const last = changes.at(-1);
  return last ? { ...last, begun, changes: changes.slice(0, -1) } : { text: begun };
}

export const notePanelKeyOf = (uid: string | undefined, scopeKey: string): string =>
  uid ? `uid:${uid}` : `nosaved:${scopeKey}`;

const noteAt = (key: string) => draftOf(key) as NoteDraft | undefined;

/**
 * Reads the draft for a board. When the board is saved as a record, the draft moves there with it.
 * When the record is deleted, each board that showed the draft (`shown`) keeps a copy.
 */
export function readNoteDraft(
  uid: string | undefined,
  scopeKey: string,
  shown?: NoteDraft,
): NoteDraft {
  const key = notePanelKeyOf(uid, scopeKey);
  const formerKey = uid
    ? notePanelKeyOf(undefined, scopeKey)
    : findDraft((at, draft) => at !== key && (draft as NoteDraft).scopeKey === scopeKey);
  const here = noteAt(key);
  const former = formerKey ? noteAt(formerKey) : uid ? undefined : shown;
  const draft = here && former ? withFormer(here, former) : (here ?? former);
  // The draft of a deleted record is kept, but no longer belongs to this board. Other windows may
  // still show it, and the record may come back with another database.
  if (formerKey) keepDraft(formerKey, uid ? null : { ...former, scopeKey: undefined });
  keepNoteDraft(key, draft ?? NO_NOTE);
  return draft ?? NO_NOTE;
}

/**
 * Joins two drafts: a case saved with another hour may have one from each board. One may also be a
 * copy of the other, perhaps with more text.
 */
function withFormer(draft: NoteDraft, former: NoteDraft): NoteDraft {
  const isChange = draft.noteId !== undefined;
  const texts = new Set([isChange ? draft.begun : draft.text, former.begun, former.text]);
  if (isChange) texts.delete(draft.text);
  const all = [...texts].filter((text) => text && !isPartOfAnother(text, texts)).join('\n');
  const changes = new Map(
    [former, draft].flatMap((each) =>
      (each.changes ?? []).map((change) => [`${change.noteId} ${change.text}`, change]),
    ),
  );
  return { ...draft, [isChange ? 'begun' : 'text']: all, changes: [...changes.values()] };
}

const isPartOfAnother = (text: string, texts: ReadonlySet<string | undefined>) =>
  [...texts].some((other) => other !== text && other?.includes(text));

export const keepNoteDraft = (key: string, draft: NoteDraft): void =>
  keepDraft(key, draft.text || draft.begun || draft.changes?.length ? draft : null);

/**
 * Calls `show` when the draft changes in another window, and at once with the stored draft: it may
 * have changed since the panel read it.
 */
export function onNoteTyped(key: string, show: (draft: NoteDraft) => void): () => void {
  const stored = noteAt(key);
  if (stored) show(stored);
  return onDraftTyped(key, (draft) => show((draft as NoteDraft | undefined) ?? NO_NOTE));
}
