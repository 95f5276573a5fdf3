import {
  type ChatMessage,
  endedText,
  errMsg,
  type KeepAsReport,
  type StudyChatRow,
} from '@vondrel/bridge';
import { createStore, type Store } from '../../app/store';
import { headOf } from '../../lib/cutText';
import { isSameRow } from '../../lib/otherArchive';
import { reportError } from '../../lib/reportError';
import {
  type AnswerEnd,
  type AnswerListener,
  type AnswerSource,
  requestAnswer,
  type ShownAnswer,
} from '../answer/requestAnswer';
import { answerText } from '../conversation/bubbles';
import type { StoredChat } from '../conversation/openChat';

/** A follow-up question with the earlier messages. */
export interface Further {
  question: string;
  history: ChatMessage[];
}

/** What a report is made from. Later questions use it too, even if the board has changed. */
export interface ReportOrder<About> {
  /** The persons or the case of the report. */
  about: About;
  /**
   * Sends the first question, or a follow-up question. The main process stores the answer in
   * `keepIn`.
   */
  ask: (listener: AnswerListener, keepIn: KeepAsReport, further?: Further) => ShownAnswer;
  /** The first question as it appears in the history of later ones. */
  asked: string;
  /** The maximum number of questions, including the first one. */
  rounds: number;
  scene: string;
  title: string;
  /** The text that is stored as the user's message. */
  question: string;
  /** The text of `study_chat.caseJson`. */
  meta: string | null;
}

export interface ReportState<About> {
  /** The whole text: the report, then each follow-up question with its answer. */
  text: string;
  /** The persons or the case of the report; null without a text. */
  about: About | null;
  isBusy: boolean;
  /** Changes with each question that is asked here; null for a stored report. */
  asked: number | null;
  chat: StoredChat | null;
  /** The number of follow-up questions that are left. */
  left: number;
  /** The text of the next question while the user types it. */
  draft: string;
  /**
   * Set if the text on screen could not be stored. `late`: it will be, once the file of the archive is
   * back.
   */
  unsaved: 'late' | 'never' | undefined;
  /** The model reached its output limit. */
  isTruncated: boolean;
}

export interface Report<About> extends Pick<Store<ReportState<About>>, 'get' | 'subscribe'> {
  /** Starts a new report. Does nothing while another one is being written. */
  start: (order: ReportOrder<About>) => void;
  type: (draft: string) => void;
  sendFollowUp: () => void;
  /** Ends the running answer and keeps what has arrived. Resolves when it is stored. */
  stop: () => Promise<void>;
  /**
   * Call this when the report is shown beside a board or elsewhere. If another page has begun one for
   * this place that is still being written, for example before a reload, it is shown. `restore` reads
   * its persons. Resolves to true if a report is being written.
   */
  showAt: (place: string, restore: Restore<About>) => Promise<boolean>;
  /** Shows a stored report. Does nothing while a report is being written. */
  open: (chat: StoredChat, restore: Restore<About>) => Promise<void>;
  remove: (chat: StoredChat) => Promise<void>;
  /** Shows no report. Does nothing while one is being written. */
  clear: () => void;
}

/** The columns that identify the persons of a report. */
export type ReportRow = Pick<StudyChatRow, 'scene' | 'title' | 'caseJson'>;
export type Restore<About> = (row: ReportRow) => Promise<About>;

type Failure = Extract<AnswerEnd, { how: 'failed' }> & {
  isFurther: boolean;
  /** Names the report, because the user may be looking at something else by then. */
  title: string;
};

export interface ReportOptions {
  source: AnswerSource & Pick<typeof desk.ai, 'followReport'>;
  onFailed: (failure: Failure) => void;
  /** Shows a message to the user. */
  tell: (text: string) => void;
}

/** A report while it is on screen, with what its further questions need. */
interface Subject<About> {
  order?: ReportOrder<About>;
  history: ChatMessage[];
  rounds: number;
}

interface Round {
  /** The title of the report. */
  title: string;
  /** Undefined for the first round. */
  question?: string;
  /** The text above the answer. */
  before: string;
  /** What was shown before the question. */
  earlier: string;
}

const TITLE_MAX = 60;
/** One frame of the screen. */
const SHOW_MS = 16;

const NONE = {
  text: '',
  about: null,
  isBusy: false,
  asked: null,
  chat: null,
  left: 0,
  draft: '',
  unsaved: undefined,
  isTruncated: false,
};

let lastAsked = 0;

/**
 * A report by the AI with follow-up questions. The main process stores it after each of them. It
 * works without a page: components subscribe to it.
 */
