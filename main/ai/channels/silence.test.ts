/*
 * Checks how a question, a reading and a summary end when the other side stays silent, never stops
 * sending or refuses. One real local server plays both the official service and the user's own
 * provider, while the clock for the time limits is moved by hand. A test starts a stream, waits
 * until its request has arrived, then advances the clock or cancels, and compares the result in
 * `done` with the events reported on the way. Tests that need a reply add their own request
 * listener to the shared server.
 */
import { once } from 'node:events';
import { mkdirSync } from 'node:fs';
import { createServer } from 'node:http';
import type { ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { service } from '@vondrel/bridge';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setSetting } from '../../db/dao/settings';
import { initDb } from '../../db/dataPath';
import { tempStore } from '../../db/tempStore';
import { logState } from '../../log/logger';
import { persistLocal } from '../../online/localUser';
import { createAiRelayStreamWithChannel, startChat } from '../chat';
import { compact } from '../compact';
import { agree } from '../config/addresses';
import { saveAiConfig } from '../config/store';
import { createByokStream } from './byok';
import { createFortuneStream } from './official';

const REQUEST = { scene: '', messages: [{ role: 'user' as const, content: '一' }] };

let store: ReturnType<typeof tempStore>;
/** Accepts every request and never answers. */
let server: ReturnType<typeof createServer>;

