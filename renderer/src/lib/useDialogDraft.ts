import { useEffect, useState } from 'react';
import { draftOf, keepDraft } from './drafts';

/**
 * What is typed into a dialog. It ends with the dialog, but not with a window that is closed around
 * it: then it stands there again when the dialog is next opened.
 */
export function useDialogDraft<Texts extends object>(key: string, initial: () => Texts) {
  const [start] = useState(initial);
  const [texts, setTexts] = useState(() => (draftOf(key) as Texts | undefined) ?? start);
  const isChanged = JSON.stringify(texts) !== JSON.stringify(start);
  useEffect(() => keepDraft(key, isChanged && texts), [key, isChanged, texts]);
  useEffect(() => () => keepDraft(key, null), [key]);
  return [texts, setTexts, isChanged] as const;
}
