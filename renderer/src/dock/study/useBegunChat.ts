import { useEffect, useEffectEvent, useRef } from 'react';
import { draftOf, keepDraft } from '../../lib/drafts';
import type { Conversation } from '../../study/conversation/conversation';
import { type OpenChat, storedId } from '../../study/conversation/openChat';
import type { Draft } from '../../study/view/useKeptDraft';
import { useStoreValue } from '../../study/view/useStoreValue';

/**
 * Remembers the chat of an unsent question or a running answer, because the page may crash. The
 * returned function opens that chat again beside its board.
 */
export function useBegunChat(
  draftKey: string,
  conversation: Conversation,
  draft: Draft,
): () => void {
  const key = `${draftKey}:chat`;
  const chat = useStoreValue(conversation, (state) => state.chat);
  const isBusy = useStoreValue(conversation, ({ busySince }) => busySince !== null);
  const isTyped = useStoreValue(draft, ({ text }) => text !== '');
  /** The board of the shown chat. A running answer stays on screen when the board changes. */
  const shownBeside = useRef(key);
  const keep = useEffectEvent(() => {
    if (!isBusy) shownBeside.current = key;
    const { chat: open, isOpening } = conversation.get();
    if (shownBeside.current !== key || isOpening) return;
    if (!isTyped && !isBusy) keepDraft(key, null);
    else if (open) keepDraft(key, open);
  });
  useEffect(() => keep(), [key, chat, isBusy, isTyped]);
  const leave = useEffectEvent(() => {
    if (!isTyped && isBusy) keepDraft(key, null);
  });
  useEffect(() => () => leave(), []);

  return () => {
    const begun = draftOf(key) as OpenChat | undefined;
    if (begun) void conversation.open(storedId(begun));
  };
}
