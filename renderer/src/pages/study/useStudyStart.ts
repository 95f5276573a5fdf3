import type { StudyChatListRow } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { type StudyIntent, useActions, useReadApp } from '../../app';
import { draftOf, keepDraft } from '../../lib/drafts';
import type { BoundCases } from '../../study/cases/boundCases';
import { caseOfPerson } from '../../study/cases/makeCase';
import { descOfCase } from '../../study/cases/storedCase';
import { buildChatMeta } from '../../study/cases/studyMeta';
import type { Conversation } from '../../study/conversation/conversation';
import { type OpenChat, storedId } from '../../study/conversation/openChat';
import type { Draft } from '../../study/view/useKeptDraft';
import { useStoreValue } from '../../study/view/useStoreValue';

/** What another page handed over, available from the first render. */
export function useHandedOver(): StudyIntent | null {
  const readApp = useReadApp();
  return useState(() => readApp().studyIntent)[0];
}

interface Start {
  intent: StudyIntent | null;
  conversation: Conversation;
  cases: BoundCases;
  draft: Draft;
}

const PLACE_KEY = 'question:place';

/** Where a question was begun: in a stored chat, or in a new one about the cases of `meta`. */
type Place = { chat: OpenChat } | { meta: string | null };

/**
 * Opens the page with what another page handed over, else with a half-written question, else with
 * the chat whose answer the user has left, else with the latest chat. The returned
 * function takes the list of chats when it has been read.
 */
export function useStudyStart({ intent, conversation, cases, draft }: Start) {
  const { setStudyIntent } = useActions();
  const readApp = useReadApp();
  const [left] = useState(() => draftOf(PLACE_KEY) as Place | undefined);
  const [latest] = useState(() => {
    let tell: (chatId: number | undefined) => void = () => {};
    const chatId = new Promise<number | undefined>((resolve) => (tell = resolve));
    return { chatId, tell };
  });

  async function bindPerson(uid: string): Promise<void> {
    const row = await desk.db.getPerson(uid).catch(() => null);
    if (row) cases.change({ cases: [caseOfPerson(row, 'ziwei', readApp())], isReferenced: true });
  }
  /** Opens a chat, unless the user has begun something else by then. */
  function open(chatId: Promise<number | undefined>): void {
    const bound = cases.get();
    const found = chatId.catch(() => undefined);
    void conversation.open(found, () => cases.get() === bound);
  }
  async function goOnWith(meta: string | null): Promise<void> {
    const bound = cases.get();
    const stored = await cases.readCasesMeta(meta);
    if (cases.get() === bound) cases.restoreCasesMeta(undefined, stored);
  }

  const start = useEffectEvent(() => {
    if (!intent) {
      if (!left) open(latest.chatId);
      else if ('meta' in left) void goOnWith(left.meta);
      else open(storedId(left.chat));
      return;
    }
    setStudyIntent(null);
    const { personUid, chartCtx } = intent;
    if (personUid && !chartCtx) void bindPerson(personUid);
  });
  useEffect(() => start(), []);

  const chat = useStoreValue(conversation, (state) => state.chat);
  const isOpening = useStoreValue(conversation, (state) => state.isOpening);
  const isBusy = useStoreValue(conversation, ({ busySince }) => busySince !== null);
  const isTyped = useStoreValue(draft, ({ text }) => text !== '' && text !== intent?.question);
  const bound = useStoreValue(cases, (state) => state);
  const keepPlace = useEffectEvent(() => {
    if (conversation.get().isOpening) return;
    // If the user asks nothing about what another page handed over, the earlier question comes
    // back.
    if (intent && !chat && !isTyped) return;
    const meta = buildChatMeta(bound.cases.map(descOfCase), bound.isReferenced);
    const place: Place = chat ? { chat } : { meta };
    // When the user comes back to a running answer, the latest chat may belong to another window.
    keepDraft(PLACE_KEY, isTyped || isBusy ? place : null);
  });
  useEffect(() => keepPlace(), [chat, isOpening, isTyped, isBusy, bound]);
  return ([row]: readonly StudyChatListRow[]) => latest.tell(row?.id);
}
