/*
 * Drives the AI chat through a provider that the user has set up, with a local server answering in
 * its place. useProvider stores the settings, ask sends a chat and collects its events up to done
 * or error, and probe runs the connection test on the stored entry. provider.behave scripts the
 * replies, and provider.received shows what the application sent. The tests share one application,
 * so useProvider comes first wherever a working provider is needed.
 */
import { readFileSync, readdirSync } from 'node:fs';
import path from 'node:path';
import type { AiProtocol, AiProvider, AiStreamEvent, RelayRequest } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { ANSWER, startForTest, startProvider } from '../harness';
import { app, page, restart, startForFile } from '../harness/forFile';
import { chooseOwnModel, KEY } from '../harness/ownModel';

const provider = await startProvider();
startForFile();

const useProvider = (change?: Partial<AiProvider>) =>
  chooseOwnModel(page, provider.baseUrl, change);

/** Tests the stored provider as its form does. */
const probe = () =>
  page.evaluate(async (key) => {
    // This function runs in the page and cannot see variables of the test, so the key comes in as
    // an argument. At least one provider must be stored already.
    const { providers } = await desk.aiConfig.get();
    return desk.byok.testConnection(providers[0]!, key);
  }, KEY);

const QUESTION: RelayRequest = {
  scene: 'study_interpret',
  messages: [{ role: 'user', content: '命宫如何？' }],
};

async function ask(request: RelayRequest = QUESTION): Promise<Omit<AiStreamEvent, 'id'>[]> {
  return page.evaluate(async (params) => {
    const events: Omit<AiStreamEvent, 'id'>[] = [];
    // The listener is set before the chat starts, so that no early event is missed. It removes
    // itself at done or error, either of which ends an answer.
    const ended = new Promise<void>((resolve) => {
      const off = desk.ai.onEvent(({ name, data }) => {
        // Leaves out the id, so that tests can compare whole lists of events with fixed values.
        events.push({ name, data });
        if (name !== 'done' && name !== 'error') return;
        off();
        resolve();
      });
    });
    await desk.ai.chat(params);
    await ended;
    return events;
  }, request);
}

const events = (name: AiStreamEvent['name'], pieces: string[]) =>
  pieces.map((data) => ({ name, data }));
const answered = [...events('reasoning', ANSWER.reasoning), ...events('delta', ANSWER.text)];

test.each<[AiProtocol, string, object]>([
  ['openai-completions', '/v1/chat/completions', { authorization: `Bearer ${KEY}` }],
  ['openai-responses', '/v1/responses', { authorization: `Bearer ${KEY}` }],
  ['anthropic-messages', '/v1/messages', { 'x-api-key': KEY, 'anthropic-version': '2023-06-01' }],
])('%s: the answer streams, reasoning apart from text', async (protocol, address, headers) => {
  await useProvider({ protocol });
  expect(await ask()).toEqual([...answered, { name: 'done', data: 'truncated' }]);
  const [request] = provider.received;
  expect(request).toMatchObject({ path: address, headers, body: { model: 'star-large' } });
  expect(Object.keys(request!.headers)).not.toContain('cookie');
  expect(app.log()).toContain(
    `[ai] channel=byok provider=Acme model=star-large baseUrl=${provider.baseUrl}`,
  );
});

test('a provider that refuses a parameter, and then streaming, still answers', async () => {
  await useProvider();
  // The first request carries a temperature and gets 400. The second has dropped it but still asks
  // for a stream and gets 422. The third has neither, matches no rule and is answered, which makes
  // the 3 requests expected below.
  provider.behave(
    {
      when: ({ temperature }) => temperature !== undefined,
      status: 400,
      reply: '{"error":{"message":"Unsupported value: temperature"}}',
    },
    {
      when: ({ stream }) => stream === true,
      status: 422,
      reply: '{"error":{"message":"stream is not supported"}}',
    },
  );
  // Without a stream the pieces come joined, as one reasoning event and one delta.
  expect(await ask()).toEqual([
    { name: 'reasoning', data: ANSWER.reasoning.join('') },
    { name: 'delta', data: ANSWER.text.join('') },
    { name: 'done', data: '' },
  ]);
  expect(provider.received).toHaveLength(3);
  expect(app.log()).toContain(
    '[channelManager] 厂商不接受当前参数（HTTP 422），按兼容模式重试：去掉 temperature、stream=false（该端点不支持流式）',
  );
});

test('an answer that arrives whole instead of as a stream is accepted', async () => {
  await useProvider();
  provider.behave({ reply: '{"choices":[{"message":{"content":"整段"}}]}' });
  expect(await ask()).toEqual([
    { name: 'delta', data: '整段' },
    { name: 'done', data: '' },
  ]);
});

