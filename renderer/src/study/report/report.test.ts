/*
 * Drives a report through whole conversations: asking, following up, stopping, failing, reloading,
 * storing and reopening. `write` connects `createReport` to a fake service and an archive in
 * memory. A test starts a report, lets the service reply with an id through `begin`, and sends
 * events through `say`; the last event stores the round and tells the report the result. The tests
 * then compare the state of the report with the stored messages and the requests that were sent.
 */
import type {
  AiStreamEvent,
  FortuneRequest,
  KeepAsReport,
  StoredAnswer,
  StudyChatRow,
} from '@vondrel/bridge';
import { expect, test, vi } from 'vitest';
import { fakePage } from '../../lib/fakePage';
import { aboutText, type Reading, restoreSessionCases, readingOrder } from './reading';
import { createReport } from './report';

/**
 * `liuyaoText` is sent as it is, with null as facts, so these tests need no birth and no chart.
 */
const HEXAGRAM = { name: '求财', gender: 'male', bornDate: '', liuyaoText: '【本卦】乾' } as const;
/**
 * `subtype` is required but has no effect in the mode `chart`. An empty question makes the title
 * stand in as the stored question.
 */
const order = (question = '', name = '求财') =>
  readingOrder(
    'chart',
    { subtype: 'LOVE', question, parties: [{ ...HEXAGRAM, name }], noteRefs: [] },
    {},
  );

const CREATED = '2026-03-01 02:00:00';

/**
 * A report with an archive in memory and a service whose answers the test controls. They are stored
 * when they end, as by the main process.
 */
