import { useEffect } from 'react';
import { draftOf, keepDraft } from '../../lib/drafts';
import { type Draft, useDraft } from '../../study/view/Composer';

/**
 * What is typed beside a board waits there. A question handed over from elsewhere takes its place
 * only until it is sent.
 */
export function useBoardDraft(key: string, handedOver?: string): Draft {
  const draft = useDraft(handedOver);
  useEffect(() => {
    let waiting = handedOver ? (draftOf(key) as string | undefined) : undefined;
    return draft.subscribe(() => {
      const { text } = draft.get();
      if (text === '' && waiting) draft.set({ text: waiting });
      else keepDraft(key, text);
      if (text === waiting) waiting = undefined;
    });
  }, [draft, key, handedOver]);
  return draft;
}
