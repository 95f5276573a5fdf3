import type { StudyChatListRow } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { type StudyIntent, useActions, useReadApp } from '../../app';
import { draftOf, keepDraft } from '../../lib/drafts';
import type { BoundCases } from '../../study/cases/boundCases';
import { caseOfPerson } from '../../study/cases/makeCase';
import { descOfCase } from '../../study/cases/storedCase';
import { buildChatMeta } from '../../study/cases/studyMeta';
import type { Conversation } from '../../study/conversation/conversation';
import { type OpenChat, type StoredChat, storedId } from '../../study/conversation/openChat';
import {
  asideKey,
  bringBack,
  type Draft,
  keptQuestion,
  putAside,
} from '../../study/view/useKeptDraft';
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
/** A question that was begun in a new chat when a stored one was shown, and the cases of that chat. */
const NEW_KEY = 'question:new';
const NEW_CASES_KEY = 'question:new:cases';

/** Where a question was begun: in a stored chat, or in a new one about the cases of `meta`. */
type Place = { chat: OpenChat } | { meta: string | null };

/**
 * Opens the page with what another page handed over, else with a half-written question, else with
 * the chat whose answer the user has left, else with the latest chat.
 *
 * `hearSessions` takes the list of chats when it has been read. Call `turnTo` when another chat is
 * shown instead of the last one; null stands for a new chat. A half-written question stays in its own
 * chat.
 */
export function useStudyStart({ intent, conversation, cases, draft }: Start) {
  const { setStudyIntent } = useActions();
  const readApp = useReadApp();
  const [left] = useState(() => draftOf(PLACE_KEY) as Place | undefined);
  const [leftText] = useState(() => draft.get().text);
  const [latest] = useState(() => {
    let tell: (chat: StoredChat | undefined) => void = () => {};
    const chat = new Promise<StoredChat | undefined>((resolve) => (tell = resolve));
    return { chat, tell };
  });

  async function bindPerson(uid: string): Promise<void> {
    const row = await desk.db.getPerson(uid).catch(() => null);
    if (row) cases.change({ cases: [caseOfPerson(row, 'ziwei', readApp())], isReferenced: true });
  }
  /** Opens a chat, unless the user has begun something else by then. */
  function open(chat: Promise<StoredChat | undefined>): void {
    const bound = cases.get();
    let found: StoredChat | undefined;
    const chatId = chat.then(
      (each) => (found = each)?.id,
      () => undefined,
    );
    void conversation.open(chatId, () => {
      if (cases.get() !== bound) return false;
      if (found && !draft.get().text) bringBack(draft, asideKey(found));
      return true;
    });
  }
  /** Resolves to false if the user has chosen other cases by then. */
  async function goOnWith(meta: string | null): Promise<boolean> {
    const bound = cases.get();
    const stored = await cases.readCasesMeta(meta);
    if (cases.get() !== bound) return false;
    cases.restoreCasesMeta(undefined, stored);
    return true;
  }
  async function goOnInNew(): Promise<void> {
    const { meta } = (draftOf(NEW_CASES_KEY) ?? { meta: null }) as { meta: string | null };
    if (await goOnWith(meta)) bringBack(draft, NEW_KEY);
  }
  const metaNow = () => {
    const { cases: list, isReferenced } = cases.get();
    return buildChatMeta(list.map(descOfCase), isReferenced);
  };

  const start = useEffectEvent(() => {
    if (!intent) {
      if (!left && keptQuestion(NEW_KEY)) void goOnInNew();
      else if (!left) open(latest.chat);
      else if ('meta' in left) void goOnWith(left.meta);
      else open(storedId(left.chat).then((id) => (id === undefined ? id : left.chat)));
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
    // A question from another archive stays in its chat there until the user changes it here.
    const isSame = !chat && bound.cases.length === 0 && draft.get().text === leftText;
    if (left && 'chat' in left && isTyped && isSame) return;
    const place: Place = chat ? { chat } : { meta: metaNow() };
    // When the user comes back to a running answer, the latest chat may belong to another window.
    keepDraft(PLACE_KEY, isTyped || isBusy ? place : null);
  });
  useEffect(() => keepPlace(), [chat, isOpening, isTyped, isBusy, bound]);

  const turnTo = (last: StoredChat | null, next: StoredChat | null) => {
    if (last && last.id === next?.id) return;
    if (last) putAside(draft, asideKey(last));
    else if (!next) draft.set({ text: '' });
    else if (draft.get().text) {
      keepDraft(NEW_CASES_KEY, { meta: metaNow() });
      putAside(draft, NEW_KEY);
    }
    if (next) bringBack(draft, asideKey(next));
    else if (keptQuestion(NEW_KEY)) void goOnInNew();
  };
  const hearSessions = ([row]: readonly StudyChatListRow[]) => latest.tell(row);
  return { hearSessions, turnTo };
}
