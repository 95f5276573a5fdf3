import type { Store } from '../../app/store';
import { reportError } from '../../lib/reportError';
import type { Settings } from '../../settings/types';
import { type AnswerEnd, requestAnswer, type ShownAnswer } from '../answer/requestAnswer';
import type { BoundCases } from '../cases/boundCases';
import { runCompact } from '../compaction/runCompact';
import { arrivingAnswer } from './arrivingAnswer';
import { endedAnswer, makeBubble } from './bubbles';
import { catchUp } from './catchUp';
import { type ConversationState, createConversationStore } from './conversationStore';
import { keepQuestion } from './keepQuestion';
import { type OpenChat, STUDY_SCENE } from './openChat';
import { readChat } from './readChat';
import { messagesWith, type Question, sendQuestion } from './sendQuestion';

interface ConversationOptions {
  cases: BoundCases;
  readSettings: () => Settings;
  /** Shows a message to the user. */
  tell: (text: string) => void;
  /** Also summarises the chat after a stopped answer. */
  compactsAfterStop?: boolean;
  /** The usage figures get the duration of answers, and whether one was stopped. */
  reportsTimes?: boolean;
}

export interface Conversation extends Pick<Store<ConversationState>, 'get' | 'subscribe'> {
  /**
   * Does nothing while another answer is awaited. Calls `onSent` once the main process has the
   * question.
   */
  ask: (question: Question, onSent?: () => void) => void;
  /** Ends the running answer. Resolves when what has arrived is stored. */
  stop: () => Promise<void>;
  /** Shows no more of the running answer, which goes on and is stored in its chat. */
  leave: () => void;
  /**
   * Shows a stored chat once it is completely loaded, if `isWanted` still returns true. The id may
   * be a promise; undefined means that there is no chat to open.
   */
  open: (chat: number | Promise<number | undefined>, isWanted?: () => boolean) => Promise<void>;
  /** Leaves the running answer and starts a new chat with the same cases. */
  startNew: () => void;
  /** Resolves to true if the deleted chat was the open one. */
  remove: (chatId: number) => Promise<boolean>;
  recompact: () => Promise<void>;
  /** Shows messages that were added to the open chat elsewhere. */
  catchUp: () => Promise<void>;
}

/**
 * A conversation with the AI. It stores the questions, and the main process stores the answers. It
 * works without a page: components subscribe to it and pass it finished questions.
 */