test('each failure has its own sentence', async () => {
  const sentence = async () => {
    const [last] = (await ask()).slice(-1);
    expect(last?.name).toBe('error');
    return last?.data;
  };
  await page.evaluate(() => desk.aiConfig.save({ version: 1, providers: [] }));
  expect(await sentence()).toContain('还没有添加任何提供方');
  // Keys are kept by provider id, so the one stored for acme does not serve this entry.
  await useProvider({ id: 'other', name: 'Other' });
  expect(await sentence()).toContain('厂商「Other」未配置 API Key');
  await useProvider();
  const refusals: [number, string][] = [
    [401, '「Acme」API Key 无效或无权限（HTTP 401）'],
    [404, '「Acme」返回 404：模型 star-large 不存在或未开通'],
    [429, '「Acme」请求过于频繁或额度不足（HTTP 429）'],
  ];
  for (const [status, start] of refusals) {
    provider.behave({ status, reply: '{"error":{"message":"no"}}' });
    expect(await sentence()).toContain(start);
    // A single request shows that these refusals are not retried, unlike the refused parameters in
    // the test above.
    expect(provider.received).toHaveLength(1);
  }
  // A web page in place of JSON is put down to the address, even when its status is 200.
  for (const status of [200, 405]) {
    provider.behave({ status, reply: '<html>Welcome</html>', contentType: 'text/html' });
    expect(await sentence()).toContain('检查「API 地址」');
    expect(await probe()).toMatchObject({ error: expect.stringContaining('「API 地址」') });
  }
  provider.behave({ reply: '{"error":{"message":"quota used up"}}' });
  expect(await probe()).toEqual({ ok: false, error: 'quota used up' });
  provider.behave({ breaksAfter: 3 });
  expect(await sentence()).toContain('无法连接「Acme」');
  // The sentence is compared as a whole, so it must quote this address exactly as configured.
  await useProvider({ baseUrl: 'http://localhost:1/v1' });
  expect(await sentence()).toBe(
    '无法连接「Acme」（http://localhost:1/v1）：请检查网络/代理，或确认厂商服务状态后重试。',
  );
});

test('conversations are also summarised by the provider of the user', async () => {
  await useProvider();
  const { messages } = QUESTION;
  expect(await page.evaluate((list) => desk.ai.compact({ messages: list }), messages)).toEqual({
    ok: true,
    text: ANSWER.text.join(''),
  });
  expect(provider.received[0]?.body).toMatchObject({ temperature: 0.2, messages });
});

test('the key is stored nowhere in plain text, and a provider that is added again finds it', async () => {
  await useProvider();
  // Logging has to be on before the chats, or the log would hold nothing in which the key could
  // turn up.
  await page.evaluate(() => desk.log.setEnabled(true));
  await ask();
  // Some providers quote the key when they refuse it, in the response or within a stream.
  const error = JSON.stringify({ error: { message: `Token ${KEY} has no quota` } });
  for (const behaviour of [{ status: 400, reply: error }, { reply: error }]) {
    provider.behave(behaviour);
    expect((await ask()).at(-1)?.data).toContain('Token ****** has no quota');
    expect(await probe()).toEqual({ ok: false, error: 'Token ****** has no quota' });
  }
  // Others send the refusal as an ordinary answer.
  const content = `Token ${KEY} has no quota`;
  // Here the key arrives as answer text, so the masking must cover delta events as well as errors.
  provider.behave({ reply: JSON.stringify({ choices: [{ message: { content } }] }) });
  expect((await ask())[0]?.data).toBe('Token ****** has no quota');
  expect(await page.evaluate(() => desk.log.exportInfo())).not.toContain(KEY);
  // Removes the provider but not its key, which loadKey must still find after the restart.
  await page.evaluate(() => desk.aiConfig.save({ version: 1, providers: [] }));
  // The files are read after the application has ended, when it can no longer write to them.
  expect(await app.quit()).toBe(0);
  // latin1 turns each byte into one character, so the binary database can be searched for the key
  // like a text.
  for (const name of [
    'tarnel.db',
    ...readdirSync(path.join(app.userData, 'logs')).map((f) => `logs/${f}`),
  ])
    expect(readFileSync(path.join(app.userData, name), 'latin1')).not.toContain(KEY);

  await restart();
  expect(await page.evaluate(() => desk.byok.loadKey('acme'))).toBe(KEY);
});

test('without protected storage no key is accepted', async () => {
  const bare = await startForTest({ env: { VONDREL_TEST_KEY: '' } });
  // Not awaited here, so that the rejection reaches the expectation that follows.
  const refused = (await bare.page()).evaluate(() => desk.byok.saveKey('acme', 'sk'));
  await expect(refused).rejects.toThrow(/系统加密不可用（.+），无法安全保存 API Key/);
  await bare.quit();
});
