import { draftOf, keepDraft } from '../../lib/drafts';

const keyOf = (uid: string) => `feedback:${uid}`;

/** 验卦 of a case that was typed and not saved yet; null once it is. */
export const keepFeedbackDraft = (uid: string, text: string | null): void =>
  // An emptied field is a change too.
  keepDraft(keyOf(uid), text === null ? null : { text });

export const feedbackDraftOf = (uid: string): string | undefined =>
  (draftOf(keyOf(uid)) as { text: string } | undefined)?.text;
