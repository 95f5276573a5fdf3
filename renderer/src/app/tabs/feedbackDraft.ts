import { draftOf, keepDraft, onDraftsTyped } from '../../lib/drafts';

const PREFIX = 'feedback:';
const textOf = (draft: unknown) => (draft as { text: string } | undefined)?.text;

/** Stores unsaved 验卦 text of a case; null removes it. */
export const keepFeedbackDraft = (uid: string, text: string | null): void =>
  // An object, so that an emptied field is stored as a change too.
  keepDraft(feedbackKeyOf(uid), text === null ? null : { text });

/** The key under which a case's 验卦 is a draft. */
export const feedbackKeyOf = (uid: string): string => PREFIX + uid;

export const feedbackDraftOf = (uid: string): string | undefined =>
  textOf(draftOf(feedbackKeyOf(uid)));

/** Calls `run` when another window has typed 验卦; `text` is undefined once it is saved. */
export const onFeedbackTyped = (run: (uid: string, text: string | undefined) => void) =>
  onDraftsTyped((key, draft) => {
    if (key.startsWith(PREFIX)) run(key.slice(PREFIX.length), textOf(draft));
  });
