import {
  BROKE_OFF,
  type ChatMessage,
  errMsg,
  type KeepIn,
  type ReportRound,
  type StudyChatRow,
} from '@vondrel/bridge';
import { endedText } from '../../answers/markdown/parseMd';
import { createStore, type Store } from '../../app/store';
import { headOf } from '../../lib/cutText';
import { isSameRow } from '../../lib/otherArchive';
import { reportError } from '../../lib/reportError';
import { type AnswerEnd, type AnswerListener, requestAnswer } from '../answer/requestAnswer';
import { answerText } from '../conversation/bubbles';
import { isStored, type StoredChat } from '../conversation/openChat';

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
   * Sends the first question, or a follow-up question. If the page crashes, the main process stores
   * the answer in `keepIn`.
   */
  ask: (listener: AnswerListener, keepIn: KeepIn, further?: Further) => () => void;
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
  /** The text on screen is not completely stored. */
  isUnsaved: boolean;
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
  /** The same, for when the user leaves: the stored report is marked as incomplete. */
  leave: () => void;
  /**
   * Shows a report that the main process is still receiving for a page that has crashed. The main
   * process stores it. Resolves to true if there is one.
   */
  follow: (scene: string, restore: (row: ReportRow) => Promise<About>) => Promise<boolean>;
  /**
   * Shows a stored report; `restore` reads its persons. Does nothing while a report is being
   * written.
   */
  open: (chat: StoredChat, restore: (row: StudyChatRow) => Promise<About>) => Promise<void>;
  remove: (chat: StoredChat) => Promise<void>;
  /** Shows no report. Does nothing while one is being written. */
  clear: () => void;
}

type Failure = Extract<AnswerEnd, { ok: false }> & { isFurther: boolean };

/** The columns that identify the persons of a report. */
export type ReportRow = Pick<StudyChatRow, 'scene' | 'title' | 'caseJson'>;

/**
 * A report while it is on screen. Results that arrive late are stored with their own report, not
 * with the next one.
 */
interface Subject<About> {
  order?: ReportOrder<About>;
  history: ChatMessage[];
  rounds: number;
  chat?: StoredChat;
  recordNo: string;
  /** The last save. Saves run one after another, so that only one chat is created for a report. */
  stored: Promise<void>;
}

interface Round {
  /** Undefined for the first round. */
  question?: string;
  /** The text before this round. `heading` is put between it and the answer. */
  before: string;
  heading: string;
  answer: string;
  disclaimer: string;
  cancel: () => void;
}

const TITLE_MAX = 60;
const WHY_LEFT = '离开时还没有写完';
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
  isUnsaved: false,
  isTruncated: false,
};

let lastAsked = 0;

const storedRound = (
  { scene, title, meta: caseJson, question: first }: ReportOrder<unknown>,
  { chat, recordNo }: Subject<unknown>,
  { question }: Round,
): Omit<ReportRound, 'text'> => ({
  ...(chat && { chat }),
  scene,
  title: headOf(title, TITLE_MAX),
  caseJson,
  recordNo,
  question: question ?? first,
});

const answerOf = ({ answer, disclaimer }: Round) => answer + disclaimer;

/**
 * A report by the AI with follow-up questions. It is stored after each of them. It works without a
 * page: components subscribe to it.
 */
