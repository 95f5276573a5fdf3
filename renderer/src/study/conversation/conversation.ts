import type { ChatSummary, RelayContext } from '@vondrel/bridge';
import { endedText } from '../../answers/markdown/parseMd';
import { createStore, type Store } from '../../app/store';
import { headOf } from '../../lib/cutText';
import { reportError } from '../../lib/reportError';
import { readSetting } from '../../settings/table';
import type { Settings } from '../../settings/types';
import { ensureBookDisclaimer } from '../answer/bookDisclaimer';
import { friendlyAiError } from '../answer/friendlyAiError';
import { type AnswerEnd, requestAnswer } from '../answer/requestAnswer';
import type { BoundCases } from '../cases/boundCases';
import { citedName, studySentCases } from '../cases/caseCtx';
import { inputBudget } from '../compaction/budget';
import { buildRelayMessages } from '../compaction/buildRelayMessages';
import { runCompact } from '../compaction/runCompact';
import {
  asHistory,
  failureText,
  inOrder,
  leftText,
  makeBubble,
  rowsToBubbles,
  type StudyBubble,
} from './bubbles';
import { isStored, keepTalk, type OpenChat } from './openChat';

const SCENE = 'study_interpret';
const TITLE_MAX = 20;
const NOTHING_CAME = '这次没有收到任何内容，请再试一次';
/** One drawing of the screen. */
const SHOW_MS = 16;

/** A finished question: a conversation only has to send and keep it. */
export interface Question {
  /** What the user typed. This is shown and stored. */
  text: string;
  /** What is sent, including the user's own skill. */
  sentText: string;
  context: RelayContext;
  /** A skill of the online service. */
  skill?: { id: string; name: string };
  /** The cases whose charts go along. */
  caseNames: readonly string[];
}

export interface ConversationState {
  /** The stored chat; null until the first question of a new one. */
  chat: OpenChat | null;
  /** A report of another page, which can only be read here. */
  isReport: boolean;
  /** Another one is being read, and will take its place. */
  isOpening: boolean;
  bubbles: readonly StudyBubble[];
  summary: ChatSummary | null;
  /** The chat whose summary is being written. */
  compacting: number | null;
  /** Since when an answer is awaited. */
  busySince: number | null;
  /** How many times another stored chat was opened. */
  opened: number;
  /** What the service says of its answers. */
  disclaimer: string;
}

interface ConversationOptions {
  cases: BoundCases;
  readSettings: () => Settings;
  /** Something that the user has to know. */
  tell: (text: string) => void;
  /** Also an answer that was stopped may make the conversation too long. */
  compactsAfterStop?: boolean;
  /** The usage figures get the duration of answers, and whether one was stopped. */
  reportsTimes?: boolean;
}

export interface Conversation extends Pick<Store<ConversationState>, 'get' | 'subscribe'> {
  /** Does nothing while another answer is awaited. */
  ask: (question: Question) => void;
  /** Ends the running answer; what has arrived is kept. Resolves when it is stored. */
  stop: () => Promise<void>;
  /** The same when the user has left: the stored answer is marked as incomplete. */
  leave: () => Promise<void>;
  /**
   * Shows a stored chat as soon as all of it is read, if it is still wanted then. Which one may still
   * have to be found out; undefined stands for none.
   */
  open: (chat: number | Promise<number | undefined>, isWanted?: () => boolean) => Promise<void>;
  /** The cases stay. */
  startNew: () => void;
  /** Resolves to true if the deleted chat was the open one. */
  remove: (chatId: number) => Promise<boolean>;
  recompact: () => Promise<void>;
  /** Shows messages that were added to the open chat elsewhere. */
  catchUp: () => Promise<void>;
  /**
   * Call this when another database may be open. If it lacks the open chat, the messages on screen
   * become the beginning of a new one there.
   */
  moveOver: () => Promise<void>;
}

/** One answer on its way. */
interface Run {
  question: Question;
  askedId: number;
  answerId: number;
  text: string;
  reasoning: string;
  startedAt: number;
  /** The chat, with the question in it; null when it could not be stored. */
  chat: Promise<OpenChat | null>;
  cancel: () => void;
}

const NEW: Omit<ConversationState, 'busySince' | 'compacting' | 'opened'> = {
  chat: null,
  isReport: false,
  isOpening: false,
  bubbles: [],
  summary: null,
  disclaimer: '',
};

