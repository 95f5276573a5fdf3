import { draftOf, keepDraft, onDraftsTyped } from '../../lib/drafts';

const PREFIX = 'feedback:';
const textOf = (draft: unknown) => (draft as { text: string } | undefined)?.text;

/** 验卦 of a case that was typed and not saved yet; null once it is. */
export const keepFeedbackDraft = (uid: string, text: string | null): void =>
  // An emptied field is a change too.
  keepDraft(PREFIX + uid, text === null ? null : { text });

export const feedbackDraftOf = (uid: string): string | undefined => textOf(draftOf(PREFIX + uid));

/** Runs with what another window has typed there; without a text once that is saved. */
export const onFeedbackTyped = (run: (uid: string, text: string | undefined) => void) =>
  onDraftsTyped((key, draft) => {
    if (key.startsWith(PREFIX)) run(key.slice(PREFIX.length), textOf(draft));
  });
