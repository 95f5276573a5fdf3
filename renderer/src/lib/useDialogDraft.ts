import { useEffect, useState } from 'react';
import { draftOf, keepDraft } from './drafts';

/**
 * Keeps what is typed into a dialog. Closing the dialog discards it. If the window is closed
 * instead, the text is there again when the dialog is next opened.
 */
export function useDialogDraft<Texts extends object>(key: string, initial: () => Texts) {
  const [start] = useState(initial);
  const [texts, setTexts] = useState(() => (draftOf(key) as Texts | undefined) ?? start);
  const isChanged = JSON.stringify(texts) !== JSON.stringify(start);
  useEffect(() => keepDraft(key, isChanged && texts), [key, isChanged, texts]);
  useEffect(() => () => keepDraft(key, null), [key]);
  return [texts, setTexts, isChanged] as const;
}
