import { endedText } from '@vondrel/bridge';
import type { AnswerListener } from '../answer/requestAnswer';
import type { StudyBubble } from './bubbles';
import type { ConversationStore } from './conversationStore';

/** One frame of the screen. */
const SHOW_MS = 16;

export interface ArrivingAnswer {
  /** The text that has arrived. A code block that is still open is closed. */
  text: () => string;
  hear: AnswerListener['onPiece'];
  /** Shows at once what has arrived. `end` changes the bubble as well. */
  show: (end?: Partial<StudyBubble>) => void;
}

/** Shows an answer in its bubble while it arrives. */
export function arrivingAnswer(store: ConversationStore, bubbleId: number): ArrivingAnswer {
  let content = '';
  let reasoning = '';
  let showing: ReturnType<typeof setTimeout> | undefined;

  function show(end: Partial<StudyBubble> = {}): void {
    clearTimeout(showing);
    showing = undefined;
    store.patch(bubbleId, { content, ...(reasoning && { reasoning }), ...end });
  }

  return {
    text: () => endedText(content),
    hear(name, data) {
      if (name === 'disclaimer') store.set({ disclaimer: data });
      else if (name === 'delta') content += data;
      else if (name === 'reasoning') reasoning += data;
      // Renders at most once per frame, because pieces arrive faster.
      showing ??= setTimeout(show, SHOW_MS);
    },
    show,
  };
}
