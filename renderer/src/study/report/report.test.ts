import type { AiStreamEvent, FortuneRequest, ReportRound, StudyChatRow } from '@vondrel/bridge';
import { expect, test, vi } from 'vitest';
import { fakePage } from '../../lib/fakePage';
import { aboutText, type Reading, restoreSessionCases, readingOrder } from './reading';
import { createReport } from './report';

const HEXAGRAM = { name: '求财', gender: 'male', bornDate: '', liuyaoText: '【本卦】乾' } as const;
const order = (question = '', name = '求财') =>
  readingOrder(
    'chart',
    { subtype: 'LOVE', question, parties: [{ ...HEXAGRAM, name }], noteRefs: [] },
    {},
  );

const CREATED = '2026-03-01 02:00:00';

/** A report with an archive in memory and a service whose answers the test controls. */
function write(operations: Parameters<typeof fakePage>[0] = {}) {
  const listeners = new Set<(event: AiStreamEvent) => void>();
  const chats = new Map<number, { id: number; title: string; scene: string; createTime: string }>();
  const messages: { chatId: number; role: string; content: string }[] = [];
  const started: ((id: number) => void)[] = [];
  const page = fakePage({
    'fortune.onEvent': (listener: (event: AiStreamEvent) => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    'fortune.chart': () => new Promise((done) => started.push((id) => done({ id }))),
    'chatHistory.saveReport': async ({ chat, scene, title, question, text }: ReportRound) => {
      const id = chat?.id ?? chats.size + 1;
      const stored = { id, scene, title, createTime: CREATED };
      chats.set(id, stored);
      messages.push(
        { chatId: id, role: 'user', content: question },
        { chatId: id, role: 'assistant', content: text },
      );
      return stored;
    },
    'chatHistory.get': async (id: number) => chats.get(id) ?? null,
    'chatHistory.load': async (id: number) => messages.filter(({ chatId }) => chatId === id),
    'chatHistory.delete': async (id: number) => void chats.delete(id),
    ...operations,
  } as never);
  const told: string[] = [];
  const report = createReport<Reading>({
    onFailed: ({ error }) => told.push(String(error)),
    tell: (text) => told.push(text),
  });
  const say = (id: number, name: AiStreamEvent['name'], data = '') => {
    for (const listener of listeners) listener({ id, name, data });
  };
  /** Lets the service reply to a request with the id of its answer. */
  const begin = async (id: number) => {
    await vi.waitFor(() => expect(started).not.toHaveLength(0));
    started.shift()!(id);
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
      await vi.waitFor(() => expect(messages).toHaveLength(count));
      return messages.slice(-2).map(({ content }) => content);
    },
  };
}

