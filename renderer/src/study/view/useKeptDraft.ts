import { useEffect, useState } from 'react';
import { createStore, type Store } from '../../app/store';
import { draftOf, keepDraft, onDraftTyped } from '../../lib/drafts';

/** What is being typed. It stands outside of the page, so that a letter draws only its own field. */
export type Draft = Store<{ text: string }>;

export const keptQuestion = (key: string): string => (draftOf(key) as string | undefined) ?? '';

/**
 * A half-written question waits while its user looks something up. One that is handed over from
 * elsewhere takes its place only until it is sent.
 */
export function useKeptDraft(key: string, handedOver?: string): Draft {
  const [draft] = useState(() =>
    createStore({ text: handedOver ?? keptQuestion(key) }, (next) => next),
  );
  useEffect(() => {
    let waiting = handedOver === undefined ? '' : keptQuestion(key);
    return draft.subscribe(() => {
      const { text } = draft.get();
      if (text === '' && waiting) return draft.set({ text: waiting });
      if (text === waiting) waiting = '';
      keepDraft(key, text);
    });
  }, [draft, key, handedOver]);
  useEffect(
    () => onDraftTyped(key, (typed) => draft.set({ text: (typed as string | undefined) ?? '' })),
    [draft, key],
  );
  return draft;
}
