/*
 * Drives a conversation through asking, stopping, switching chats and reopening, against an
 * archive in memory and an AI that speaks only when a test tells it to. Each test calls `talk` for
 * fresh state. A question leaves a request waiting, `start` gives the oldest waiting request its
 * answer id, and `say` sends events under that id; the last event also stores the answer. The
 * tests then compare what is on screen, what lies in `stored` and `chats`, and which operations
 * the page has called. Many steps finish asynchronously, so expectations about stored ids or rows
 * wait with `vi.waitFor`.
 */
import type {
  AiStreamEvent,
  KeepInChat,
  RelayRequest,
  SentChart,
  StoredAnswer,
} from '@vondrel/bridge';
import { expect, test, vi } from 'vitest';
import { fakePage } from '../../lib/fakePage';
import { createBoundCases } from '../cases/boundCases';
import { createConversation } from './conversation';
import type { Question } from './sendQuestion';

/**
 * Has no charts, so nothing is put before its text when it is sent. Tests that need another text
 * or charts spread it and override those fields.
 */
const QUESTION: Question = {
  text: '事业如何？',
  sentText: '事业如何？',
  context: {},
  charts: [],
};

/**
 * A conversation with an archive in memory and an AI whose answers the test controls. They are stored
 * when they end, as by the main process.
 */
