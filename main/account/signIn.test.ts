/*
 * Checks which of two overlapping sign-ins ends up as the stored user. A stubbed `fetch` puts the
 * resolver of each request into `answers`, so a test can answer in the order it chooses. The store
 * is new for each test, but the counters in `signIn.ts` live on between them, so the order of
 * turns matters and not their values.
 */
import { mkdirSync } from 'node:fs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { tempStore } from '../db/tempStore';
import { readLocal } from '../online/localUser';
import { login } from './signIn';

let store: ReturnType<typeof tempStore>;
beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  vi.stubEnv('VDL_API_ENV', 'local');
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  store.remove();
});

test.each([
  ['in the same order', [0, 1]],
  ['in another order', [1, 0]],
])('of two sign-ins that are answered %s, the later one counts', async (_, order) => {
  const answers: ((reply: Response) => void)[] = [];
  vi.stubGlobal('fetch', () => new Promise((resolve) => answers.push(resolve)));
  const both = [1, 2].map((id) => login(`1380000000${id}`, '123456', 'v').catch(() => undefined));
  for (const turn of order) {
    const userInfo = { userId: turn + 1, nickName: `用户${turn + 1}` };
    const loginToken = `token${turn + 1}`;
    answers[turn]!(
      Response.json(
        { code: 200, data: { loginToken, userInfo } },
        { headers: { 'X-Login-Token': loginToken } },
      ),
    );
    // The user must be stored before the next answer goes out. With [1, 0] the first login then
    // finds a higher `latest` and throws, which the `catch` above turns into undefined.
    await both[turn];
  }
  expect(readLocal()).toMatchObject({ uid: '2', token: 'token2' });
});

test('a sign-in that fails later does not undo an earlier one', async () => {
  const answers: ((reply: Response) => void)[] = [];
  vi.stubGlobal('fetch', () => new Promise((resolve) => answers.push(resolve)));
  const [first, second] = ['13800000001', '13800000002'].map((phone) => login(phone, '1', 'v'));
  // A failed reply ends `login` before it sets `latest`, so the first sign-in isn't outdated when
  // its answer comes.
  answers[1]!(Response.json({ code: 500, msg: '验证码错误' }));
  await expect(second).rejects.toThrow('验证码错误');
  answers[0]!(Response.json({ code: 200, data: { loginToken: 't', userInfo: { userId: 1 } } }));
  expect(await first).toMatchObject({ uid: '1', token: 't' });
});