export function createReport<About>(options: {
  onFailed: (failure: Failure) => void;
  /** Shows a message to the user. */
  tell: (text: string) => void;
}): Report<About> {
  const { onFailed, tell } = options;
  const store = createStore<ReportState<About>>(NONE, (next) => next);
  const newSubject = (part?: Partial<Subject<About>>): Subject<About> => ({
    history: [],
    rounds: 0,
    recordNo: '',
    stored: Promise.resolve(),
    ...part,
  });
  let subject = newSubject();
  /** What was shown before this report. */
  let earlier = { subject, state: store.get() };
  let round: Round | null = null;
  /**
   * True after the user has left. An answer that the main process receives and stores is then not
   * cancelled.
   */
  let hasLeft = false;
  /** Counts the reports that were shown. Data that was read for an earlier one is ignored. */
  let view = 0;

  function show(next: Subject<About>, state: Partial<ReportState<About>> = {}): void {
    view++;
    subject = next;
    store.set({ ...NONE, ...state });
  }

  function begin(order: ReportOrder<About>, further?: Further): void {
    const { text } = store.get();
    const mine: Round = {
      question: further?.question,
      before: text,
      heading: further ? `\n\n---\n\n**追问：** ${further.question}\n\n` : '',
      answer: '',
      disclaimer: '',
      cancel: () => {},
    };
    round = mine;
    store.set({ isBusy: true, asked: ++lastAsked, draft: '', isTruncated: false });
    showRound(mine);
    mine.cancel = order.ask(
      { onPiece: (name, data) => hear(mine, name, data), onEnd: (end) => finish(mine, end) },
      {
        round: storedRound(order, subject, mine),
        before: mine.before.trimEnd() + mine.heading,
        whyLeft: WHY_LEFT,
      },
      further,
    );
  }

  /** Renders at most once per frame, because pieces arrive faster. */
  let showing: ReturnType<typeof setTimeout> | undefined;
  function hear(mine: Round, name: string, data: string): void {
    if (name === 'record_no') subject.recordNo ||= data;
    else if (name === 'delta') mine.answer += data;
    // The disclaimer may arrive first, but belongs below the answer.
    else if (name === 'disclaimer') mine.disclaimer += `\n\n> ${data}`;
    else return;
    showing ??= setTimeout(() => showRound(mine), SHOW_MS);
  }
  function showRound(mine: Round, end: Partial<ReportState<About>> = {}): void {
    clearTimeout(showing);
    showing = undefined;
    const answer = round === mine ? mine.answer : answerOf(mine);
    store.set({ text: mine.before.trimEnd() + mine.heading + answer, ...end });
  }

  /** Restores the state before the question, so that the user can send it again. */
  function takeBack({ question = '', before }: Round): void {
    clearTimeout(showing);
    showing = undefined;
    if (question) store.set({ text: before, draft: question, isBusy: false });
    else show(earlier.subject, earlier.state);
  }

  function finish(mine: Round, end: AnswerEnd): void {
    round = null;
    mine.answer = endedText(mine.answer);
    if (!end.ok) {
      // The part that has arrived stays on screen.
      if (mine.answer) showRound(mine, { isBusy: false, isUnsaved: subject.order !== undefined });
      else takeBack(mine);
      onFailed({ ...end, isFurther: mine.question !== undefined });
      return;
    }
    const { order, history } = subject;
    const answer = answerOf(mine).trim();
    if (answer) {
      history.push(
        { role: 'user', content: mine.question ?? order?.asked ?? '' },
        { role: 'assistant', content: answer },
      );
    }
    subject.rounds++;
    showRound(mine, {
      isBusy: false,
      isTruncated: end.truncated,
      left: order ? order.rounds - subject.rounds : 0,
    });
    if (store.get().text.trim()) void persistReport(subject, mine, store.get().text);
    else tell('这次没有收到任何内容，请再试一次');
  }

  /** Stores the whole text after a round. */
  function persistReport(mine: Subject<About>, of: Round, text: string): Promise<void> {
    const { order } = mine;
    const save = async () => {
      if (!order) return;
      let isUnsaved = false;
      try {
        mine.chat = await desk.chatHistory.saveReport({ ...storedRound(order, mine, of), text });
      } catch (error) {
        reportError('报告落库失败', error);
        isUnsaved = true;
      }
      if (mine === subject) store.set({ chat: mine.chat ?? null, isUnsaved });
      // The report is no longer on screen, so the user is told that it is missing in the history.
      else if (isUnsaved) tell(`报告「${order.title}」没有完整存进历史，需要的话请重新生成`);
    };
    return (mine.stored = mine.stored.then(save));
  }

  /** `note` is appended to the text that has arrived. */
  async function stop(note = ''): Promise<void> {
    const mine = round;
    if (!mine) return;
    round = null;
    mine.cancel();
    if (!mine.answer) return takeBack(mine);
    mine.answer = endedText(mine.answer) + note;
    showRound(mine, { isBusy: false });
    await persistReport(subject, mine, store.get().text);
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    stop: () => stop(),
    leave() {
      hasLeft = true;
      void stop(BROKE_OFF + WHY_LEFT);
    },

    start(order) {
      if (round) return;
      earlier = { subject, state: store.get() };
      show(newSubject({ order }), { about: order.about });
      begin(order);
    },
    type: (draft) => store.set({ draft }),
    sendFollowUp() {
      const { draft, left, text } = store.get();
      const question = draft.trim();
      const { order, history } = subject;
      if (round || !order || !question || left <= 0 || !text) return;
      begin(order, { question, history: [...history] });
    },

    follow: (scene, restore) =>
      new Promise((resolve) => {
        const mine: Round = {
          before: '',
          heading: '',
          answer: '',
          disclaimer: '',
          cancel: () => {},
        };
        const source = {
          onEvent: desk.fortune.onEvent,
          cancel: async (id: number) => (hasLeft ? undefined : desk.fortune.cancel(id)),
        };
        const start = async () => {
          const found = await desk.fortune.follow(scene);
          const about = found && (await restore(found.round));
          if (!about || round || store.get().text) throw new Error('没有可以接着显示的报告');
          mine.heading = found.before;
          round = mine;
          show(newSubject(), { about, isBusy: true, asked: ++lastAsked });
          resolve(true);
          return found;
        };
        mine.cancel = requestAnswer(source, start, {
          onPiece: (name, data) => hear(mine, name, data),
          onEnd: (end) => (round === mine ? finish(mine, end) : resolve(false)),
        });
      }),

    async open(chat, restore) {
      if (round) return;
      const asked = ++view;
      try {
        const [row, messages] = await Promise.all([
          desk.chatHistory.get(chat.id),
          desk.chatHistory.load(chat.id),
        ]);
        if (!row || !isSameRow(chat, row)) throw new Error('它已被删除');
        const about = await restore(row);
        if (asked !== view) return;
        const answer = messages.findLast(({ role }) => role === 'assistant');
        show(newSubject({ chat }), { chat, about, text: answerText(answer?.content ?? '') });
      } catch (error) {
        reportError('报告载入失败', error, { chatId: chat.id });
        tell(`打开报告失败：${errMsg(error)}`);
      }
    },

    async remove(chat) {
      try {
        await subject.stored;
        const shown = view;
        // Another archive may have been opened while the dialog was open.
        if (!(await isStored(chat))) return;
        await desk.chatHistory.delete(chat.id);
        // Meanwhile, another report may have been opened or started.
        if (isSameRow(chat, subject.chat) && !round && shown === view) show(newSubject());
      } catch (error) {
        reportError('报告删除失败', error, { chatId: chat.id });
        tell(`删除失败：${errMsg(error)}`);
      }
    },

    clear() {
      if (!round) show(newSubject());
    },
  };
}
