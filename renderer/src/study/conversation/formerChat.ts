import type { BoundCases } from '../cases/boundCases';
import type { ConversationStore } from './conversationStore';
import { isStored, type OpenChat } from './openChat';

/**
 * Leaves a chat that the open database doesn't have. Its messages stay on screen, as unstored ones.
 */
export function leaveFormerChat(store: ConversationStore, cases: BoundCases, chat: OpenChat): void {
  const { bubbles, summary } = store.get();
  cases.release(true);
  store.set({
    chat: null,
    summary: null,
    bubbles: bubbles.map((bubble) => ({ ...bubble, dbId: undefined })),
    former: { chat, bubbles, summary },
  });
}

/**
 * Opens the former chat again if its database was opened again and no question was asked meanwhile.
 */
export async function reopenFormerChat(store: ConversationStore, cases: BoundCases): Promise<void> {
  const { former } = store.get();
  if (!former || !(await isStored(former.chat).catch(() => false))) return;
  const { former: latest, busySince, chat, bubbles } = store.get();
  if (latest !== former || busySince !== null || chat) return;
  if (bubbles.length > former.bubbles.length) return;
  store.set({ ...former, former: null });
  cases.adopt(former.chat.id);
}
