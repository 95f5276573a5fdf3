import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { StudyIntent } from '../../app';
import { draftOf, keepDraft } from '../../lib/drafts';
import type { BoundCases } from '../../study/cases/boundCases';
import { type CaseCtx, isSameCase } from '../../study/cases/caseCtx';
import type { Conversation } from '../../study/conversation/conversation';
import { type OpenChat, type StoredChat, storedId } from '../../study/conversation/openChat';
import { asideKey, bringBack, type Draft, putAside } from '../../study/view/useKeptDraft';
import { useStoreValue } from '../../study/view/useStoreValue';

interface Board {
  isOpen: boolean;
  draftKey: string;
  currentCase: CaseCtx | null;
  intent: StudyIntent | null;
}

interface Talk {
  conversation: Conversation;
  cases: BoundCases;
  draft: Draft;
}

/** A chat with an unsent question or a running answer. */
interface BegunChat extends OpenChat {
  /** The next question in it would have been about the board. */
  isOfBoard?: boolean;
}

/**
 * Remembers the chat of an unsent question or a running answer while the user looks at something else,
 * also over a restart, and opens it again beside its board. If it was about another client, `onOther`
 * is called to begin a new one instead.
 *
 * Call the returned function right before another chat is shown, with null for a new one: a
 * half-written question stays in its own chat.
 */
export function useBegunChat(
  { isOpen, draftKey, currentCase, intent }: Board,
  { conversation, cases, draft }: Talk,
  onOther: () => void,
): (next: StoredChat | null) => void {
  const key = `${draftKey}:chat`;
  /** Holds a question that was begun in a new chat when a stored one was shown. */
  const newKey = `${draftKey}:new`;
  const [begun] = useState(() => (intent ? undefined : (draftOf(key) as BegunChat | undefined)));
  const start = useEffectEvent(() => {
    if (begun) void conversation.open(storedId(begun));
    else if (!intent && !draft.get().text) bringBack(draft, newKey);
  });
  useEffect(() => start(), []);

  const bound = useStoreValue(cases, (state) => state.cases[0]);
  const restored = useStoreValue(cases, (state) => state.restored);
  const isOfBoard = !bound || isSameCase(bound, currentCase);
  const isCompared = useRef(false);
  const compare = useEffectEvent(() => {
    if (isCompared.current || restored === 0 || !currentCase) return;
    isCompared.current = true;
    if (isOfBoard || conversation.get().chat?.id !== begun?.id) return;
    // The board may have been stepped since the last question.
    if (begun?.isOfBoard) cases.follow(currentCase);
    else onOther();
  });
  // Runs before the effect that sends a question which waits for this chat.
  useLayoutEffect(() => compare(), [restored, currentCase]);

  const chat = useStoreValue(conversation, (state) => state.chat);
  const isBusy = useStoreValue(conversation, ({ busySince }) => busySince !== null);
  const isTyped = useStoreValue(draft, ({ text }) => text !== '');
  const keep = useEffectEvent(() => {
    const { chat: open, isOpening } = conversation.get();
    // An answer that ends while the panel is closed has not been seen yet.
    if (!isOpen || isOpening) return;
    if (!isTyped && !isBusy) keepDraft(key, null);
    else if (open) keepDraft(key, { ...open, isOfBoard });
  });
  useEffect(() => keep(), [isOpen, chat, isBusy, isTyped, isOfBoard]);

  return (next) => {
    const { chat: last } = conversation.get();
    if (last && last.id === next?.id) return;
    const keyIn = (each: StoredChat | null) => (each ? asideKey(each) : newKey);
    if (last || next) putAside(draft, keyIn(last));
    else draft.set({ text: '' });
    bringBack(draft, keyIn(next));
    if (!next) keepDraft(key, null);
  };
}
