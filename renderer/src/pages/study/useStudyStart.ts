import type { StudyChatListRow } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { type StudyIntent, useActions, useReadApp } from '../../app';
import { draftOf, keepDraft, prependDraft } from '../../lib/drafts';
import type { BoundCases } from '../../study/cases/boundCases';
import { caseOfPerson } from '../../study/cases/makeCase';
import { descOfCase } from '../../study/cases/storedCase';
import { buildChatMeta } from '../../study/cases/studyMeta';
import type { Conversation } from '../../study/conversation/conversation';
import { type OpenChat, type StoredChat, storedId } from '../../study/conversation/openChat';
import {
  type Draft,
  isNewQuestion,
  keptQuestion,
  lastQuestion,
  newQuestion,
  questionIn,
  useKeptDraft,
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
}

interface StudyStart {
  draft: Draft;
  /** Takes the question from the field to send it. */
  take: Draft['take'];
  /** Gets the list of chats when it has been read. */
  hearSessions: (sessions: readonly StudyChatListRow[]) => void;
  /** Call this when another chat is shown instead of the last one; null stands for a new chat. */
  turnTo: (last: StoredChat | null, next: StoredChat | null) => void;
}

/** Holds the stored chat that had a half-written question or a running answer. */
const PLACE_KEY = 'question:place';
/** Questions that are begun in new chats are kept under keys that begin with this one. */
const NEW_KEY = 'question:new';

/** The cases of a new chat with a half-written question. */
const casesKey = (key: string) => `${key}:cases`;
const keptCases = (key: string) =>
  (draftOf(casesKey(key)) as { meta: string } | undefined)?.meta ?? null;

/** Builds before 1.0.0 had one key for the question, and its chat or its cases in its place. */
function takeOverOlder(): void {
  const text = keptQuestion('question');
  if (!text) return;
  const { chat, meta } = (draftOf(PLACE_KEY) ?? {}) as { chat?: StoredChat; meta?: string };
  const key = chat ? questionIn(chat) : `${NEW_KEY}:older`;
  prependDraft(key, text);
  if (meta) keepDraft(casesKey(key), { meta });
  keepDraft('question', null);
}

function leftChat(): OpenChat | undefined {
  takeOverOlder();
  return (draftOf(PLACE_KEY) as { chat?: OpenChat } | undefined)?.chat;
}

/**
 * Opens the page with what another page handed over, else with a half-written question, else with
 * the chat whose answer the user has left, else with the latest chat.
 */
export function useStudyStart({ intent, conversation, cases }: Start): StudyStart {
  const { setStudyIntent } = useActions();
  const readApp = useReadApp();
  const [left] = useState(leftChat);
  const draft = useKeptDraft(
    conversation,
    () => {
      if (intent?.question) return newQuestion(NEW_KEY);
      return (left && !intent ? questionIn(left) : lastQuestion(NEW_KEY)) ?? newQuestion(NEW_KEY);
    },
    intent?.question,
  );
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
    const chatId = chat.then(
      (found) => found?.id,
      () => undefined,
    );
    void conversation.open(chatId, () => cases.get() === bound);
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
    const key = lastQuestion(NEW_KEY);
    draft.turnTo(newQuestion(NEW_KEY));
    if (key && (await goOnWith(keptCases(key))) && !draft.get().text) draft.turnTo(key);
  }
  const metaNow = () => {
    const { cases: list, isReferenced } = cases.get();
    return buildChatMeta(list.map(descOfCase), isReferenced);
  };

  const start = useEffectEvent(() => {
    const isBegun = keptQuestion(draft.key()) !== '';
    if (!intent && left) open(storedId(left).then((id) => (id === undefined ? id : left)));
    else if (isBegun) void goOnWith(keptCases(draft.key()));
    else if (!intent) open(latest.chat);
    if (!intent) return;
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
    // A question from another archive stays in its chat there until the user changes it here. Those
    // of a new chat get their cases first.
    const isSame = !chat && bound.restored === 0 && bound.cases.length === 0;
    if (isTyped && isSame && draft.get().text === leftText) return;
    const isBegun = isTyped || isBusy;
    // When the user comes back to a running answer, the latest chat may belong to another window.
    keepDraft(PLACE_KEY, isBegun && chat ? { chat } : null);
    if (chat) return;
    if (isTyped && !isNewQuestion(NEW_KEY, draft.key())) draft.moveTo(newQuestion(NEW_KEY));
    const meta = isBegun && metaNow();
    keepDraft(casesKey(draft.key()), meta && { meta });
  });
  useEffect(() => keepPlace(), [chat, isOpening, isTyped, isBusy, bound]);

  return {
    draft,
    take() {
      const key = draft.key();
      const sent = draft.take();
      // After a question from another page, an earlier one comes back if neither has a chart.
      const earlier = intent && !conversation.get().chat && lastQuestion(NEW_KEY, key);
      if (earlier && keptCases(earlier) === metaNow()) draft.turnTo(earlier);
      return () => {
        sent();
        keepDraft(casesKey(key), null);
      };
    },
    hearSessions: ([row]) => latest.tell(row),
    turnTo(last, next) {
      if (last && last.id === next?.id) return;
      if (next) return draft.turnTo(questionIn(next));
      if (!last && isNewQuestion(NEW_KEY, draft.key())) {
        keepDraft(casesKey(draft.key()), null);
        draft.set({ text: '' });
      }
      void goOnInNew();
    },
  };
}