export function createConversation(options: ConversationOptions): Conversation {
  const { cases, readSettings, tell, compactsAfterStop = false, reportsTimes = false } = options;
  const store = createConversationStore();
  /** The answer that is awaited. */
  let run: ShownAnswer | null = null;

  const track = (name: string, params: Record<string, string | number | undefined>) =>
    desk.track.event(name, { channel: 'A', ...params });

  function ask(question: Question, onSent = () => {}): void {
    if (run) return;
    if (store.get().report) store.show();
    const before = store.get();
    const { charts } = question;
    const shared = { refChart: charts.length > 0, charts };
    const asked = makeBubble({ role: 'user', content: question.text, ...shared });
    const answer = makeBubble({ role: 'assistant', content: '', streaming: true, ...shared });
    const stored = keepQuestion(store, cases, question, asked.id);
    const startedAt = Date.now();
    run = show(
      answer.id,
      async () => {
        const settings = readSettings();
        const { messages, droppedRounds } = await messagesWith(question, before, settings);
        const kept = await stored;
        if (droppedRounds > 0 && !store.get().hasWarned) {
          store.set({ hasWarned: true });
          tell('长会话已超出上下文，早期内容暂未整理');
        }
        const started = await sendQuestion(question, messages, kept, settings);
        onSent();
        return started;
      },
      (end) => {
        settle(asked.id, end);
        report(end, question, startedAt);
      },
    );
    store.set({
      bubbles: [...before.bubbles, asked, answer],
      askedId: asked.id,
      busySince: startedAt,
    });
    track('ai_explain_start', {
      scene: STUDY_SCENE,
      refChart: shared.refChart ? 1 : 0,
      ...(reportsTimes && { caseCount: cases.get().cases.length }),
    });
  }

  /** Shows the answer to the last question if it is still arriving. */
  function follow({ id, createTime }: OpenChat): void {
    const { view, bubbles } = store.get();
    const asked = bubbles.at(-1);
    if (asked?.role !== 'user') return;
    const { refChart, charts } = asked;
    const shared = { refChart, charts };
    const answer = makeBubble({ role: 'assistant', content: '', streaming: true, ...shared });
    const followed = show(answer.id, async () => {
      const found = await desk.ai.follow({ id, createTime });
      if (!found || run || store.get().view !== view) throw new Error('没有可以接着显示的回答');
      run = followed;
      store.set({ bubbles: [...store.get().bubbles, answer], busySince: Date.now() });
      return found;
    });
  }

  /** Shows an answer in its bubble until it has ended. */
  function show(
    bubbleId: number,
    start: () => Promise<{ id: number }>,
    onOver = (_end: AnswerEnd) => {},
  ): ShownAnswer {
    const arriving = arrivingAnswer(store, bubbleId);
    const shown = requestAnswer(desk.ai, start, { onPiece: arriving.hear, onEnd });

    function onEnd(end: AnswerEnd): void {
      if (run !== shown) return;
      run = null;
      arriving.show(endedAnswer(end, arriving.text()));
      store.set({ busySince: null });
      onOver(end);
      const { how, stored } = end;
      const isCompacted = how !== 'stopped' || compactsAfterStop;
      if (typeof stored === 'object' && isCompacted) void maybeCompact(stored.chat.id);
      void hearOthers();
    }
    return shown;
  }

  /** A question that could not be stored at first is stored with its answer, perhaps in a new chat. */
  function settle(askedId: number, { stored }: AnswerEnd): void {
    const { bubbles, chat: open } = store.get();
    const asked = bubbles.find(({ id }) => id === askedId);
    if (!asked || asked.dbId !== undefined) return;
    if (typeof stored !== 'object') return store.patch(askedId, { unsaved: stored ?? 'never' });
    store.patch(askedId, { dbId: stored.question?.id });
    const { id, createTime, title } = stored.chat;
    if (id === open?.id) return;
    store.set({ chat: { id, createTime, title: title ?? '' } });
    cases.adopt(id);
  }

  function report(end: AnswerEnd, { context, skill }: Question, startedAt: number): void {
    const duration = reportsTimes && { durationMs: Math.max(0, Date.now() - startedAt) };
    if (end.how === 'done') track('ai_explain_done', { ...duration });
    else if (end.how === 'stopped') {
      if (reportsTimes) track('ai_explain_abort', { ...duration });
    } else {
      const result = end.isUnsent ? 'send-error' : 'error';
      track('ai_explain_fail', { ...duration, result });
      if (!end.isUnsent) return;
      const books = context.books?.join(',') || '-';
      const about = { scene: STUDY_SCENE, books, skill: skill?.id ?? '-' };
      reportError('研习发送异常', end.error, about);
    }
  }

  /** Messages were added while a chat was being opened, perhaps to that one. */
  let isBehind = false;
  async function hearOthers(): Promise<void> {
    isBehind = store.get().isOpening;
    if (!isBehind) await catchUp(store, cases);
  }

  const stop = async () => run?.stop();

  function leave(): void {
    run?.leave();
    run = null;
    store.set({ busySince: null });
  }

  /** Returns whether there is a new summary. */
  async function maybeCompact(chatId: number, isFresh = false): Promise<boolean> {
    store.set({ compacting: chatId });
    const summary = await runCompact({ chatId, settings: readSettings(), isFresh });
    const { chat, compacting } = store.get();
    if (compacting === chatId) store.set({ compacting: null });
    if (summary && chat?.id === chatId) store.set({ summary });
    return summary !== null;
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    ask,
    stop,
    leave,
    catchUp: hearOthers,

    async open(wanted, isWanted = () => true) {
      const asked = store.get().view + 1;
      // The chat of the running answer is open already.
      const isOpen = run !== null && store.get().chat?.id === wanted;
      store.set({ view: asked, isOpening: !isOpen });
      if (isOpen) return;
      try {
        const chatId = await wanted;
        if (chatId === undefined) return;
        const { stored, shown } = await readChat(chatId, cases);
        const { view, chat, opened } = store.get();
        if (asked !== view || !isWanted()) return;
        leave();
        cases.restoreCasesMeta(chatId, stored);
        // A report keeps its persons, even if the next question is about others.
        if (shown.report) cases.release();
        store.show({ ...shown, opened: chat?.id === chatId ? opened : opened + 1 });
        follow(shown.chat);
      } catch (error) {
        reportError('研习会话载入失败', error, { chatId: await wanted });
        tell('加载会话失败');
      } finally {
        if (asked === store.get().view) store.set({ isOpening: false });
        if (isBehind) void hearOthers();
      }
    },

    startNew() {
      leave();
      store.show();
      cases.release();
    },

    async remove(chatId) {
      await desk.chatHistory.delete(chatId);
      const { chat, isOpening } = store.get();
      if (chat?.id !== chatId || isOpening) return false;
      void stop();
      leave();
      store.show();
      cases.release();
      return true;
    },

    async recompact() {
      const asked = store.get().chat;
      if (!asked || (await maybeCompact(asked.id, true))) return;
      if (store.get().chat?.id === asked.id) tell('没能重新压缩，原来的摘要仍然有效。请稍后再试。');
    },
  };
}
