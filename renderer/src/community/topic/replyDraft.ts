import type { ConsultResponse } from '@vondrel/bridge';
import { draftOf, keepDraft } from '../../lib/drafts';

interface ReplyDraft {
  text: string;
  /** The answer that it replies to. */
  replyTo?: ConsultResponse['responseId'];
}

const keyOf = (consultNo: string) => `reply:${consultNo}`;

/** A half-written reply waits while a chart is looked up for it. */
export const replyDraftOf = (consultNo: string) =>
  draftOf(keyOf(consultNo)) as ReplyDraft | undefined;

export const keepReplyDraft = (consultNo: string, draft: ReplyDraft) =>
  keepDraft(keyOf(consultNo), draft.text && draft);
