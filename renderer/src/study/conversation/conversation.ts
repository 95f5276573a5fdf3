import { ensureBookDisclaimer } from '@vondrel/bridge';
import type { Store } from '../../app/store';
import { reportError } from '../../lib/reportError';
import type { Settings } from '../../settings/types';
import { friendlyAiError } from '../answer/friendlyAiError';
import { type AnswerEnd, requestAnswer } from '../answer/requestAnswer';
import type { BoundCases } from '../cases/boundCases';
import { runCompact } from '../compaction/runCompact';
import { type ArrivingAnswer, arrivingAnswer } from './arrivingAnswer';
import { failureText, leftText, makeBubble } from './bubbles';
import { catchUp } from './catchUp';
import { type ConversationState, createConversationStore } from './conversationStore';
import { followAnswer, type Followed } from './followAnswer';
import { leaveFormerChat, reopenFormerChat } from './formerChat';
import { keepAnswer } from './keepAnswer';
import { keepQuestion } from './keepQuestion';
import { isStored, type OpenChat, STUDY_SCENE } from './openChat';
import { readChat } from './readChat';
import { messagesWith, type Question, sendQuestion } from './sendQuestion';

const NOTHING_CAME = '这次没有收到任何内容，请再试一次';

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
  /** Does nothing while another answer is awaited. */
  ask: (question: Question) => void;
  /** Ends the running answer; what has arrived is kept. Resolves when it is stored. */
  stop: () => Promise<void>;
  /** The same, for when the user leaves: the stored answer is marked as incomplete. */
  leave: () => Promise<void>;
  /**
   * Shows a stored chat once it is completely loaded, if `isWanted` still returns true. The id may
   * be a promise; undefined means that there is no chat to open.
   */
  open: (chat: number | Promise<number | undefined>, isWanted?: () => boolean) => Promise<void>;
  /** Starts a new chat with the same cases. */
  startNew: () => void;
  /** Resolves to true if the deleted chat was the open one. */
  remove: (chatId: number) => Promise<boolean>;
  recompact: () => Promise<void>;
  /** Shows messages that were added to the open chat elsewhere. */
  catchUp: () => Promise<void>;
  /**
   * Call this when another database may have been opened. If it lacks the open chat, the messages
   * on screen become the start of a new chat there.
   */
  moveOver: () => Promise<void>;
}

/** A running answer. */
interface Run {
  question: Question;
  askedId: number;
  answerId: number;
  answer: ArrivingAnswer;
  startedAt: number;
  /** The chat in which the question was stored; null if that failed. */
  chat: Promise<OpenChat | null>;
  cancel: () => void;
}

/**
 * A conversation with the AI. Messages are stored while it goes on. It works without a page:
 * components subscribe to it and pass it finished questions.
 */
