import type { BoundCases } from '../cases/boundCases';
import { inOrder, type StudyBubble } from './bubbles';
import type { ConversationState, ConversationStore } from './conversationStore';
import { bubblesOf } from './readChat';

/**
 * True while messages of this window are not stored yet. Until then, they cannot be told from
 * messages of other windows.
 */
const isWriting = ({ busySince, bubbles }: ConversationState): boolean =>
  busySince !== null ||
  bubbles.some(
    ({ dbId, unsaved, content, err }) => dbId === undefined && !unsaved && (content || err),
  );

/** Shows messages that were added to the open chat elsewhere. */
export async function catchUp(store: ConversationStore, cases: BoundCases): Promise<void> {
  const { chat, view } = store.get();
  if (!chat || isWriting(store.get())) return;
  // If another window has deleted the chat, its messages stay on screen.
  const rows = await desk.chatHistory.load(chat.id).catch(() => []);
  if (view !== store.get().view || isWriting(store.get())) return;
  const { bubbles, report } = store.get();
  const known = new Set(bubbles.map(({ dbId }) => dbId));
  const stored = bubblesOf(rows, report, cases.get().cases);
  const heard = stored.filter(({ dbId }) => !known.has(dbId));
  if (heard.length === 0) return;
  cases.storeAgain();
  // An answer that could only be stored later is on screen already.
  const isLate = ({ unsaved, content, err }: StudyBubble) =>
    unsaved === 'late' &&
    heard.some((each) => each.err === err && each.content.startsWith(content));
  store.set({
    bubbles: inOrder([...bubbles.filter((bubble) => !isLate(bubble)), ...heard]),
  });
}
