import type { ChatSummary } from '@vondrel/bridge';
import { createStore, type Store } from '../../app/store';
import type { Reading } from '../report/reading';
import type { StudyBubble } from './bubbles';
import type { OpenChat } from './openChat';

export interface ConversationState {
  /** The stored chat; null until the first question of a new one. */
  chat: OpenChat | null;
  /** Set if the chat is a report, which cannot be continued here. */
  report: Reading | null;
  /** Another chat is being loaded and will replace this one. */
  isOpening: boolean;
  bubbles: readonly StudyBubble[];
  summary: ChatSummary | null;
  /** The chat whose summary is being written. */
  compacting: number | null;
  /** The time of the question whose answer is awaited; null if there is none. */
  busySince: number | null;
  /** The last question that was asked here, and not in another window. */
  askedId: number | null;
  /** How many times another stored chat was opened. */
  opened: number;
  /** The service's disclaimer for its answers. */
  disclaimer: string;
  /** The user was told that the first messages are no longer sent. */
  hasWarned: boolean;
  /**
   * Changes when another chat is shown or requested. Results that were loaded for an older view are
   * ignored.
   */
  view: number;
}

export interface ConversationStore extends Store<ConversationState> {
  patch: (bubbleId: number, part: Partial<StudyBubble>) => void;
  /** Shows another chat, or an empty one without `next`. */
  show: (next?: Partial<ConversationState>) => void;
}

const NEW = {
  chat: null,
  report: null,
  isOpening: false,
  bubbles: [],
  summary: null,
  askedId: null,
  disclaimer: '',
  hasWarned: false,
} satisfies Partial<ConversationState>;

/** The state of a conversation on screen. */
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