function write(operations: Parameters<typeof fakePage>[0] = {}, isFull = false) {
  // `started` queues the replies that requests are waiting for. `arriving` collects the answers by
  // id and may have an entry before the request with that id gets its reply.
  const listeners = new Set<(event: AiStreamEvent) => void>();
  const chats = new Map<number, { id: number; title: string; scene: string; createTime: string }>();
  const messages: { chatId: number; role: string; content: string }[] = [];
  const started: ((id: number) => void)[] = [];
  const arriving = new Map<number, { text: string; end: string; keepIn?: KeepAsReport }>();
  const say = (id: number, name: AiStreamEvent['name'], data = '') => {
    // Events may come before `begin`, so the entry is made on first use.
    const answer = arriving.get(id) ?? { text: '', end: '' };
    arriving.set(id, answer);
    if (name === 'delta') answer.text += data;
    // Kept apart from the text, so that the disclaimer ends up behind it even if it arrives first.
    if (name === 'disclaimer') answer.end += `\n\n> ${data}`;
    const isLast = ['done', 'error', 'stopped'].includes(name);
    // `done` stores an answer even if it is empty. After `error` or `stopped`, there must be some
    // text.
    const hasText = answer.text !== '' || name === 'done';
    const kept =
      isLast && hasText && answer.keepIn && store(answer.keepIn, answer.text + answer.end);
    for (const listener of listeners) listener({ id, name, data, ...(kept && { stored: kept }) });
  };
  // A follow-up question brings its `chat` and keeps that id; a first question gets a new one. The
  // answer is stored with `before` in front, so the latest assistant message holds the whole
  // report.
  function store({ chat, scene, title, question, before }: KeepAsReport, text: string) {
    // Passed on as `stored` in the last event in place of an answer.
    if (isFull) return 'late';
    const id = chat?.id ?? chats.size + 1;
    const stored = { id, scene, title, createTime: CREATED };
    chats.set(id, stored);
    const answer = { chatId: id, role: 'assistant', content: before + text };
    messages.push({ chatId: id, role: 'user', content: question }, answer);
    return { chat: stored, answer } as unknown as StoredAnswer;
  }
  // `operations` is spread last, so a test can replace the calls below.
  const page = fakePage({
    'fortune.onEvent': (listener: (event: AiStreamEvent) => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    'fortune.chart': (_request: FortuneRequest, keepIn: KeepAsReport) =>
      new Promise((done) =>
        started.push((id) => {
          // What has already arrived overrides the empty defaults, and `keepIn` is added. This
          // must precede `done`, since a final event without `keepIn` stores nothing.
          arriving.set(id, { text: '', end: '', ...arriving.get(id), keepIn });
          done({ id });
        }),
      ),
    'fortune.cancel': async (id: number) => say(id, 'stopped'),
    'chatHistory.get': async (id: number) => chats.get(id) ?? null,
    'chatHistory.load': async (id: number) => messages.filter(({ chatId }) => chatId === id),
    'chatHistory.delete': async (id: number) => void chats.delete(id),
    ...operations,
  } as never);
  const told: string[] = [];
  const report = createReport<Reading>({
    source: desk.fortune,
    onFailed: ({ error }) => told.push(String(error)),
    tell: (text) => told.push(text),
  });
  /** Lets the service reply to a request with the id of its answer. */
  const begin = async (id: number) => {
    // Waits for the request first, because there is no reply to give until it has been made.
    await vi.waitFor(() => expect(started).not.toHaveLength(0));
    started.shift()!(id);
    // Lets pending promises finish, so the report can take in the id before the test sends more
    // events.
    await new Promise((resolve) => setTimeout(resolve));
  };
  return {
    report,
    chats,
    messages,
    told,
    say,
    begin,
    requests: () =>
      page.sent.flatMap(([name, request]) =>
        name === 'fortune.chart' ? [request as FortuneRequest] : [],
      ),
    sent: page.sent,
    answer: async (id: number, text: string) => {
      await begin(id);
      say(id, 'delta', text);
      say(id, 'done');
    },
    /** The two messages of the last round, once they are stored. */
    stored: async (count: number) => {
      // The count must match exactly, so a round that was stored by mistake also fails the test.
      await vi.waitFor(() => expect(messages).toHaveLength(count));
      return messages.slice(-2).map(({ content }) => content);
    },
  };
}

test('a follow-up question is sent with the first texts and all earlier rounds', async () => {
  const { report, answer, requests, stored, say, begin, chats } = write();
  report.start(order());
  // These two events are sent before the request has its reply, and the report must not lose the
  // disclaimer.
  say(1, 'record_no', 'N1');
  say(1, 'disclaimer', '仅供参考');
  await answer(1, '乾为天。');
  const first = '乾为天。\n\n> 仅供参考';
  expect(await stored(2)).toEqual(['解析：求财', first]);
  // One of ten rounds is used, which leaves 9.
  expect(report.get()).toMatchObject({ text: first, left: 9, chat: { id: 1 }, unsaved: undefined });

  report.type(' 几时？ ');
  report.sendFollowUp();
  // The report is busy, so this question is not sent. The text checked below has just the first
  // follow-up question.
  report.type('忙时不问');
  report.sendFollowUp();
  expect(report.get().text).toBe(`${first}\n\n---\n\n**追问：** 几时？\n\n`);
  // An empty answer is stored too, so the second report ends with the heading of the question.
  await answer(2, '');
  const second = `${first}\n\n---\n\n**追问：** 几时？\n\n`;
  expect(await stored(4)).toEqual(['几时？', second]);

  report.type('何方？');
  report.sendFollowUp();
  await begin(3);
  // The request repeats the content of the first one. The history opens with the default question,
  // not with the title, and leaves out the round with the empty answer.
  expect(requests().at(-1)).toEqual({
    fortuneType: 'LIUYAO',
    content: '【本卦】乾',
    question: '何方？',
    history: [
      { role: 'user', content: '请解析这张命盘' },
      { role: 'assistant', content: first },
    ],
    followUp: true,
    chartFacts: null,
  });
  // An empty answer also uses up a question.
  expect([report.get().left, requests().length, chats.size]).toEqual([8, 3, 1]);
});

test('after the first round, nine follow-up questions are allowed', async () => {
  const { report, answer, requests } = write();
  report.start(order());
  await answer(1, '甲');
  // Runs two rounds past the limit. Rounds 11 and 12 send nothing, so there are ten requests in
  // all.
  for (let round = 2; round <= 12; round++) {
    report.type(`第 ${round} 问`);
    report.sendFollowUp();
    // In later rounds no request is made, and `begin` would wait for one in vain.
    if (round <= 10) await answer(round, '答');
  }
  expect([report.get().left, requests().length]).toEqual([0, 10]);
});

test('stopping keeps the text that has arrived and does not use up a question', async () => {
  const { report, begin, say, stored, answer, sent } = write();
  report.start(order('财运'));
  await begin(1);
  say(1, 'delta', '说到一');
  await report.stop();
  // Comes after the stop and must not appear in the text.
  say(1, 'delta', '半');
  expect(await stored(2)).toEqual(['财运', '说到一']);
  // A first round that was stopped allows no follow-up questions, so `left` is 0 and not 9.
  expect(report.get()).toMatchObject({ text: '说到一', left: 0, isBusy: false });

  // If it is stopped before its id is known, it is cancelled when the id arrives, and the previous
  // text is shown again.
  report.start(order());
  await report.stop();
  expect(report.get()).toMatchObject({ text: '说到一', isBusy: false });
  // The reply brings the id, and the delayed cancel follows. This answer has no text, so nothing
  // is stored for it and the count below is 4.
  await begin(2);
  expect(sent).toContainEqual(['fortune.cancel', 2]);
  report.start(order());
  await answer(3, '新');
  expect(await stored(4)).toEqual(['解析：求财', '新']);
});

test('after a reload, the answer continues in its own paragraph', async () => {
  const before = '乾为天。\n\n---\n\n**追问：** 几时？\n\n';
  const round = { scene: 'fortune_chart', title: '解析：求财', question: '几时？', before };
  const { report, say } = write({ 'fortune.followReport': async () => ({ id: 1, ...round }) });
  const about: Reading = { mode: 'chart', parties: [] };
  // Not awaited yet: the next event arrives while the report is still being restored and has to be
  // kept for it.
  const followed = report.showAt('chart t1', async () => about);
  say(1, 'delta', '秋');
  expect(await followed).toBe(true);
  expect(report.get()).toMatchObject({ isBusy: true, about });
  say(1, 'done');
  await vi.waitFor(() => expect(report.get().isBusy).toBe(false));
  // The new text follows `before` directly, without a second heading or separator.
  expect(report.get().text).toBe(`${before}秋`);
});

test('text after an unfinished chart does not become part of it', async () => {
  const { report, answer, begin, say } = write();
  report.start(order());
  await answer(1, '甲');
  report.type('几时？');
  report.sendFollowUp();
  await begin(2);
  // Stops inside an open code block. Without a closing fence, the next question and its answer
  // would be drawn as part of the chart.
  say(2, 'delta', '```chart\n{"type":');
  await report.stop();
  report.type('何方？');
  report.sendFollowUp();
  await answer(3, '东南。');
  expect(report.get().text).toMatch(
    /```chart\n\{"type":\n```\n\n---\n\n\*\*追问：\*\* 何方？\n\n东南。$/,
  );
});

test('a question whose answer failed does not use up a round', async () => {
  const { report, answer, begin, say, told, messages } = write();
  report.start(order());
  await answer(1, '甲');
  report.type('几时？');
  report.sendFollowUp();
  await begin(2);
  say(2, 'error', '网络异常');
  // No text had arrived, so the round is undone: the old text is back and the question returns to
  // the draft, ready to be sent again.
  expect(report.get()).toMatchObject({ text: '甲', draft: '几时？', left: 9, isBusy: false });
  expect(messages).toHaveLength(2);
  report.sendFollowUp();
  await begin(3);
  say(3, 'delta', '半句');
  say(3, 'error', '断开');
  // Here some text had arrived. It stays on screen and is stored, and the draft is cleared, but
  // the round is still not counted.
  expect(report.get()).toMatchObject({ draft: '', left: 9, unsaved: undefined });
  expect(report.get().text).toMatch(/半句$/);
  report.start(order());
  await begin(4);
  say(4, 'error', '网络异常');
  expect(report.get()).toMatchObject({ isBusy: false });
  // A new report that fails without any text brings back the previous one.
  expect(report.get().text).toMatch(/半句$/);
  expect(told).toEqual(['网络异常', '断开', '网络异常']);
  // Two messages from the first round and two from the half answer. The two failures without text
  // stored nothing.
  expect(messages).toHaveLength(4);
});

test('a report whose archive cannot be written says so', async () => {
  const { report, answer } = write({}, true);
  report.start(order());
  await answer(1, '甲');
  // The text stays on screen, and the reason from the archive appears in `unsaved`.
  expect(report.get()).toMatchObject({ text: '甲', unsaved: 'late' });
});

test('a stored report opens unchanged and allows no follow-up questions', async () => {
  const { report, answer, stored, told } = write();
  report.start(order());
  // The blank line and the space at the end show that opening does not trim or reformat the text.
  await answer(1, '甲\n\n乙 ');
  await stored(2);
  report.clear();
  const about: Reading = { mode: 'chart', parties: [HEXAGRAM] };
  const chat = { id: 1, createTime: CREATED };
  await report.open(chat, async () => about);
  expect(report.get()).toMatchObject({ text: '甲\n\n乙 ', about, left: 0, chat });
  await report.remove(chat);
  // Deleting the report on screen also clears the screen.
  expect(report.get()).toMatchObject({ text: '', about: null, chat: null });
  // The row is gone from the archive, so opening it ends in a message.
  await report.open(chat, async () => about);
  expect(told).toEqual(['打开报告失败：它已被删除']);
});

test('a stored report keeps the birth and the name with which it was written', async () => {
  const person = {
    name: '张三',
    gender: 'male' as const,
    year: 1984,
    month: 2,
    day: 4,
    hour: 10,
    minute: 0,
    dateType: 'solar' as const,
  };
  const bornDate = '1984-02-04 10:00';
  const party = { uid: 'u', name: '张三', gender: 'male' as const, bornDate, person };
  // `meta` is what the archive would hold as `caseJson`; it is read back below.
  const { meta } = readingOrder(
    'chart',
    { subtype: 'LOVE', question: '', parties: [party], noteRefs: [] },
    {},
  );
  // The person was renamed and got another birth hour.
  const row = { uid: 'u', name: '张叁', gender: 1, bornDate: '1984-02-04 08:00' };
  fakePage({ 'db.getPerson': async () => row } as never);
  const chat = { scene: 'fortune_chart', caseJson: meta } as StudyChatRow;
  const about = await restoreSessionCases(chat, { settings: {}, miaoWangMap: {} });
  // The stored name and hour 10 win over the row in the database, which now says 张叁 and 08:00. The
  // chart is built from the stored birth as well.
  expect(about.parties).toMatchObject([{ uid: 'u', name: '张三', person: { hour: 10 } }]);
  expect(about.parties[0]?.chart?.person.hour).toBe(10);
  expect(aboutText(about)).toBe('张三 1984-02-04 10:00');
});

test('a comparison says whose notes are sent, and which year is picked on the board', async () => {
  // Replies at once with an id, so this test needs no `begin`.
  const { report, sent } = write({ 'fortune.synastry': async () => ({ id: 1 }) } as never);
  const party = { gender: 'male' as const, bornDate: '', pickedTime: '流年 2032 壬子' };
  const parties = ['张三', '李四'].map((name) => ({ ...party, name }));
  // A single entry is enough for the closing line that assigns both names to 甲方 and 乙方.
  const noteRefs = [{ uid: 'u', name: '档案A', notes: [] }];
  const choice = { subtype: 'LOVE' as const, question: '', parties, noteRefs };
  report.start(readingOrder('synastry', choice, {}));
  // Both parties have a picked time, but the line about it is made from 甲方 alone. The `$` in the
  // pattern requires the line about the notes to be last.
  await vi.waitFor(() =>
    expect(sent).toContainEqual([
      'fortune.synastry',
      expect.objectContaining({
        content: expect.stringMatching(
          /\n\n用户在盘上选定的时间：流年 2032 壬子。.+\n\n批注中「档案A」是甲方，「档案B」是乙方。$/,
        ),
      }),
      expect.anything(),
    ]),
  );
});