function talk(operations: Parameters<typeof fakePage>[0] = {}) {
  // Holds the page's event handlers. Every event goes to all of them, whatever its id, so the
  // conversation itself has to pick out its own answer.
  const listeners = new Set<(event: AiStreamEvent) => void>();
  // Tests also write to this map directly, to act as another window that adds, changes or deletes
  // a chat.
  const chats = new Map<number, { title: string; caseJson: string | null; scene: string }>();
  // Messages of all chats in one list. The id of a message is its index plus 1, so rows must not
  // be removed or reordered.
  const stored: {
    chatId: number;
    role: string;
    content: string;
    isErr: boolean;
    charts?: SentChart[];
  }[] = [];
  // Requests that wait for their answer id, oldest first.
  const started: ((id: number) => void)[] = [];
  // What each answer has said so far. `keepIn` is missing until `start` links the id to a request,
  // and without it the last event stores nothing.
  const arriving = new Map<number, { text: string; keepIn?: KeepInChat | null }>();
  // Null for a chat that isn't there, which is how a deletion by another window shows itself.
  const rowOf = (id: number) => (chats.has(id) ? { id, createTime: '甲', ...chats.get(id) } : null);
  // Sends one event of an answer. It works for an id that `start` hasn't given out yet: the text
  // is collected here and kept when the request gets that id.
  const say = (id: number, name: AiStreamEvent['name'], data = '') => {
    const answer = arriving.get(id) ?? { text: '' };
    arriving.set(id, answer);
    if (name === 'delta') answer.text += data;
    const isLast = ['done', 'error', 'stopped'].includes(name);
    // The answer is stored before the listeners are told, because the last event carries the
    // stored row to them.
    const kept =
      isLast && answer.keepIn ? store(answer.keepIn, answer.text, name, data) : undefined;
    for (const listener of listeners) listener({ id, name, data, stored: kept });
  };
  // Stores an ended answer and returns its row, or undefined if there is nothing to store or no
  // such chat. An answer stopped before its first piece has neither text nor data and leaves no
  // row.
  function store({ chat }: KeepInChat, text: string, name: string, data: string) {
    const isErr = name === 'error';
    // A failure after some text keeps both, joined by a marker at which `rowsToBubbles` splits
    // them again; the marker has to match `BROKE_OFF`. A failure without text stores the reason
    // alone.
    const content = isErr && text ? `${text}\n\n> 未完成：${data}` : text || data;
    if (!content || !chat || !chats.has(chat.id)) return undefined;
    // `push` returns the new length, which is the index plus 1 that `chatHistory.load` gives as
    // the id.
    const id = stored.push({ chatId: chat.id, role: 'assistant', content, isErr });
    const answer = { id, role: 'assistant', content, isErr: isErr ? 1 : 0 };
    return { chat: rowOf(chat.id), answer } as unknown as StoredAnswer;
  }
  // The operations of a test are spread last, so they replace the ones given here.
  const page = fakePage({
    'ai.onEvent': (listener: (event: AiStreamEvent) => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    'ai.chat': (_request: RelayRequest, keepIn: KeepInChat | null) =>
      new Promise((done) =>
        started.push((id) => {
          // Pieces that came before the id are kept: after an early `命宫`, the text goes on from
          // there instead of starting empty.
          arriving.set(id, { text: '', ...arriving.get(id), keepIn });
          done({ id });
        }),
      ),
    'ai.cancel': async (id: number) => say(id, 'stopped'),
    'chatHistory.create': async (scene: string, title: string) => {
      // Counts the chats instead of remembering the last id, so deleting a chat can make an id
      // come up again.
      const id = chats.size + 1;
      chats.set(id, { scene, title, caseJson: null });
      return rowOf(id);
    },
    'chatHistory.setCase': async (id: number, caseJson: string | null) =>
      void (chats.get(id)!.caseJson = caseJson),
    'chatHistory.saveMsg': async (
      chatId: number,
      role: string,
      content: string,
      _refChart: boolean,
      isErr = false,
      charts: SentChart[] = [],
    ) => ({ id: stored.push({ chatId, role, content, isErr, charts }) }),
    'chatHistory.get': async (id: number) => rowOf(id),
    'chatHistory.load': async (id: number) =>
      stored.flatMap(({ chatId, charts, ...row }, i) =>
        chatId === id
          ? [
              {
                ...row,
                id: i + 1,
                refChart: charts?.length ? 1 : 0,
                charts: charts?.length ? JSON.stringify(charts) : null,
                isErr: row.isErr ? 1 : 0,
              },
            ]
          : [],
      ),
    'chatHistory.getSummary': async () => null,
    ...operations,
  } as never);
  const told: string[] = [];
  const cases = createBoundCases(() => ({ settings: {}, miaoWangMap: {} }));
  const conversation = createConversation({
    cases,
    readSettings: () => ({}),
    tell: (text) => told.push(text),
  });
  return {
    ...page,
    conversation,
    cases,
    chats,
    stored,
    told,
    // The requests to the AI in the order of sending, without the other calls that the page has
    // recorded.
    requests: () =>
      page.sent.flatMap(([name, request]) => (name === 'ai.chat' ? [request as RelayRequest] : [])),
    say,
    /** Lets the AI reply to a question with the id of its answer. */
    start: async (id: number) => {
      // The request goes out some steps after `ask`, so this waits until one is there.
      await vi.waitFor(() => expect(started).not.toHaveLength(0));
      started.shift()!(id);
      // A timer fires after the promise callbacks that are already due, so the conversation has
      // taken in the id before the test goes on.
      await new Promise((resolve) => setTimeout(resolve));
    },
    // The reason of a failure takes the place of the text, even if a part had arrived. Tests that
    // need both read the bubbles.
    texts: () => conversation.get().bubbles.map(({ content, err }) => err ?? content),
  };
}

// The second `ask` comes while the first is busy and must do nothing: one request and one chat in
// the end. Answer 6 belongs to nobody here, so its text must not show. The data `truncated` of the
// last event sets the mark on the bubble.
test('an answer that starts before its id is known is shown and stored completely', async () => {
  const { conversation, say, start, stored, texts, requests, chats } = talk();
  conversation.ask(QUESTION);
  conversation.ask(QUESTION);
  say(7, 'delta', '命宫');
  say(6, 'delta', '别的回答');
  await start(7);
  say(7, 'delta', '有紫微');
  say(7, 'done', 'truncated');
  expect(texts()).toEqual(['事业如何？', '命宫有紫微']);
  expect(conversation.get()).toMatchObject({ busySince: null, chat: { title: '事业如何？' } });
  expect(conversation.get().bubbles[1]).toMatchObject({ truncated: true, streaming: false });
  await vi.waitFor(() => expect(stored).toHaveLength(2));
  expect(stored.map(({ content }) => content)).toEqual(['事业如何？', '命宫有紫微']);
  expect([requests().length, chats.size]).toEqual([1, 1]);
  expect(requests()[0]?.messages).toEqual([{ role: 'user', content: '事业如何？' }]);
});

// `stop` has no id to cancel yet, so the cancellation must follow once `start(1)` delivers it. By
// then the next question is waiting, and late pieces of answer 1 must not get into its bubble.
test('stopping before the id is known cancels that answer and does not affect the next one', async () => {
  const { conversation, say, start, sent, texts } = talk();
  conversation.ask(QUESTION);
  await vi.waitFor(() => expect(sent.some(([name]) => name === 'ai.chat')).toBe(true));
  await conversation.stop();
  conversation.ask({ ...QUESTION, text: '再问' });
  await start(1);
  expect(sent).toContainEqual(['ai.cancel', 1]);
  say(1, 'delta', '旧');
  await start(2);
  say(2, 'delta', '新');
  say(1, 'done');
  say(2, 'done');
  expect(texts()).toEqual(['事业如何？', '', '再问', '新']);
});

// Only `stop` cancels the answer; after the other three it runs on and is stored in chat 1
// although the user has turned away. `open` is the one that needs the argument 2.
test.each(['open', 'startNew', 'leave', 'stop'] as const)(
  'after %s, the answer is in its own chat',
  async (act) => {
    const { conversation, say, start, stored, texts, chats, sent } = talk();
    conversation.ask(QUESTION);
    await start(1);
    say(1, 'delta', '说到一半');
    chats.set(2, { scene: 'study_interpret', title: '别的', caseJson: null });
    await conversation[act](2);
    const isStopped = act === 'stop';
    expect(sent.some(([name]) => name === 'ai.cancel')).toBe(isStopped);
    if (!isStopped) {
      say(1, 'delta', '，说完了');
      say(1, 'done');
    }
    const content = isStopped ? '说到一半' : '说到一半，说完了';
    expect(stored[1]).toMatchObject({ chatId: 1, content });
    // Chat 2 has no messages and a new chat has none either, so nothing of the running answer may
    // show there.
    if (act === 'open' || act === 'startNew') expect(texts()).toEqual([]);
    await conversation.open(1);
    expect(texts()).toEqual(['事业如何？', content]);
  },
);

// The answer isn't stored yet when the chat is read again, so its bubble has to come from the
// running answer, and later pieces have to reach it.
test('an answer continues when its own chat is opened again', async () => {
  const { conversation, say, start, texts } = talk();
  conversation.ask(QUESTION);
  await start(1);
  say(1, 'delta', '说到');
  await conversation.open(1);
  say(1, 'delta', '底');
  say(1, 'done');
  expect(texts()).toEqual(['事业如何？', '说到底']);
});

// The first piece arrives before `ai.follow` returns the id, and must not be lost. The chat counts
// as busy while the answer runs, so the question asked meanwhile is ignored.
test('a running answer is found again when its chat is opened', async () => {
  const { conversation, chats, stored, say, texts } = talk({
    'ai.follow': async () => {
      say(5, 'delta', '命宫');
      return { id: 5 };
    },
  });
  chats.set(1, { scene: 'study_interpret', title: '命宫', caseJson: null });
  stored.push({ chatId: 1, role: 'user', content: '命宫如何？', isErr: false });
  await conversation.open(1);
  await vi.waitFor(() => expect(texts()).toEqual(['命宫如何？', '命宫']));
  conversation.ask(QUESTION);
  say(5, 'delta', '有紫微');
  say(5, 'done');
  expect(texts()).toEqual(['命宫如何？', '命宫有紫微']);
  expect(conversation.get()).toMatchObject({ busySince: null });
});

// `open` also takes a promise of an id. `startNew` comes before it resolves, and the later action
// wins; `isOpening` must still be reset.
test('a stored chat does not replace a new one that was started while it loaded', async () => {
  const { conversation, chats } = talk();
  chats.set(1, { scene: 'study_interpret', title: '旧的', caseJson: null });
  const opened = conversation.open(Promise.resolve(1));
  conversation.startNew();
  await opened;
  expect(conversation.get()).toMatchObject({ chat: null, isOpening: false });
});

// Both calls overlap, and the last one decides. Returning to chat 1 must end the loading state
// without ending the answer, so `busySince` stays set.
test('a user who turns back to the running answer while another chat loads can go on', async () => {
  const { conversation, chats, start } = talk();
  conversation.ask(QUESTION);
  await start(1);
  chats.set(2, { scene: 'study_interpret', title: '别的', caseJson: null });
  await Promise.all([conversation.open(2), conversation.open(1)]);
  expect(conversation.get()).toMatchObject({ chat: { id: 1 }, isOpening: false });
  expect(conversation.get().busySince).not.toBeNull();
});

// `remove` isn't awaited before `open`, so the two overlap. The end of the removal must not close
// chat 2, which the user has opened since.
test('a chat opens even if the one before it is deleted meanwhile', async () => {
  const { conversation, chats, start } = talk();
  conversation.ask(QUESTION);
  await start(1);
  await conversation.stop();
  chats.set(2, { scene: 'study_interpret', title: '别的', caseJson: null });
  const removed = conversation.remove(1);
  await conversation.open(2);
  expect([await removed, conversation.get().chat?.id]).toEqual([false, 2]);
});

test('a failure is shown instead of the answer, also when the chat is opened again', async () => {
  const { conversation, say, start, texts } = talk();
  conversation.ask(QUESTION);
  await start(1);
  say(1, 'error', '「星门」API Key 无效');
  expect(texts()[1]).toBe('「星门」API Key 无效');
  // The question is row 1 and the answer row 2. Opening the chat before that row exists would not
  // test the stored failure.
  await vi.waitFor(() => expect(conversation.get().bubbles[1]?.dbId).toBe(2));
  await conversation.open(1);
  expect(texts()).toEqual(['事业如何？', '「星门」API Key 无效']);
});

// The first answer breaks off after some text, the second fails before any. On screen and after
// reading the rows, each must give the same pair of text and reason.
test('an incomplete or missing answer is marked, also when the chat is opened again', async () => {
  const { conversation, say, start, requests } = talk();
  conversation.ask(QUESTION);
  await start(1);
  say(1, 'delta', '说到一半');
  say(1, 'error', '「星门」断开了');
  conversation.ask({ ...QUESTION, text: '再问' });
  await start(2);
  say(2, 'error', '「星门」没有回答');
  const answers = () =>
    conversation
      .get()
      .bubbles.flatMap(({ role, content, err }) => (role === 'assistant' ? [[content, err]] : []));
  const shown = [
    ['说到一半', '「星门」断开了'],
    ['', '「星门」没有回答'],
  ];
  expect(answers()).toEqual(shown);
  // Two questions and two answers make four rows, so the second answer has id 4.
  await vi.waitFor(() => expect(conversation.get().bubbles[3]?.dbId).toBe(4));
  await conversation.open(1);
  expect(answers()).toEqual(shown);

  // Only the part that had arrived goes along with later questions.
  conversation.ask(QUESTION);
  await start(3);
  const sent = requests().map(({ messages }) => messages.map(({ content }) => content));
  // The first request is skipped, having no history. The empty second answer is left out, so `再问`
  // is followed directly by the next question.
  expect(sent.slice(1)).toEqual([
    ['事业如何？', '说到一半', '事业如何？'],
    ['事业如何？', '说到一半', '再问', '事业如何？'],
  ]);
});

// The archive refuses to create a chat, yet the question is still sent and answered. Without a
// chat neither message gets a row, so both are marked.
test('a message that could not be stored is marked', async () => {
  const { conversation, say, start } = talk({
    'chatHistory.create': () => Promise.reject(new Error('磁盘已满')),
  });
  conversation.ask(QUESTION);
  await start(1);
  say(1, 'delta', '答');
  say(1, 'done');
  await vi.waitFor(() =>
    expect(conversation.get().bubbles.map(({ unsaved }) => unsaved)).toEqual(['never', 'never']),
  );
});

test('a new summary that the user asks for and does not get is reported', async () => {
  const { conversation, say, start, stored, told } = talk({
    'ai.compact': async () => ({ ok: false, error: '超时' }),
  });
  conversation.ask(QUESTION);
  await start(1);
  say(1, 'delta', '命宫有紫微');
  say(1, 'done');
  await vi.waitFor(() => expect(stored).toHaveLength(2));
  // Twelve more rows make 14. `pickCompactWindow` keeps the newest rounds as they are, so a short
  // chat would leave nothing to summarise and no request that could fail.
  for (let round = 0; round < 12; round++) stored.push({ ...stored[0]! });
  expect(told).toEqual([]);
  await conversation.recompact();
  expect(told).toEqual([expect.stringContaining('没能重新压缩')]);
});

test('a chat that another window has deleted continues as a new one', async () => {
  const { conversation, chats, stored, start } = talk();
  conversation.ask(QUESTION);
  await start(1);
  await conversation.stop();
  // Keeps the new id apart from the deleted one. With chat 9 left, the count is 1 and the next
  // chat gets id 2; without it, the new chat would get id 1 again and look like the old one.
  chats.set(9, { scene: 'study_interpret', title: '别的', caseJson: null });
  chats.delete(1);
  conversation.ask({ ...QUESTION, text: '接着问' });
  await vi.waitFor(() => expect(stored).toHaveLength(2));
  // The stopped answer had no text and left no row, so the second row is the new question.
  expect(stored[1]).toMatchObject({ chatId: 2, content: '接着问' });
  expect(conversation.get().chat).toMatchObject({ id: 2, title: '接着问' });
});

test('messages from another window appear in the open chat, also after a running answer', async () => {
  const { conversation, chats, stored, start, say, texts } = talk();
  // Acts as another window: it overwrites the cases of the chat, adds a question, and lets this
  // conversation look for news.
  const sayElsewhere = (content: string) => {
    chats.get(1)!.caseJson = '别人的盘';
    stored.push({ chatId: 1, role: 'user', content, isErr: false });
    return conversation.catchUp();
  };
  conversation.ask(QUESTION);
  await start(1);
  await sayElsewhere('插话');
  // `catchUp` returns early while an answer runs, since unstored messages can't be told from those
  // of others yet.
  expect(texts()).toEqual(['事业如何？', '']);
  say(1, 'delta', '宜稳');
  say(1, 'done');
  // The interjection was stored as row 2, before the answer became row 3, so it moves between
  // question and answer.
  await vi.waitFor(() => expect(texts()).toEqual(['事业如何？', '插话', '宜稳']));
  conversation.ask({ ...QUESTION, text: '再问' });
  await start(2);
  await sayElsewhere('又插话');
  await conversation.stop();
  // The stopped answer is empty and has no id. `inOrder` keeps it behind its question, row 4, and
  // so before `又插话`, row 5.
  const shown = ['事业如何？', '插话', '宜稳', '再问', '', '又插话'];
  await vi.waitFor(() => expect(texts()).toEqual(shown));
  await sayElsewhere('还问');
  expect(texts()).toEqual([...shown, '还问']);
  // The chat stores the cases of the latest question.
  conversation.ask(QUESTION);
  // The other window's text must give way to null, as this conversation has no cases. `catchUp`
  // prepares this with `cases.storeAgain` when it finds new messages.
  await vi.waitFor(() => expect(chats.get(1)?.caseJson).toBeNull());
});

test('each message has its charts, for the model and when the chat is opened again', async () => {
  const { conversation, start, say, requests } = talk();
  const about = () =>
    conversation.get().bubbles.map(({ charts = [] }) => charts.map(({ cited }) => cited).join());
  // The index serves as the answer id too, starting at 0. Each round adds two rows, so the answer
  // of round `i` has id `2 * i + 2`: 2, 4 and 6.
  for (const [i, names] of [['甲'], ['甲', '乙'], []].entries()) {
    const charts = names.map((cited) => ({ cited, key: cited, label: `${cited} · 紫微斗数` }));
    conversation.ask({ ...QUESTION, charts });
    await start(i);
    say(i, 'delta', '宜稳');
    say(i, 'done');
    await vi.waitFor(() => expect(conversation.get().bubbles.at(-1)?.dbId).toBe(2 * i + 2));
  }
  const questions = requests().map(({ messages }) =>
    messages.flatMap(({ role, content }) => (role === 'user' ? content : [])),
  );
  const [first, second] = [
    '（已引用案例：甲 · 紫微斗数）\n事业如何？',
    '（已引用案例：甲 · 紫微斗数、乙 · 紫微斗数）\n事业如何？',
  ];
  // The charts stand before a question in the text for the model. The third question has none and
  // goes out unchanged, while the earlier ones keep theirs in the history.
  expect(questions.slice(1)).toEqual([
    [first, second],
    [first, second, '事业如何？'],
  ]);
  await conversation.open(1);
  // Answers are stored without charts and take them over from their question, so each entry
  // appears twice.
  expect(about()).toEqual(['甲', '甲', '甲,乙', '甲,乙', '', '']);
});

test('a report cannot be continued: a question starts a new chat', async () => {
  const { conversation, cases, chats, stored, start, texts } = talk();
  const caseJson = JSON.stringify({ cases: [{ name: '张三' }], ref: true });
  chats.set(1, { scene: 'fortune_chart', title: '张三 · 解析', caseJson });
  stored.push({ chatId: 1, role: 'assistant', content: '报告', isErr: false });
  await conversation.open(1);
  expect(conversation.get()).toMatchObject({ report: { mode: 'chart' }, chat: { id: 1 } });
  expect(cases.get().cases).toMatchObject([{ name: '张三' }]);
  cases.change({ cases: [] });
  // Changing the cases beside an open report must not overwrite those that the report was made
  // from.
  expect(chats.get(1)?.caseJson).toBe(caseJson);
  conversation.ask(QUESTION);
  await start(1);
  expect(texts()).toEqual(['事业如何？', '']);
  // A map keeps the order of insertion, so the report comes first and the chat of the new question
  // second.
  expect([...chats.values()].map(({ scene }) => scene)).toEqual([
    'fortune_chart',
    'study_interpret',
  ]);
});

test('a question after a summary of several charts is not about a deleted client', async () => {
  const person = { gender: 'male', year: 1984, month: 2, day: 4, hour: 8, minute: 30 };
  const { conversation, cases, chats } = talk({ 'db.getPerson': async () => null } as never);
  const caseJson = JSON.stringify({ cases: [{ uid: 'u1', name: '张三', snap: { person } }] });
  // The index is the chat id, so `pan_pattern` is chat 0 and `fortune_chart` chat 1. Both reports
  // still show the birth from the snapshot, but only the case of the second keeps a chart to ask
  // about.
  for (const [id, scene] of ['pan_pattern', 'fortune_chart'].entries()) {
    chats.set(id, { scene, title: '张三', caseJson });
    await conversation.open(id);
    expect(conversation.get().report?.parties).toMatchObject([{ person }]);
    expect(cases.get().cases.map(({ chart }) => chart !== null)).toEqual([id > 0]);
  }
});

test('cases are stored with their own chat', async () => {
  const { conversation, cases, chats, start, sent } = talk();
  const caseOf = (name: string) => ({
    name,
    gender: 'male' as const,
    bornDate: '',
    liuyaoText: name,
  });
  cases.change({ cases: [caseOf('甲')] });
  conversation.ask(QUESTION);
  await start(1);
  // Reads the names from the stored JSON of a chat; undefined if it has no cases.
  const namesIn = (id: number) => {
    const meta = JSON.parse(chats.get(id)?.caseJson ?? '{}') as { cases?: { name: string }[] };
    return meta.cases?.map(({ name }) => name);
  };
  expect(namesIn(1)).toEqual(['甲']);
  conversation.startNew();
  cases.change({ cases: [caseOf('乙'), caseOf('丙')] });
  // The cases chosen after `startNew` belong to a chat that doesn't exist yet, and must not end up
  // in the one left behind.
  expect(namesIn(1)).toEqual(['甲']);
  conversation.ask(QUESTION);
  await start(2);
  cases.change({ isReferenced: false });
  await vi.waitFor(() => expect(chats.get(2)?.caseJson).toContain('"ref":false'));
  expect(namesIn(2)).toEqual(['乙', '丙']);

  // Opening a chat loads its cases, which must not count as a change and be written back. The
  // number of writes before and after shows this.
  const written = sent.filter(([name]) => name === 'chatHistory.setCase').length;
  await conversation.open(1);
  expect(cases.get()).toMatchObject({
    cases: [{ name: '甲', liuyaoText: '甲' }],
    isReferenced: true,
  });
  expect(sent.filter(([name]) => name === 'chatHistory.setCase')).toHaveLength(written);
});

test('a chat that continues after a birth was corrected stores the new birth', async () => {
  const row = { uid: 'u1', name: '张三', gender: 1, bornDate: '1990-05-17 08:30', dateType: 'EN' };
  const { conversation, chats, start } = talk({ 'db.getPerson': async () => row } as never);
  // The chat has the birth at 20:30, the archive the corrected 08:30. After the next question the
  // chat must hold the archive's time, also in the snapshot with hour 8.
  const kept = { uid: 'u1', name: '张三', gender: 'male', bornDate: '1990-05-17 20:30' };
  const caseJson = JSON.stringify({ cases: [kept], ref: true });
  chats.set(1, { scene: 'study_interpret', title: '事业', caseJson });
  await conversation.open(1);
  conversation.ask(QUESTION);
  await start(1);
  expect(JSON.parse(chats.get(1)!.caseJson!)).toMatchObject({
    cases: [{ bornDate: row.bornDate, snap: { person: { hour: 8 } } }],
  });
});

test('a question that is stored only after 停止 is not said to be lost', async () => {
  let store = () => {};
  // The executor runs at once, so `store` is already replaced when the test calls it. Until then
  // every save stays pending.
  const saved = new Promise((done) => (store = () => done({ id: 1 })));
  const { conversation } = talk({ 'chatHistory.saveMsg': () => saved } as never);
  const asked = () => conversation.get().bubbles[0];
  conversation.ask(QUESTION);
  await conversation.stop();
  // Stopping doesn't wait for the pending save, so the question is marked for now. The save that
  // succeeds later has to give it its id and take the mark away.
  await vi.waitFor(() => expect(asked()?.unsaved).toBe('never'));
  store();
  await vi.waitFor(() => expect(asked()).toMatchObject({ dbId: 1, unsaved: undefined }));
});

test('cases that could not be stored when they were chosen are stored with the next question', async () => {
  // Replaces the archive's own operation, so `chats` doesn't change here and the test looks at the
  // calls instead.
  const setCase = vi.fn(async (_chatId: number, _caseJson: string | null) => {});
  const { conversation, cases, start, say } = talk({ 'chatHistory.setCase': setCase });
  conversation.ask(QUESTION);
  await start(1);
  say(1, 'done');
  // Fails just the next call, which is the one caused by `cases.change`; the later attempt goes
  // through.
  setCase.mockRejectedValueOnce(new Error('database is locked'));
  const chosen = { name: '王五', gender: 'male', bornDate: '1952-05-06 08:00' } as const;
  cases.change({ cases: [chosen] });
  await vi.waitFor(() => expect(cases.isAhead()).toBe(true));
  // The conversation is still about that hour, not about the one to which the board was stepped.
  cases.follow({ ...chosen, bornDate: '1952-05-06 10:00' });
  // `follow` moves the board to 10:00, but `spoken` must still give the case as chosen, at 08:00.
  expect(cases.spoken()).toEqual([chosen]);
  conversation.ask(QUESTION);
  await vi.waitFor(() => expect(setCase).toHaveBeenCalledTimes(2));
  expect(setCase).toHaveBeenLastCalledWith(1, expect.stringContaining('王五'));
});
