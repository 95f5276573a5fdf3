import { requestAnswer } from '../answer/requestAnswer';
import { arrivingAnswer } from './arrivingAnswer';
import { makeBubble, rowsToBubbles } from './bubbles';
import type { ConversationStore } from './conversationStore';
import { isStored, type OpenChat } from './openChat';

export interface Followed {
  /** Ends the answer. Resolves when what has arrived is stored and shown. */
  stop: () => Promise<void>;
  /** Stops showing the answer, which continues in the main process. */
  leave: () => void;
}

/**
 * Shows the answer to the last question of a chat if the main process is still receiving it for a
 * page that has crashed, and calls `onShown` then. The main process also stores the answer.
 */
export function followAnswer(
  store: ConversationStore,
  chat: OpenChat,
  onShown: (followed: Followed) => void,
  onOver: () => void,
): void {
  const { view, bubbles } = store.get();
  const asked = bubbles.at(-1);
  if (asked?.role !== 'user') return;
  const { refChart, caseNames } = asked;
  const bubble = makeBubble({ role: 'assistant', content: '', refChart, caseNames });

  const answer = arrivingAnswer(store, bubble.id);
  let id: number | undefined;

  async function start(): Promise<{ id: number }> {
    const found = await desk.ai.follow({ id: chat.id, createTime: chat.createTime });
    const { view: now, busySince, bubbles: shown } = store.get();
    if (!found || now !== view || busySince !== null) throw new Error('没有可以接着显示的回答');
    id = found.id;
    store.set({ bubbles: [...shown, { ...bubble, streaming: true }], busySince: Date.now() });
    onShown({ stop, leave });
    return found;
  }

  function end(): void {
    answer.show({ streaming: false });
    onOver();
    store.set({ busySince: null });
  }

  /** Replaces the received text with the stored answer. */
  async function showStored(): Promise<void> {
    end();
    const isThere = await isStored(chat).catch(() => false);
    const rows = isThere ? await desk.chatHistory.load(chat.id).catch(() => []) : [];
    const last = rowsToBubbles(rows).at(-1);
    const stored = last?.role === 'assistant' ? { ...last, id: bubble.id } : { isUnsaved: true };
    store.patch(bubble.id, stored);
  }

  const stopHearing = requestAnswer({ onEvent: desk.ai.onEvent, cancel: async () => {} }, start, {
    onPiece: answer.hear,
    onEnd: () => id !== undefined && void showStored(),
  });

  async function stop(): Promise<void> {
    stopHearing();
    if (id !== undefined) await desk.ai.cancel(id);
    await showStored();
  }

  function leave(): void {
    stopHearing();
    end();
    // The answer appears again once the main process has stored it.
    store.set({ bubbles: store.get().bubbles.filter((each) => each.id !== bubble.id) });
  }
}
