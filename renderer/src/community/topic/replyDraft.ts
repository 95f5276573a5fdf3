import type { ConsultResponse } from '@vondrel/bridge';
import { draftOf, keepDraft } from '../../lib/drafts';

interface ReplyDraft {
  text: string;
  /** The answer that it replies to. */
  replyTo?: ConsultResponse['responseId'];
}

const keyOf = (userId: string, consultNo: string) => `reply:${userId}:${consultNo}`;

/** A half-written reply is kept, so that the user can look up a chart and then continue. */
export const replyDraftOf = (userId: string, consultNo: string) =>
  draftOf(keyOf(userId, consultNo)) as ReplyDraft | undefined;

export const keepReplyDraft = (userId: string, consultNo: string, draft: ReplyDraft) =>
  keepDraft(keyOf(userId, consultNo), draft.text && draft);
