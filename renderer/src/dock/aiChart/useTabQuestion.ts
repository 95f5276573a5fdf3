import { useEffect, useState } from 'react';
import { draftOf, keepDraft, onDraftTyped } from '../../lib/drafts';

export interface TabQuestion {
  text: string;
  type: (text: string) => void;
  /** Call this when the question is sent. The text stays visible but is not kept as a draft. */
  ask: () => void;
}

/** Keeps an unsent question with its chart while the user looks at another one. */
export function useTabQuestion(key: string): TabQuestion {
  const [typed, setTyped] = useState({ key: '', text: '' });
  if (typed.key !== key) setTyped({ key, text: (draftOf(key) as string | undefined) ?? '' });
  useEffect(
    () => onDraftTyped(key, (text) => setTyped({ key, text: (text as string | undefined) ?? '' })),
    [key],
  );
  return {
    text: typed.text,
    type(text) {
      setTyped({ key, text });
      keepDraft(key, text);
    },
    ask: () => keepDraft(key, null),
  };
}
