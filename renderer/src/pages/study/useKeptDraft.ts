import { useEffect } from 'react';
import { draftOf, keepDraft } from '../../lib/drafts';
import { type Draft, useDraft } from '../../study/view/Composer';

const DRAFT_KEY = 'question';

/** What was typed and not sent waits while its user looks something up on another page. */
export function useKeptDraft(handedOver?: string): Draft {
  const draft = useDraft(handedOver ?? (draftOf(DRAFT_KEY) as string | undefined));
  useEffect(() => {
    const keep = () => keepDraft(DRAFT_KEY, draft.get().text);
    if (handedOver === undefined) return draft.subscribe(keep);
    return () => {
      const { text } = draft.get();
      // A question of another page, sent or left as it came, takes the place of nothing.
      if (text && text !== handedOver) keep();
    };
  }, [draft, handedOver]);
  return draft;
}
