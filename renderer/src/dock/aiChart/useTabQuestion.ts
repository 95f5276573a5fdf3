import { useState } from 'react';
import { draftOf, keepDraft } from '../../lib/drafts';

export interface TabQuestion {
  text: string;
  type: (text: string) => void;
  /** It was asked: it stays to be read, and is not kept for later. */
  ask: () => void;
}

/** What is to be asked of a chart waits beside that chart while its user looks at another one. */
export function useTabQuestion(key: string): TabQuestion {
  const [typed, setTyped] = useState({ key: '', text: '' });
  if (typed.key !== key) setTyped({ key, text: (draftOf(key) as string | undefined) ?? '' });
  return {
    text: typed.text,
    type(text) {
      setTyped({ key, text });
      keepDraft(key, text);
    },
    ask: () => keepDraft(key, null),
  };
}