/**
 * A conversation with the AI, stored as it goes on. It works without a page: components subscribe
 * to it and hand it finished questions.
 */
export function createConversation(options: ConversationOptions): Conversation {
  const { cases, readSettings, tell, compactsAfterStop = false, reportsTimes = false } = options;
  const store = createStore<ConversationState>(
    { ...NEW, busySince: null, compacting: null, opened: 0 },
    (next) => next,
  );
  let run: Run | null = null;
  /** Counts what was shown: an answer of the archive to an older view is dropped. */
  let view = 0;
  let hasWarned = false;
  /** The messages on screen come from another database. The next chat begins with them. */
  let isMoved = false;
  /** The chat as it was stored in that database. */
  let former: Pick<ConversationState, 'chat' | 'bubbles' | 'summary'> | null = null;

  const patch = (id: number, part: Partial<StudyBubble>) =>
    store.set({
      bubbles: store.get().bubbles.map((each) => (each.id === id ? { ...each, ...part } : each)),
    });
  const track = (name: string, params: Record<string, string | number | undefined>) =>
    desk.track.event(name, { channel: 'A', ...params });
  const duration = ({ startedAt }: Run) =>
    reportsTimes ? { durationMs: Math.max(0, Date.now() - startedAt) } : {};

  function show(next: Partial<ConversationState>): number {
    hasWarned = isMoved = false;
    store.set({ ...NEW, ...next });
    return ++view;
  }

  function ask(question: Question): void {
    if (run) return;
    if (store.get().isReport) show({});
    const { chat, bubbles: said, summary } = store.get();
    const shared = { refChart: question.caseNames.length > 0, caseNames: question.caseNames };
    const asked = makeBubble({ role: 'user', content: question.text, ...shared });
    const answer = makeBubble({ role: 'assistant', content: '', streaming: true, ...shared });
    const mine: Run = {
      question,
      askedId: asked.id,
      answerId: answer.id,
      text: '',
      reasoning: '',
      startedAt: Date.now(),
      chat: keepQuestion(chat, question, asked.id, said),
      cancel: () => {},
    };
    run = mine;
    store.set({ bubbles: [...said, asked, answer], busySince: mine.startedAt });
    track('ai_explain_start', {
      scene: SCENE,
      refChart: shared.refChart ? 1 : 0,
      ...(reportsTimes && { caseCount: cases.get().cases.length }),
    });

    const start = async () => {
      const settings = readSettings();
      const { messages, droppedRounds } = buildRelayMessages({
        msgs: asHistory(said, question.caseNames),
        currentText: question.sentText,
        summary,
        keepRounds: readSetting(settings, 'ai.compact.keepRounds'),
        budget: await inputBudget(settings),
      });
      const kept = await mine.chat;
      if (run !== mine) throw new Error('stopped');
      if (droppedRounds > 0 && !hasWarned) {
        hasWarned = true;
        tell('长会话已超出上下文，早期内容暂未整理');
      }
      const { context, skill } = question;
      return desk.ai.chat(
        {
          scene: SCENE,
          messages,
          ...(Object.keys(context).length > 0 && { context }),
          materialMode: readSetting(settings, 'ai.materialMode'),
          ...(skill && { skillId: skill.id, skillName: skill.name }),
        },
        kept && {
          chat: { id: kept.id, createTime: kept.createTime },
          refChart: question.caseNames.length > 0,
          ending: leftText(''),
        },
      );
    };
    mine.cancel = requestAnswer(desk.ai, start, {
      onPiece: (name, data) => hear(mine, name, data),
      onEnd: (end) => finishBubble(mine, end),
    });
  }

  /** Stores a question, in a new chat when there is none or when another window has deleted it. */
  async function keepQuestion(
    open: OpenChat | null,
    { text, caseNames }: Question,
    bubbleId: number,
    said: readonly StudyBubble[],
  ): Promise<OpenChat | null> {
    const shown = view;
    const isAhead = cases.isAhead();
    const meta = cases.meta();
    let chat = open;
    try {
      if (!chat || !(await isStored(chat))) {
        const title = headOf((isMoved && said[0]?.content) || text, TITLE_MAX);
        const { id, createTime } = await desk.chatHistory.create(SCENE, title);
        chat = { id, createTime, title };
        if (meta) await cases.persistCasesMeta(id, meta);
        if (shown === view) {
          store.set({ chat });
          cases.adopt(id);
        }
        if (isMoved) await keepTalk(chat, said, (bubble, dbId) => patch(bubble, { dbId }));
        isMoved = false;
      } else if (isAhead) {
        await cases.persistCasesMeta(chat.id, meta);
      }
    } catch (error) {
      reportError('研习会话新建失败（本轮对话不会落库）', error);
      patch(bubbleId, { isUnsaved: true });
      return null;
    }
    try {
      const refChart = caseNames.length > 0;
      const { saveMsg } = desk.chatHistory;
      const row = await saveMsg(chat.id, 'user', text, refChart, false, caseNames);
      patch(bubbleId, { dbId: row.id });
    } catch (error) {
      reportError('研习会话用户消息落库失败', error);
      patch(bubbleId, { isUnsaved: true });
    }
    return chat;
  }

  /** Pieces come faster than the screen can show them. */
  let showing: ReturnType<typeof setTimeout> | undefined;
  function hear(mine: Run, name: string, data: string): void {
    if (name === 'disclaimer') store.set({ disclaimer: data });
    else if (name === 'delta') mine.text += data;
    else if (name === 'reasoning') mine.reasoning += data;
    showing ??= setTimeout(() => showAnswer(mine), SHOW_MS);
  }
  function showAnswer({ answerId, text, reasoning }: Run, end: Partial<StudyBubble> = {}): void {
    clearTimeout(showing);
    showing = undefined;
    patch(answerId, { content: text, ...(reasoning && { reasoning }), ...end });
  }

  function finishBubble(mine: Run, end: AnswerEnd): void {
    run = null;
    mine.text = endedText(mine.text);
    const { context, skill } = mine.question;
    const isEmpty = end.ok && !end.truncated && !mine.text.trim();
    const err = end.ok ? (isEmpty ? NOTHING_CAME : undefined) : friendlyAiError(end.error);
    if (!end.ok && end.isUnsent) {
      const books = context.books?.join(',') || '-';
      reportError('研习发送异常', end.error, { scene: SCENE, books, skill: skill?.id ?? '-' });
    }
    const text = end.ok ? ensureBookDisclaimer(mine.text, context.bookNames ?? []) : mine.text;
    showAnswer(mine, {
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
    if (kept) void keepAnswer(mine, kept, err !== undefined).then(maybeCompact);
  }

  /** Resolves to the id of the chat in which the answer was stored. */
  async function keepAnswer(mine: Run, text: string, isErr: boolean): Promise<number | null> {
    const chat = await mine.chat;
    try {
      if (!chat || !(await isStored(chat))) throw new Error('没有会话');
      const isReferenced = mine.question.caseNames.length > 0;
      const row = await desk.chatHistory.saveMsg(chat.id, 'assistant', text, isReferenced, isErr);
      patch(mine.answerId, { dbId: row.id });
      void catchUp();
      return chat.id;
    } catch (error) {
      // Of a chat that could not be made, the log has a line already.
      if (chat) reportError('研习会话回答落库失败', error);
      patch(mine.answerId, { isUnsaved: true });
      return null;
    }
  }

  /** Until what is said here is stored it cannot be told from what others say; then they are heard. */
  const isWriting = () =>
    run !== null ||
    store
      .get()
      .bubbles.some(
        ({ dbId, isUnsaved, content, err }) => dbId === undefined && !isUnsaved && (content || err),
      );

  /** Messages were added while a chat was being opened, perhaps to that one. */
  let isBehind = false;
  async function catchUp(): Promise<void> {
    const { chat, isOpening } = store.get();
    isBehind = isOpening;
    if (isOpening || !chat || isWriting()) return;
    const shown = view;
    // A chat that another window has deleted has none: here it can still be read.
    const rows = await desk.chatHistory.load(chat.id).catch(() => []);
    if (shown !== view || isWriting()) return;
    const { bubbles } = store.get();
    const known = new Set(bubbles.map(({ dbId }) => dbId));
    const heard = rowsToBubbles(rows).filter(({ dbId }) => !known.has(dbId));
    if (heard.length === 0) return;
    cases.tellAgain();
    const caseNames = studySentCases(cases.get().cases).map(citedName);
    store.set({
      bubbles: inOrder([...bubbles, ...heard.map((bubble) => ({ caseNames, ...bubble }))]),
    });
  }

  /** Opens the former chat again if its database is back and nothing was said meanwhile. */
  async function comeBack(): Promise<void> {
    if (!former?.chat || !(await isStored(former.chat).catch(() => false))) return;
    const { chat, bubbles } = store.get();
    if (!isMoved || run || chat || bubbles.length > former.bubbles.length) return;
    isMoved = false;
    store.set(former);
    cases.adopt(former.chat.id);
  }

  async function moveOver(): Promise<void> {
    const { chat, summary } = store.get();
    if (isMoved && !chat) return comeBack();
    if (!chat || (await isStored(chat).catch(() => true))) return catchUp();
    if (store.get().chat !== chat) return;
    isMoved = true;
    cases.release(true);
    former = { chat, bubbles: store.get().bubbles, summary };
    const bubbles = former.bubbles.map((bubble) => ({ ...bubble, dbId: undefined }));
    store.set({ chat: null, summary: null, bubbles });
    if (!run) return;
    // The running answer needs a chat in which it can be stored.
    const { question, askedId } = run;
    const said = bubbles.filter(({ id }) => id < askedId);
    run.chat = keepQuestion(null, question, askedId, said);
  }

  async function end(isLeft: boolean): Promise<void> {
    const mine = run;
    if (!mine) return;
    run = null;
    mine.cancel();
    mine.text = endedText(mine.text);
    showAnswer(mine, { streaming: false });
    store.set({ busySince: null });
    if (reportsTimes) track('ai_explain_abort', duration(mine));
    const said = ensureBookDisclaimer(mine.text, mine.question.context.bookNames ?? []);
    const text = said && isLeft ? leftText(said) : said;
    if (!text) {
      await mine.chat;
      void catchUp();
      return;
    }
    const chatId = await keepAnswer(mine, text, false);
    if (compactsAfterStop) void maybeCompact(chatId);
  }

  async function maybeCompact(chatId: number | null, isFresh = false): Promise<void> {
    if (chatId === null) return;
    store.set({ compacting: chatId });
    const summary = await runCompact({ chatId, settings: readSettings(), isFresh });
    const { chat, compacting } = store.get();
    if (compacting === chatId) store.set({ compacting: null });
    if (summary && chat?.id === chatId) store.set({ summary });
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    ask,
    stop: () => end(false),
    leave: () => end(true),
    catchUp,
    moveOver,

    async open(wanted, isWanted = () => true) {
      const asked = ++view;
      // A look at the chat in which an answer is being written does not end it.
      if (run && store.get().chat?.id === wanted) return;
      store.set({ isOpening: true });
      // What was written of the same chat is part of what is read now.
      await end(true);
      try {
        const chatId = await wanted;
        if (chatId === undefined) return;
        const [row, messages, summary] = await Promise.all([
          desk.chatHistory.get(chatId),
          desk.chatHistory.load(chatId),
          desk.chatHistory.getSummary(chatId).catch(() => null),
        ]);
        if (!row) throw new Error('没有这个会话');
        const stored = await cases.readCasesMeta(row.caseJson);
        if (asked !== view || !isWanted()) return;
        const caseNames = studySentCases(stored.cases).map(citedName);
        const isReport = !row.scene.startsWith('study');
        const { chat, opened } = store.get();
        cases.restoreCasesMeta(chatId, stored);
        // A report keeps its persons, even if the next question is about others.
        if (isReport) cases.release();
        show({
          chat: { id: chatId, createTime: row.createTime, title: row.title ?? '' },
          opened: chat?.id === chatId ? opened : opened + 1,
          isReport,
          bubbles: rowsToBubbles(messages).map((bubble) => ({ caseNames, ...bubble })),
          summary,
        });
      } catch (error) {
        reportError('研习会话载入失败', error, { chatId: await wanted });
        tell('加载会话失败');
      } finally {
        if (asked === view) store.set({ isOpening: false });
        if (isBehind) void catchUp();
      }
    },

    startNew() {
      void end(true);
      show({});
      cases.release();
    },

    async remove(chatId) {
      await desk.chatHistory.delete(chatId);
      const { chat, isOpening } = store.get();
      if (chat?.id !== chatId || isOpening) return false;
      run?.cancel();
      run = null;
      clearTimeout(showing);
      showing = undefined;
      show({ busySince: null });
      cases.release();
      return true;
    },

    async recompact() {
      await maybeCompact(store.get().chat?.id ?? null, true);
    },
  };
}