beforeEach(async () => {
  store = tempStore();
  mkdirSync(store.userData);
  for (const level of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockReturnValue();
  // Port 0 lets the system pick a free port, which is known only once the server is listening. The
  // environment, the provider and the agreed address below all need it.
  server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  vi.stubEnv('VDL_API_ENV', 'local');
  vi.stubEnv('VONDREL_SERVICE_PORT', String(port));
  persistLocal({ uid: '1', phone: '', nickname: '云', avatarUrl: '', token: 'login' });
  initDb();
  saveAiConfig({
    version: 1,
    providers: [
      {
        id: 'acme',
        name: 'Acme',
        protocol: 'openai-completions',
        baseUrl: `http://127.0.0.1:${port}`,
        requiresKey: false,
        models: [{ id: 'm' }],
      },
    ],
    default: { providerId: 'acme', modelId: 'm' },
  });
  agree('acme', `http://127.0.0.1:${port}`);
  // Only these two functions are faked, so network traffic still runs in real time. This comes
  // last, so that the setup itself runs on real timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(async () => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
  // Requests that were never answered keep their connections open, and `close` alone would wait
  // for them.
  server.closeAllConnections();
  server.close();
  store.remove();
});

/** Resolves when the server has received a request for `path`. */
async function questionSent(path: string): Promise<void> {
  // Requests for other paths are passed over. One that arrived before this call isn't seen, so a
  // test calls this right after it starts its stream.
  for (;;) {
    const [request] = (await once(server, 'request')) as [{ url: string }];
    if (request.url === path) return;
  }
}

test.each([
  ['official', '/user/ai/chat', 30_000, '官方 AI 服务异常：连接超时（30s 内未返回响应头）'],
  [
    'byok',
    '/chat/completions',
    120_000,
    '连接「Acme」超时（120s 内未返回响应头）：请检查接口地址/网络，或改用官方通道',
  ],
] as const)(
  '%s gives up after its time limit and says so',
  async (channel, path, limitMs, sentence) => {
    const events: object[] = [];
    const stream = createAiRelayStreamWithChannel({ ...REQUEST, channel }, (event) =>
      events.push(event),
    );
    await questionSent(path);
    // One millisecond before the limit, 29,999 or 119,999, nothing may have been reported yet. The
    // next millisecond must end the stream.
    vi.advanceTimersByTime(limitMs - 1);
    expect(events).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(await stream.done).toEqual({ ok: false, error: sentence });
    // The sentence arrives twice by different ways: once as the result of `done` and once as the
    // only event.
    expect(events).toEqual([{ name: 'error', data: sentence }]);
  },
);

test('a reading has no time limit, and cancelling it reports nothing', async () => {
  const events: object[] = [];
  const request = { fortuneType: 'ZIWEI', content: '' };
  const stream = createFortuneStream(service.ai.chart, request, (event) => events.push(event));
  await questionSent('/user/fortune/analyze/stream');
  // An hour passes. A time limit within it would have ended the stream with an error event before
  // the cancelling.
  vi.advanceTimersByTime(3_600_000);
  stream.cancel();
  expect(await stream.done).toEqual({ ok: false, error: 'cancelled' });
  expect(events).toEqual([]);
});

test('a question is not sent when its window has closed while its books were fetched', async () => {
  const asked: (string | undefined)[] = [];
  server.on('request', ({ url }: { url?: string }) => asked.push(url));
  const question = { ...REQUEST, channel: 'byok' as const, context: { books: ['a'] } };
  // There is no window, as after it has been closed. The book in the question makes `startChat`
  // wait for materials before it may create a stream.
  const begun = startChat({ window: undefined, onPageGone: () => () => {} }, question);
  await once(server, 'request');
  // The server doesn't answer the download either, so it is the time limit for materials that ends
  // the wait. Its timer is set before the download begins, so it exists once the request has
  // arrived.
  vi.advanceTimersByTime(4000);
  await begun;
  // The first question would have arrived before this later one.
  const later = createAiRelayStreamWithChannel({ ...REQUEST, channel: 'official' }, () => {});
  await questionSent('/user/ai/chat');
  later.cancel();
  expect(asked).not.toContain('/chat/completions');
});

test('a summary is given up after a minute', async () => {
  setSetting('ai.channel', 'byok');
  const summary = compact(REQUEST);
  await questionSent('/chat/completions');
  // The summary's own limit comes first here: the channel itself would wait 120 seconds.
  vi.advanceTimersByTime(60_000);
  expect(await summary).toEqual({ ok: false, error: '「Acme」调用失败：摘要生成超时' });
});

test.each([
  [
    'an answer',
    200,
    'data: {"choices":[{"delta":{"content":"命宫"}}]}\n\n',
    '回答过长，已停止接收',
  ],
  ['an event', 200, 'data: {"choices"', '返回的内容过长，已停止接收'],
  ['a refusal', 400, '{"error"', 'HTTP 400'],
])('%s without end is given up, and what has arrived stays', async (_, status, text, why) => {
  // The first text is a complete event, so the answer grows with each copy. The second has no line
  // break, so its one event never ends.
  const piece = text.repeat(1000);
  server.on('request', (_request, response: ServerResponse) => {
    const send = () => {
      // Writes until the buffer is full and goes on at each `drain`. The reply therefore ends only
      // when the receiver stops it.
      while (response.write(piece));
    };
    response.on('drain', send).writeHead(status);
    send();
  });
  const events: { data: string }[] = [];
  const { done } = createByokStream(REQUEST, (event) => events.push(event));
  expect((await done).error).toContain(why);
  // The last event is the error. What came before it is the part of the answer that must stay.
  const arrived = events.slice(0, -1).map(({ data }) => data);
  // 250,000 times two characters: an answer is cut at 500,000.
  expect(arrived.join('')).toBe(text.includes('命宫') ? '命宫'.repeat(250_000) : '');
});

test.each([200, 400])('the log quotes only the beginning of a refusal (%i)', async (status) => {
  // A provider may quote the question in its refusal. The name begins at character 219, after 18
  // characters of English and 200 of filling, so a log entry that contains it has quoted too much.
  const message = `Invalid question: ${'命'.repeat(200)}张三`;
  server.on('request', (_request, response: ServerResponse) =>
    response.writeHead(status).end(JSON.stringify({ error: { message } })),
  );
  await createByokStream(REQUEST, () => {}).done;
  const logged = logState().errRing.at(-1)?.msg;
  expect(logged).toContain('Invalid question: 命');
  expect(logged).not.toContain('张三');
});
