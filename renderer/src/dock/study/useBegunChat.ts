import { useEffect, useEffectEvent } from 'react';
import { draftOf, keepDraft } from '../../lib/drafts';
import type { Conversation } from '../../study/conversation/conversation';
import { type OpenChat, storedId } from '../../study/conversation/openChat';
import type { Draft } from '../../study/view/useKeptDraft';
import { useStoreValue } from '../../study/view/useStoreValue';

interface Panel {
  isOpen: boolean;
  draftKey: string;
}

/**
 * Remembers the chat of an unsent question or a running answer while the user looks at something else,
 * also over a restart. The returned function opens that chat again beside its board.
 */
export function useBegunChat(
  { isOpen, draftKey }: Panel,
  conversation: Conversation,
  draft: Draft,
): () => void {
  const key = `${draftKey}:chat`;
  const chat = useStoreValue(conversation, (state) => state.chat);
  const isBusy = useStoreValue(conversation, ({ busySince }) => busySince !== null);
  const isTyped = useStoreValue(draft, ({ text }) => text !== '');
  const keep = useEffectEvent(() => {
    const { chat: open, isOpening } = conversation.get();
    // A closed panel still has the chat of the board beside which it was closed.
    if (!isOpen || isOpening) return;
    if (!isTyped && !isBusy) keepDraft(key, null);
    else if (open) keepDraft(key, open);
  });
  useEffect(() => keep(), [isOpen, key, chat, isBusy, isTyped]);

  return () => {
    const begun = draftOf(key) as OpenChat | undefined;
    if (begun) void conversation.open(storedId(begun));
  };
}
