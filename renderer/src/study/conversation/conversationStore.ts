import type { ChatSummary } from '@vondrel/bridge';
import { createStore, type Store } from '../../app/store';
import type { StudyBubble } from './bubbles';
import type { OpenChat } from './openChat';

export interface ConversationState {
  /** The stored chat; null until the first question of a new one. */
  chat: OpenChat | null;
  /** A report of another page, which can only be read here. */
  isReport: boolean;
  /** Another one is being read, and will take its place. */
  isOpening: boolean;
  bubbles: readonly StudyBubble[];
  summary: ChatSummary | null;
  /** The chat whose summary is being written. */
  compacting: number | null;
  /** Since when an answer is awaited. */
  busySince: number | null;
  /** How many times another stored chat was opened. */
  opened: number;
  /** What the service says of its answers. */
  disclaimer: string;
  /** The user knows that the first messages are no longer sent. */
  hasWarned: boolean;
  /**
   * The chat as another database has it. Its messages are still on screen, and the next chat begins
   * with them.
   */
  former: FormerChat | null;
  /** Changes when another chat is shown or wanted. What was read for an older view is dropped. */
  view: number;
}

interface FormerChat extends Pick<ConversationState, 'bubbles' | 'summary'> {
  chat: OpenChat;
}

export interface ConversationStore extends Store<ConversationState> {
  /** Changes one message. */
  patch: (bubbleId: number, part: Partial<StudyBubble>) => void;
  /** Shows another chat; an empty one if nothing is given. */
  show: (next?: Partial<ConversationState>) => void;
}

const NEW = {
  chat: null,
  isReport: false,
  isOpening: false,
  bubbles: [],
  summary: null,
  disclaimer: '',
  hasWarned: false,
  former: null,
} satisfies Partial<ConversationState>;

/** What is on screen of a conversation. */
export function createConversationStore(): ConversationStore {
  const store = createStore<ConversationState>(
    { ...NEW, busySince: null, compacting: null, opened: 0, view: 0 },
    (next) => next,
  );
  return {
    ...store,
    patch: (bubbleId, part) =>
      store.set({
        bubbles: store
          .get()
          .bubbles.map((each) => (each.id === bubbleId ? { ...each, ...part } : each)),
      }),
    show: (next) => store.set({ ...NEW, ...next, view: store.get().view + 1 }),
  };
}
