import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { AiStreamEvent, RelayRequest } from '@vondrel/bridge';
import { service as declared } from '@vondrel/bridge';
import { expect, test, vi } from 'vitest';
import { signIn } from '../harness';
import { app, page, service, startForFile } from '../harness/forFile';

startForFile({ online: true });

const QUESTION: RelayRequest = {
  scene: 'study_interpret',
  messages: [{ role: 'user', content: '今年事业如何？\n换工作好吗？' }],
};

/** Asks, and collects all events until the answer ends. */
const ask = (group: 'ai' | 'fortune', request: object) =>
  page.evaluate(
    async ([name, params]) => {
      const events: AiStreamEvent[] = [];
      const ended = new Promise<void>((resolve) => {
        const off = desk[name].onEvent((event) => {
          events.push(event);
          if (event.name !== 'done' && event.name !== 'error') return;
          off();
          resolve();
        });
      });
      const { id } =
        name === 'ai'
          ? await desk.ai.chat(params as never)
          : await desk.fortune.chart(params as never);
      await ended;
      return { id, events };
    },
    [group, request] as const,
  );

const textOf = (events: AiStreamEvent[]) =>
  events
    .filter(({ name }) => name === 'delta')
    .map(({ data }) => data)
    .join('');

test('signed out, a question is refused in a sentence and not sent', async () => {
  const arrive = vi.fn();
  service.behave({ only: declared.ai.chat, first: arrive });
  const { id, events } = await ask('ai', QUESTION);
  expect(events).toEqual([
    {
      id,
      name: 'error',
      data: '未登录：研习对话需要登录后使用（请点击左下角菜单底部账号入口登录）。',
    },
  ]);
  expect(arrive).not.toHaveBeenCalled();
  service.behave({});
  const reading = await ask('fortune', { fortuneType: 'ZIWEI', content: '' });
  expect(reading).toMatchObject({ id: 1, events: [{ id: 1, name: 'error' }] });
});

test('signed in, an answer and a report stream at the same time', async () => {
  await signIn(page, service);
  const facts = { caseName: '甲木', bazi: { rizhu: '甲', pillars: [], wuxingCount: { 木: 3 } } };
  const [chat, reading] = await Promise.all([
    ask('ai', { ...QUESTION, context: { chartFacts: facts } }),
    ask('fortune', { fortuneType: 'BAZI', content: '', question: '', chartFacts: facts }),
  ]);
  const names = chat.events.map(({ name }) => name);
  expect([...new Set(names)]).toEqual(['record_no', 'disclaimer', 'delta', 'done']);
  expect(names.length).toBeGreaterThan(20);
  expect(new Set(chat.events.map(({ id }) => id))).toEqual(new Set([chat.id]));
  const text = textOf(chat.events);
  expect(text).toContain('今年事业如何？ 换工作好吗？');
  expect(text).toContain('\n| 日主 | 甲 |\n');
  expect(text).toMatch(/\n```chart\n\{.*\}\n```\n/);
  expect(textOf(reading.events)).toContain('## 甲木');
  expect(reading.events.at(-1)?.name).toBe('done');
});

test('after a cancel no more events arrive', async () => {
  await signIn(page, service);
  service.behave({ only: declared.ai.chat, pauseMs: 100 });
  const cancelled = await page.evaluate(async (request) => {
    const { id } = await new Promise<AiStreamEvent>((resolve) => {
      desk.ai.onEvent((event) => event.name === 'delta' && resolve(event));
      void desk.ai.chat(request);
    });
    await desk.ai.cancel(id);
    return id;
  }, QUESTION);
  service.behave({});
  // Without the cancel, the rest of that answer would arrive together with this one.
  const { id, events } = await ask('ai', QUESTION);
  expect(id).not.toBe(cancelled);
  expect(new Set(events.map((event) => event.id))).toEqual(new Set([id]));
});

test('the service summarises a conversation', async () => {
  const content = `你是研习会话的上下文整理助手。请压缩。\n\n【历史对话】\n用户：命宫无主星怎么看？\n\n助手：借对宫星曜来看。`;
  const summary = await page.evaluate(
    (text) => desk.ai.compact({ messages: [{ role: 'user', content: text }] }),
    content,
  );
  expect(summary).toEqual({
    ok: true,
    text: '- 用户问：命宫无主星怎么看？\n- 已答：借对宫星曜来看。',
  });
});

test('skills of the user are downloaded once, and again when checking for updates', async () => {
  const synced = await page.evaluate(() => desk.materials.sync());
  expect(synced.skills).not.toHaveLength(0);
  expect(synced.skills.every(({ ready }) => ready)).toBe(true);
  const [skill] = synced.skills;
  const main = path.join(app.userData, 'skills', skill!.assetId, 'SKILL.md');
  expect(readFileSync(main, 'utf8')).toContain('## ');
  writeFileSync(main, 'spoiled');
  await page.evaluate(() => desk.materials.sync());
  expect(readFileSync(main, 'utf8')).toBe('spoiled');
  await page.evaluate(async () => {
    // The application tells open pages about new downloads.
    const heard = new Promise((resolve) => desk.materials.onFetched(resolve));
    await desk.materials.checkUpdates();
    await heard;
  });
  expect(readFileSync(main, 'utf8')).toContain('## ');
  expect(await page.evaluate(() => desk.materials.list())).toContainEqual(
    expect.objectContaining({ assetId: skill!.assetId, kind: 'skill', ready: true }),
  );
  service.behave({ only: declared.ai.ownedAssets, refusal: '服务维护中' });
  await expect(page.evaluate(() => desk.materials.sync())).rejects.toThrow('服务维护中');
  service.behave({});
});

test('a refusal and a broken connection are each explained in a sentence', async () => {
  const lastOf = async () => (await ask('ai', QUESTION)).events.at(-1);
  service.behave({ only: declared.ai.chat, refusal: '今日提问次数已用完' });
  expect(await lastOf()).toMatchObject({ name: 'error', data: '今日提问次数已用完' });
  service.behave({ only: declared.ai.chat, breaks: true });
  expect(await lastOf()).toMatchObject({
    name: 'error',
    data: '官方 AI 服务网络异常，请稍后重试（开发/联调环境请确认后端服务已启动）。',
  });
  service.behave({});
});