export function createReport<About>(options: ReportOptions): Report<About> {
  const { source, onFailed, tell } = options;
  let place = '';
  const store = createStore<ReportState<About>>(NONE, (next) => next);
  let subject: Subject<About> = { history: [], rounds: 0 };
  /** What was shown before this report. */
  let earlier = { subject, state: store.get() };
  /** The answer that is being written. */
  let run: ShownAnswer | null = null;
  /** Counts the reports that were shown. Data that was read for an earlier one is ignored. */
  let view = 0;

  function show(next: Partial<Subject<About>> = {}, state: Partial<ReportState<About>> = {}): void {
    view++;
    subject = { history: [], rounds: 0, ...next };
    store.set({ ...NONE, ...state });
  }

  function begin(order: ReportOrder<About>, further?: Further): void {
    const { text, chat } = store.get();
    const question = further?.question;
    const before = further ? `${text.trimEnd()}\n\n---\n\n**追问：** ${question}\n\n` : '';
    const keepIn: KeepAsReport = {
      place,
      ...(chat && { chat: { id: chat.id, createTime: chat.createTime } }),
      scene: order.scene,
      title: headOf(order.title, TITLE_MAX),
      caseJson: order.meta,
      question: question ?? order.question,
      before,
    };
    store.set({ text: before, isBusy: true, asked: ++lastAsked, draft: '', isTruncated: false });
    const round = { title: order.title, question, before, earlier: text };
    run = hear(round, (listener) => order.ask(listener, keepIn, further));
  }

  /** Shows an answer below the earlier text until it has ended. */
  function hear(round: Round, ask: (listener: AnswerListener) => ShownAnswer): ShownAnswer {
    let answer = '';
    let showing: ReturnType<typeof setTimeout> | undefined;
    const shown = ask({
      onPiece(name, data) {
        if (name !== 'delta') return;
        answer += data;
        // Renders at most once per frame, because pieces arrive faster.
        showing ??= setTimeout(() => {
          showing = undefined;
          store.set({ text: round.before + answer });
        }, SHOW_MS);
      },
      onEnd(end) {
        clearTimeout(showing);
        if (run !== shown) return;
        run = null;
        if (answer || end.how === 'done') finish(round, answer, end);
        else takeBack(round);
        const { title, question } = round;
        if (end.how === 'failed') onFailed({ ...end, title, isFurther: question !== undefined });
      },
    });
    return shown;
  }

  /** Restores the state before the question, so that the user can send it again. */
  function takeBack({ question, earlier: text }: Round): void {
    if (question) store.set({ text, draft: question, isBusy: false });
    else show(earlier.subject, earlier.state);
  }

  function finish({ question, before }: Round, answer: string, end: AnswerEnd): void {
    const { order, history } = subject;
    const { how, stored } = end;
    const row = typeof stored === 'object' && stored;
    const text = row ? answerText(row.answer.content ?? '') : before + endedText(answer);
    const said = text.slice(before.length).trim();
    if (how === 'done') {
      subject.rounds++;
      const asked = question ?? order?.asked ?? '';
      if (said)
        history.push({ role: 'user', content: asked }, { role: 'assistant', content: said });
    }
    store.set({
      text,
      isBusy: false,
      isTruncated: how === 'done' && end.truncated,
      ...(how === 'done' && order && { left: order.rounds - subject.rounds }),
      ...(row && { chat: row.chat }),
      unsaved: typeof stored === 'object' || !text.trim() ? undefined : (stored ?? 'never'),
    });
    if (!text.trim()) tell('这次没有收到任何内容，请再试一次');
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    stop: async () => run?.stop(),

    start(order) {
      if (run) return;
      earlier = { subject, state: store.get() };
      show({ order }, { about: order.about });
      begin(order);
    },
    type: (draft) => store.set({ draft }),
    sendFollowUp() {
      const { draft, left, text } = store.get();
      const question = draft.trim();
      const { order, history } = subject;
      if (run || !order || !question || left <= 0 || !text) return;
      begin(order, { question, history: [...history] });
    },

    showAt(shownAt, restore) {
      place = shownAt;
      if (run) return Promise.resolve(true);
      return new Promise((resolve) => {
        const round: Round = { title: '', before: '', earlier: '' };
        const start = async () => {
          const found = await source.followReport(place);
          const about = found && (await restore(found));
          if (!about || run || store.get().text) throw new Error('没有可以接着显示的报告');
          const { title, before, chat, question } = found;
          Object.assign(round, { title, before, earlier: before, ...(before && { question }) });
          show({}, { about, text: before, isBusy: true, asked: ++lastAsked, chat: chat ?? null });
          run = followed;
          resolve(true);
          return found;
        };
        const followed = hear(round, ({ onPiece, onEnd }) =>
          requestAnswer(source, start, {
            onPiece,
            onEnd(end) {
              resolve(false);
              onEnd(end);
            },
          }),
        );
      });
    },

    async open(chat, restore) {
      if (run) return;
      const asked = ++view;
      try {
        const [row, messages] = await Promise.all([
          desk.chatHistory.get(chat.id),
          desk.chatHistory.load(chat.id),
        ]);
        if (!row) throw new Error('它已被删除');
        const about = await restore(row);
        if (asked !== view) return;
        const answer = messages.findLast(({ role }) => role === 'assistant');
        show({}, { chat, about, text: answerText(answer?.content ?? '') });
      } catch (error) {
        reportError('报告载入失败', error, { chatId: chat.id });
        tell(`打开报告失败：${errMsg(error)}`);
      }
    },

    async remove(chat) {
      try {
        const shown = view;
        await desk.chatHistory.delete(chat.id);
        // Meanwhile, another report may have been opened or started.
        if (isSameRow(chat, store.get().chat) && !run && shown === view) show();
      } catch (error) {
        reportError('报告删除失败', error, { chatId: chat.id });
        tell(`删除失败：${errMsg(error)}`);
      }
    },

    clear() {
      if (!run) show();
    },
  };
}
