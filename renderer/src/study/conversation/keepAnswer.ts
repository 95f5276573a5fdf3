import { reportError } from '../../lib/reportError';
import type { ConversationStore } from './conversationStore';
import { isStored, type OpenChat } from './openChat';

interface Answer {
  bubbleId: number;
  text: string;
  isErr: boolean;
  /** Charts were sent with the question. */
  refChart: boolean;
}

/** Resolves to the id of the chat in which the answer was stored, or to null. */
export async function keepAnswer(
  store: ConversationStore,
  chat: OpenChat | null,
  { bubbleId, text, isErr, refChart }: Answer,
): Promise<number | null> {
  try {
    if (!chat || !(await isStored(chat))) throw new Error('没有会话');
    const row = await desk.chatHistory.saveMsg(chat.id, 'assistant', text, refChart, isErr);
    store.patch(bubbleId, { dbId: row.id });
    return chat.id;
  } catch (error) {
    // If the chat could not be created, that is in the log already.
    if (chat) reportError('研习会话回答落库失败', error);
    store.patch(bubbleId, { isUnsaved: true });
    return null;
  }
}
