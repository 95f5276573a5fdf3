import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { StudyIntent } from '../../app';
import { draftOf, keepDraft } from '../../lib/drafts';
import type { BoundCases } from '../../study/cases/boundCases';
import { type CaseCtx, isSameCase } from '../../study/cases/caseCtx';
import type { Conversation } from '../../study/conversation/conversation';
import { type OpenChat, type StoredChat, storedId } from '../../study/conversation/openChat';
import {
  type Draft,
  isNewQuestion,
  lastQuestion,
  newQuestion,
  questionIn,
  useKeptDraft,
} from '../../study/view/useKeptDraft';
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
}

/** A chat with an unsent question or a running answer. */
interface BegunChat extends OpenChat {
  /** The next question in it would have been about the board. */
  isOfBoard?: boolean;
}

interface BoardQuestion {
  draft: Draft;
  /** Call this right before another chat is shown, with null for a new one. */
  turnTo: (next: StoredChat | null) => void;
  /** Call this after the open chat was deleted. */
  leaveDeleted: () => void;
  /**
   * Takes the question from the field to send it. After one from the board, an earlier question about
   * the same client comes back.
   */
  take: Draft['take'];
}

/**
 * Remembers the chat of an unsent question or a running answer while the user looks at something else,
 * also over a restart, and opens it again beside its board. One about another client waits in the
 * list of chats.
 */
export function useBegunChat(
  { isOpen, draftKey, currentCase, intent }: Board,
  { conversation, cases }: Talk,
): BoardQuestion {
  const key = `${draftKey}:chat`;
  const [begun] = useState(() => {
    const chat = draftOf(key) as BegunChat | undefined;
    return chat?.isOfBoard && !intent ? chat : undefined;
  });
  const waiting = (except?: string) => lastQuestion(draftKey, except);
  const draft = useKeptDraft(
    conversation,
    () => (begun ? questionIn(begun) : (!intent && waiting()) || newQuestion(draftKey)),
    intent?.question,
  );
  const start = useEffectEvent(() => {
    if (begun) void conversation.open(storedId(begun));
  });
  useEffect(() => start(), []);

  const lastKey = useRef(draftKey);
  const followKey = useEffectEvent(() => {
    // The board was saved, and its questions have moved.
    draft.moveTo(draft.key().replace(lastKey.current, draftKey));
    lastKey.current = draftKey;
  });
  useEffect(() => followKey(), [draftKey]);

  const bound = useStoreValue(cases, (state) => state.cases[0]);
  const restored = useStoreValue(cases, (state) => state.restored);
  const isOfBoard = !bound || isSameCase(bound, currentCase);
  const isCompared = useRef(false);
  const compare = useEffectEvent(() => {
    if (isCompared.current || restored === 0 || !currentCase) return;
    isCompared.current = true;
    // The board may have been stepped since the last question.
    if (!isOfBoard && conversation.get().chat?.id === begun?.id) cases.follow(currentCase);
  });
  // Runs before the effect that sends a question which waits for this chat.
  useLayoutEffect(() => compare(), [restored, currentCase]);

  const chat = useStoreValue(conversation, (state) => state.chat);
  const isBusy = useStoreValue(conversation, ({ busySince }) => busySince !== null);
  const isTyped = useStoreValue(draft, ({ text }) => text !== '' && text !== intent?.question);
  const keep = useEffectEvent(() => {
    const { chat: open, isOpening } = conversation.get();
    // An answer that ends while the panel is closed has not been seen yet.
    if (!isOpen || isOpening) return;
    // The earlier chat comes back if the user does nothing with a question from the board, or if it
    // belongs to another archive.
    if (!open && isTyped === !intent) return;
    keepDraft(key, open && (isTyped || isBusy) ? { ...open, isOfBoard } : null);
  });
  useEffect(() => keep(), [isOpen, chat, isBusy, isTyped, isOfBoard]);

  return {
    draft,
    turnTo(next) {
      const { chat: last } = conversation.get();
      if (last && last.id === next?.id) return;
      if (next) return draft.turnTo(questionIn(next));
      if (!last && isNewQuestion(draftKey, draft.key())) draft.set({ text: '' });
      draft.turnTo(waiting() ?? newQuestion(draftKey));
      keepDraft(key, null);
    },
    leaveDeleted() {
      // A question about another client must not be asked about this board.
      if (isOfBoard) draft.moveTo(newQuestion(draftKey));
      else draft.turnTo(waiting() ?? newQuestion(draftKey));
      keepDraft(key, null);
    },
    take() {
      const sent = draft.take();
      const earlier = intent && !conversation.get().chat && waiting(draft.key());
      if (earlier) draft.turnTo(earlier);
      return sent;
    },
  };
}
