import { useEffect } from 'react';
import { type Draft, useDraft } from '../../study/view/Composer';

/** What was typed and not sent waits here while its user looks something up on another page. */
let left = '';

export function useKeptDraft(handedOver?: string): Draft {
  const draft = useDraft(handedOver ?? left);
  useEffect(
    () => () => {
      const { text } = draft.get();
      // A question of another page, sent or left as it came, takes the place of nothing.
      if (handedOver === undefined || (text && text !== handedOver)) left = text;
    },
    [draft, handedOver],
  );
  return draft;
}
