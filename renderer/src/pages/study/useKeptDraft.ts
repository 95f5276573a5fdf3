import { useEffect } from 'react';
import { type Draft, useDraft } from '../../study/view/Composer';

/** What was typed and not sent waits here while its user looks something up on another page. */
let left = '';

export function useKeptDraft(handedOver?: string): Draft {
  const draft = useDraft(handedOver ?? left);
  useEffect(
    () => () => {
      left = draft.get().text;
    },
    [draft],
  );
  return draft;
}
