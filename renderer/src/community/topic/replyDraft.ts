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

const sending = new Map<string, Promise<boolean>>();

/** The reply that is still being sent, if its author has left the topic meanwhile and is back. */
export const sendingOf = (userId: string, consultNo: string): Promise<boolean> | undefined =>
  sending.get(keyOf(userId, consultNo));

/** Sends a reply and then removes its draft. `send` resolves to true on success, as this does. */
export async function sendReply(
  userId: string,
  consultNo: string,
  send: () => Promise<boolean>,
): Promise<boolean> {
  const key = keyOf(userId, consultNo);
  const run = send().finally(() => sending.delete(key));
  sending.set(key, run);
  const isSent = await run;
  if (isSent) keepReplyDraft(userId, consultNo, { text: '' });
  return isSent;
}