test('a follow-up question is sent with the first texts and all earlier rounds', async () => {
  const { report, answer, requests, stored, say, begin, chats } = write();
  report.start(order());
  say(1, 'record_no', 'N1');
  say(1, 'disclaimer', '仅供参考');
  await answer(1, '乾为天。');
  const first = '乾为天。\n\n> 仅供参考';
  expect(await stored(2)).toEqual(['解析：求财', first]);
  expect(report.get()).toMatchObject({ text: first, left: 9, chat: { id: 1 }, isUnsaved: false });

  report.type(' 几时？ ');
  report.sendFollowUp();
  report.type('忙时不问');
  report.sendFollowUp();
  expect(report.get().text).toBe(`${first}\n\n---\n\n**追问：** 几时？\n\n`);
  await answer(2, '');
  const second = `${first}\n\n---\n\n**追问：** 几时？\n\n`;
  expect(await stored(4)).toEqual(['几时？', second]);

  report.type('何方？');
  report.sendFollowUp();
  await begin(3);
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
  for (let round = 2; round <= 12; round++) {
    report.type(`第 ${round} 问`);
    report.sendFollowUp();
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
  say(1, 'delta', '半');
  expect(await stored(2)).toEqual(['财运', '说到一']);
  expect(report.get()).toMatchObject({ text: '说到一', left: 0, isBusy: false });

  // If it is stopped before its id is known, it is cancelled when the id arrives, and the previous
  // text is shown again.
  report.start(order());
  await report.stop();
  expect(report.get()).toMatchObject({ text: '说到一', isBusy: false });
  await begin(2);
  expect(sent).toContainEqual(['fortune.cancel', 2]);
  report.start(order());
  await answer(3, '新');
  expect(await stored(4)).toEqual(['解析：求财', '新']);

  // If the user leaves, the unfinished report is marked.
  report.start(order());
  await begin(4);
  say(4, 'delta', '说到一');
  report.leave();
  expect((await stored(6))[1]).toMatch(/^说到一\n\n> 未完成：.+$/);
});

test('after a crash, the answer continues in its own paragraph', async () => {
  const before = '乾为天。\n\n---\n\n**追问：** 几时？\n\n';
  const round = { scene: 'fortune_chart', title: '解析：求财' };
  const { report, say } = write({ 'fortune.follow': async () => ({ id: 1, round, before }) });
  const about: Reading = { mode: 'chart', parties: [] };
  void report.follow(round.scene, async () => about);
  say(1, 'delta', '秋');
  say(1, 'done');
  await vi.waitFor(() => expect(report.get().text).toBe(`${before}秋`));
});

test('text after an unfinished chart does not become part of it', async () => {
  const { report, answer, begin, say } = write();
  report.start(order());
  await answer(1, '甲');
  report.type('几时？');
  report.sendFollowUp();
  await begin(2);
  say(2, 'delta', '```chart\n{"type":');
  await report.stop();
  report.type('何方？');
  report.sendFollowUp();
  await answer(3, '东南。');
  expect(report.get().text).toMatch(
    /（图表没有生成完）\n\n---\n\n\*\*追问：\*\* 何方？\n\n东南。$/,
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
  expect(report.get()).toMatchObject({ text: '甲', draft: '几时？', left: 9, isBusy: false });
  report.sendFollowUp();
  await begin(3);
  say(3, 'delta', '半句');
  say(3, 'error', '断开');
  expect(report.get()).toMatchObject({ draft: '', left: 9, isUnsaved: true });
  expect(report.get().text).toMatch(/半句$/);
  report.start(order());
  await begin(4);
  say(4, 'error', '网络异常');
  expect(report.get()).toMatchObject({ isUnsaved: true, isBusy: false });
  expect(report.get().text).toMatch(/半句$/);
  expect(told).toEqual(['网络异常', '断开', '网络异常']);
  expect(messages).toHaveLength(2);
});

test('a chat that is created late is assigned to its own report', async () => {
  const made: ((chat: object) => void)[] = [];
  const { report, answer, begin, sent } = write({
    'chatHistory.saveReport': () => new Promise((done) => made.push(done as never)),
  });
  report.start(order('', '先'));
  await answer(1, '甲');
  await vi.waitFor(() => expect(made).toHaveLength(1));
  report.start(order('', '后'));
  await begin(2);
  made[0]!({ id: 7, createTime: CREATED });
  await new Promise((resolve) => setTimeout(resolve));
  expect(report.get().chat).toBeNull();
  await report.stop();
  expect(sent.filter(([name]) => name === 'chatHistory.saveReport')).toHaveLength(1);
});

test('the user is told when a report was not stored, even if it is no longer shown', async () => {
  const { report, answer, told } = write({
    'chatHistory.saveReport': () => Promise.reject(new Error('磁盘已满')),
  });
  report.start(order());
  await answer(1, '甲');
  await vi.waitFor(() => expect(report.get().isUnsaved).toBe(true));
  report.start(order());
  await answer(2, '乙');
  report.clear();
  await vi.waitFor(() => expect(told).toEqual([expect.stringContaining('解析：求财')]));
});

test('a stored report opens unchanged and allows no follow-up questions', async () => {
  const { report, answer, stored, told, chats } = write();
  report.start(order());
  await answer(1, '甲\n\n乙 ');
  await stored(2);
  report.clear();
  const about: Reading = { mode: 'chart', parties: [HEXAGRAM] };
  const chat = { id: 1, createTime: CREATED };
  await report.open(chat, async () => about);
  expect(report.get()).toMatchObject({ text: '甲\n\n乙 ', about, left: 0, chat });
  // The id comes from another archive, where it belongs to another report.
  const foreign = { id: 1, createTime: '2020-01-01 00:00:00' };
  await report.remove(foreign);
  await report.open(foreign, async () => about);
  expect([report.get().text, chats.size]).toEqual(['甲\n\n乙 ', 1]);
  await report.remove(chat);
  expect(report.get()).toMatchObject({ text: '', about: null, chat: null });
  await report.open(chat, async () => about);
  expect(told).toEqual(['打开报告失败：它已被删除', '打开报告失败：它已被删除']);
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
  expect(about.parties).toMatchObject([{ uid: 'u', name: '张三', person: { hour: 10 } }]);
  expect(about.parties[0]?.chart?.person.hour).toBe(10);
  expect(aboutText(about)).toBe('张三 1984-02-04 10:00');
});