export function createConversation(options: ConversationOptions): Conversation {
  const { cases, readSettings, tell, compactsAfterStop = false, reportsTimes = false } = options;
  const store = createConversationStore();
  let run: Run | null = null;

  const track = (name: string, params: Record<string, string | number | undefined>) =>
    desk.track.event(name, { channel: 'A', ...params });
  const duration = ({ startedAt }: Run) =>
    reportsTimes ? { durationMs: Math.max(0, Date.now() - startedAt) } : {};

  function ask(question: Question): void {
    if (run || followed) return;
    if (store.get().isReport) store.show();
    const before = store.get();
    const { caseNames } = question;
    const shared = { refChart: caseNames.length > 0, caseNames };
    const asked = makeBubble({ role: 'user', content: question.text, ...shared });
    const answer = makeBubble({ role: 'assistant', content: '', streaming: true, ...shared });
    const mine: Run = {
      question,
      askedId: asked.id,
      answerId: answer.id,
      answer: arrivingAnswer(store, answer.id),
      startedAt: Date.now(),
      chat: keepQuestion(store, cases, question, asked.id),
      cancel: () => {},
    };
    run = mine;
    store.set({
      bubbles: [...before.bubbles, asked, answer],
      askedId: asked.id,
      busySince: mine.startedAt,
    });
    track('ai_explain_start', {
      scene: STUDY_SCENE,
      refChart: shared.refChart ? 1 : 0,
      ...(reportsTimes && { caseCount: cases.get().cases.length }),
    });

    const start = async () => {
      const settings = readSettings();
      const { messages, droppedRounds } = await messagesWith(question, before, settings);
      const chat = await mine.chat;
      if (run !== mine) throw new Error('stopped');
      if (droppedRounds > 0 && !store.get().hasWarned) {
        store.set({ hasWarned: true });
        tell('长会话已超出上下文，早期内容暂未整理');
      }
      return sendQuestion(question, messages, chat, settings);
    };
    mine.cancel = requestAnswer(desk.ai, start, {
      onPiece: mine.answer.hear,
      onEnd: (end) => finishBubble(mine, end),
    });
  }

  /** An answer to the question of a page that has crashed. */
  let followed: Followed | null = null;
  const follow = (chat: OpenChat) =>
    followAnswer(
      store,
      chat,
      (found) => (followed = found),
      () => (followed = null),
    );

  function finishBubble(mine: Run, end: AnswerEnd): void {
    run = null;
    const arrived = mine.answer.text();
    const { context, skill } = mine.question;
    const isEmpty = end.ok && !end.truncated && !arrived.trim();
    const err = end.ok ? (isEmpty ? NOTHING_CAME : undefined) : friendlyAiError(end.error);
    if (!end.ok && end.isUnsent) {
      const books = context.books?.join(',') || '-';
      reportError('研习发送异常', end.error, {
        scene: STUDY_SCENE,
        books,
        skill: skill?.id ?? '-',
      });
    }
    const text = end.ok ? ensureBookDisclaimer(arrived, context.bookNames ?? []) : arrived;
    mine.answer.show({
      content: text,
      streaming: false,
      ...(err && { err }),
      ...(end.ok && end.truncated && { truncated: true }),
    });
    store.set({ busySince: null });
    track(end.ok ? 'ai_explain_done' : 'ai_explain_fail', {
      ...duration(mine),
      ...(!end.ok && { result: end.isUnsent ? 'send-error' : 'error' }),
    });
    const kept = err ? failureText(text, err) : text;
    if (kept) void settle(mine, kept, err !== undefined).then(maybeCompact);
  }

  /** Stores an answer; resolves to the id of its chat. */
  async function settle(mine: Run, text: string, isErr: boolean): Promise<number | null> {
    const chatId = await keepAnswer(store, await mine.chat, {
      bubbleId: mine.answerId,
      text,
      isErr,
      refChart: mine.question.caseNames.length > 0,
    });
    if (chatId !== null) void hearOthers();
    return chatId;
  }

  /** Messages were added while a chat was being opened, perhaps to that one. */
  let isBehind = false;
  async function hearOthers(): Promise<void> {
    isBehind = store.get().isOpening;
    if (!isBehind) await catchUp(store, cases);
  }

  async function moveOver(): Promise<void> {
    const { chat, former } = store.get();
    if (former && !chat) return reopenFormerChat(store, cases);
    if (!chat || (await isStored(chat).catch(() => true))) return hearOthers();
    if (store.get().chat !== chat) return;
    leaveFormerChat(store, cases, chat);
    // The running answer needs a chat in which it can be stored.
    if (!run) return;
    run.chat = keepQuestion(store, cases, run.question, run.askedId);
    const next = await run.chat;
    // The main process stores the answer there if this page is closed before the end.
    if (next) await desk.ai.moveAnswer(chat, next);
  }

  async function end(isLeft: boolean): Promise<void> {
    if (followed) return isLeft ? followed.leave() : followed.stop();
    const mine = run;
    if (!mine) return;
    run = null;
    mine.cancel();
    const arrived = mine.answer.text();
    mine.answer.show({ content: arrived, streaming: false });
    store.set({ busySince: null });
    if (reportsTimes) track('ai_explain_abort', duration(mine));
    const said = ensureBookDisclaimer(arrived, mine.question.context.bookNames ?? []);
    const text = said && isLeft ? leftText(said) : said;
    if (!text) {
      await mine.chat;
      void hearOthers();
      return;
    }
    const chatId = await settle(mine, text, false);
    if (compactsAfterStop) void maybeCompact(chatId);
  }

  /** Returns whether there is a new summary. */
  async function maybeCompact(chatId: number | null, isFresh = false): Promise<boolean> {
    if (chatId === null) return false;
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
    stop: () => end(false),
    leave: () => end(true),
    catchUp: hearOthers,
    moveOver,

    async open(wanted, isWanted = () => true) {
      const asked = store.get().view + 1;
      store.set({ view: asked });
      // Opening the chat of the running answer must not end that answer.
      if ((run || followed) && store.get().chat?.id === wanted) return;
      store.set({ isOpening: true });
      // Stores the running answer first, because it may belong to the chat that is read next.
      await end(true);
      try {
        const chatId = await wanted;
        if (chatId === undefined) return;
        const { stored, shown } = await readChat(chatId, cases);
        const { view, chat, opened } = store.get();
        if (asked !== view || !isWanted()) return;
        cases.restoreCasesMeta(chatId, stored);
        // A report keeps its persons, even if the next question is about others.
        if (shown.isReport) cases.release();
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
      void end(true);
      store.show();
      cases.release();
    },

    async remove(chatId) {
      await desk.chatHistory.delete(chatId);
      const { chat, isOpening } = store.get();
      if (chat?.id !== chatId || isOpening) return false;
      void followed?.stop();
      run?.cancel();
      run = null;
      store.show({ busySince: null });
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
