import { BROKE_OFF, type ChatSummary } from '@vondrel/bridge';
import { beforeEach, expect, test } from 'vitest';
import { fakePage } from '../../lib/fakePage';
import { inputBudget } from './budget';
import { buildRelayMessages } from './buildRelayMessages';
import { runCompact } from './runCompact';
import { clipMessage, normalizeSummary } from './texts';
import { estimateTokens, estimateWithSafety } from './tokens';
import type { CompactMsg } from './window';

test('tokens are estimated by kind of character', () => {
  const mixed = '甲'.repeat(10) + 'abcdefghij';
  expect([estimateTokens(''), estimateTokens(mixed), estimateWithSafety(mixed)]).toEqual([
    0, 13, 16,
  ]);
  expect(estimateTokens('😀'.repeat(10))).toBe(3);
});

test.each([
  [{ providerId: 'p', modelId: 'small' }, 4000],
  [{ providerId: 'p', modelId: 'unknown' }, 16_000],
  [{ providerId: 'p', modelId: 'plain' }, 16_000],
  [undefined, 32_000],
])('the token budget with the model %j', async (chosen, budget) => {
  const models = [{ id: 'small', contextWindow: 6000 }, { id: 'plain' }];
  const config = { providers: [{ id: 'p', models }], default: chosen };
  fakePage({ 'aiConfig.get': async () => config });
  expect(await inputBudget({ 'ai.channel': 'byok' })).toBe(budget);
});

test.each([
  ['```markdown\n对话摘要：甲\n```', '甲', false],
  ['【本次对话摘要】：甲', '甲', false],
  ['摘要', '', false],
  ['- 用户问摘要', '- 用户问摘要', false],
  ['甲'.repeat(900), '甲'.repeat(800), true],
])('headings and code fences around a summary are removed: %#', (reply, text, truncated) => {
  expect(normalizeSummary(reply)).toEqual({ text, truncated });
});

test('a long message keeps its start and its end, and no character is cut in half', () => {
  const clipped = clipMessage(`${'a'.repeat(999)}😀${'b'.repeat(2000)}😀${'c'.repeat(999)}`);
  expect(clipped).toBe(`${'a'.repeat(999)}\n…（中间省略）…\n${'c'.repeat(999)}`);
});

const said = (count: number, text = '甲'): CompactMsg[] =>
  Array.from({ length: count }, (_, i) => ({
    role: i % 2 ? 'assistant' : 'user',
    content: text,
    dbId: i + 1,
  }));
const summary: ChatSummary = { text: '此前', upToMsgId: 14, tokens: 2, time: '', version: 1 };
const relay = (change: Partial<Parameters<typeof buildRelayMessages>[0]>) =>
  buildRelayMessages({
    msgs: said(14),
    currentText: '问',
    charts: [],
    summary: null,
    keepRounds: 6,
    budget: 32_000,
    ...change,
  });

test('a question is sent with as many earlier messages as fit', () => {
  expect(relay({}).messages).toHaveLength(15);
  expect(relay({ summary: { ...summary, upToMsgId: 10 } }).messages).toHaveLength(6);
  // The summary covers all messages, but the newest rounds are still sent.
  expect(relay({ summary }).messages).toHaveLength(14);
  expect(relay({ msgs: said(10, '甲'.repeat(1000)), budget: 8000 })).toMatchObject({
    droppedRounds: 3,
    messages: { length: 5 },
  });
  expect(relay({ msgs: said(4), budget: 100 })).toMatchObject({
    droppedRounds: 2,
    messages: [{ role: 'user', content: '问' }],
  });
  expect(relay({ msgs: [{ role: 'assistant', content: '' }] }).messages).toHaveLength(1);
});

const about = (name: string) => [{ cited: name, key: name, label: `${name} · 紫微斗数` }];

test('what was said about another chart and every change of chart are marked, also in the summary', () => {
  const msgs = said(6).map((msg, i) => ({ ...msg, charts: about(i < 4 ? '李四' : '张三') }));
  const textsFor = (name: string, upToMsgId: number) =>
    relay({ msgs, charts: about(name), summary: { ...summary, upToMsgId } }).messages.map(
      ({ content }) => content.replace(/^【.*】\n/, ''),
    );
  const [li, zhang] = ['（已引用案例：李四 · 紫微斗数）\n', '（已引用案例：张三 · 紫微斗数）\n'];
  expect(textsFor('张三', 2)).toEqual([`${li}此前`, `${li}甲`, '甲', `${zhang}甲`, '甲', '问']);
  // The question of this answer is in the summary.
  expect(textsFor('张三', 3)).toEqual([`${li}此前`, `${li}甲`, `${zhang}甲`, '甲', '问']);
  expect(textsFor('李四', 2)).toEqual(['此前', '甲', '甲', `${zhang}甲`, '甲', `${li}问`]);
  expect(textsFor('张三', 4)).toEqual([`${li}此前`, `${zhang}甲`, '甲', '问']);
});

let stored: { text: string; upTo: number } | undefined;
let asked: string[];
function archive(
  count: number,
  text: string,
  reply: object,
  before: ChatSummary | null = null,
  nameOf = (_id: number) => '',
) {
  const rows = said(count, text).map(({ dbId = 0, ...msg }) => {
    const charts = nameOf(dbId) && JSON.stringify(about(nameOf(dbId)));
    return {
      ...msg,
      id: dbId,
      isErr: text.includes(BROKE_OFF) ? 1 : 0,
      refChart: charts ? 1 : 0,
      charts,
    };
  });
  fakePage({
    'chatHistory.load': async () => rows,
    'chatHistory.getSummary': async () => before,
    'chatHistory.saveSummary': async (_id: number, written: string, upTo: number) =>
      (stored = { text: written, upTo }),
    'ai.compact': async ({ messages }: { messages: { content: string }[] }) => {
      asked.push(messages[0]!.content);
      return reply;
    },
  } as never);
}
beforeEach(() => {
  stored = undefined;
  asked = [];
});
const reply = { ok: true, text: '摘要：新' };
const run = (isFresh = false, settings = {}) => runCompact({ chatId: 1, settings, isFresh });

test('a chat is summarised once its older part is long', async () => {
  archive(14, '甲'.repeat(3000), reply);
  await run(false, { 'ai.compact.enabled': '0' });
  archive(12, '甲'.repeat(3000), reply);
  await run(true);
  archive(14, '甲', reply);
  await run();
  expect(asked).toEqual([]);

  archive(16, '甲'.repeat(3000), reply);
  const [first, second] = await Promise.all([run(), run()]);
  expect([first, second]).toEqual([{ text: '新', upTo: 4 }, null]);
});

test('a summary includes what had arrived of a broken answer, without the reason', async () => {
  archive(14, `甲乙${BROKE_OFF}连接断开`, reply);
  await run(true);
  expect(asked[0]).toMatch(/\n助手：甲乙$/);
});

test('a new summary includes the previous one; a failed one changes nothing', async () => {
  archive(16, '甲'.repeat(9000), reply, { ...summary, upToMsgId: 2 });
  expect(await run()).toEqual({ text: '新', upTo: 4 });
  expect(asked[0]).toContain(
    '【上一版摘要（已覆盖更早的对话，无需重复）】\n此前\n\n【本次新增对话】',
  );
  stored = undefined;
  for (const failed of [
    { ok: false, error: '忙' },
    { ok: true, text: '摘要' },
  ]) {
    archive(16, '甲', failed, summary);
    expect(await run(true)).toBeNull();
  }
  expect(stored).toBeUndefined();
});

test('the request for a summary names the charts at the start and at every change', async () => {
  const names = ['李四', '李四', '李四', '张三'];
  archive(
    20,
    '甲',
    reply,
    { ...summary, upToMsgId: 2 },
    (id) => names[Math.ceil(id / 2) - 1] ?? '',
  );
  await run(false, { 'ai.compact.triggerTokens': '1' });
  const [, history] = asked[0]!.split('【历史对话】\n');
  const [li, zhang] = ['（已引用案例：李四 · 紫微斗数）\n', '（已引用案例：张三 · 紫微斗数）\n'];
  expect(history!.split('\n\n')).toEqual([
    `【上一版摘要（已覆盖更早的对话，无需重复）】\n${li}此前`,
    `【本次新增对话】\n用户：${li}甲`,
    '助手：甲',
    '用户：甲',
    '助手：甲',
    `用户：${zhang}甲`,
    '助手：甲',
  ]);
});
