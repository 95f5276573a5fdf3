import { mkdirSync } from 'node:fs';
import { operations } from '@vondrel/bridge';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { tempStore } from '../db/tempStore';
import { requestAs } from './requestAs';
import { persistLocal, readLocal, refreshUserInfoAsync } from './localUser';

const USER = { uid: '1', phone: '', nickname: '云', avatarUrl: '', token: 'first' };
const REFUSED = { code: 401, msg: '登录已过期' };

let store: ReturnType<typeof tempStore>;
/** The tokens of the requests that were sent. */
let sent: (string | null)[];
let reply: (token: string | null, url: string) => Response | Promise<Response>;

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  vi.stubEnv('VDL_API_ENV', 'local');
  for (const level of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockReturnValue();
  sent = [];
  vi.stubGlobal('fetch', async (url: string, { headers }: RequestInit) => {
    const token = new Headers(headers).get('X-Login-Token');
    sent.push(token);
    return reply(token, url);
  });
  persistLocal(USER);
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  store.remove();
});

const markRead = (token: string) => requestAs(operations.message.markRead, { id: 7 }, { token });

test('a login that another request has renewed counts, even if its answer comes last', async () => {
  let answerFirst = (_reply: Response) => {};
  reply = (token, url) => {
    if (sent.length === 1) return new Promise((resolve) => (answerFirst = resolve));
    const loginStatus = token === 'second';
    const isRefresh = url.endsWith('queryUserInfo');
    return Response.json(
      loginStatus || isRefresh ? { code: 200, data: { loginStatus, userInfo: {} } } : REFUSED,
    );
  };
  const all = [markRead('first'), markRead('first'), refreshUserInfoAsync(USER)];
  // The refusal is logged when it has been read.
  await vi.waitFor(() => expect(console.error).toHaveBeenCalled());
  answerFirst(Response.json({ code: 200 }, { headers: { 'X-Login-Token': 'second' } }));
  await Promise.all(all);
  expect(sent).toEqual(['first', 'first', 'first', 'second', 'second']);
  expect(readLocal()).toEqual({ ...USER, token: 'second' });
});

test.each([
  ['if the login has ended', () => {}],
  ['for the next user', () => persistLocal({ ...USER, uid: '2', token: 'other' })],
])('a refused request is not sent again %s', async (_when, meanwhile) => {
  reply = () => {
    meanwhile();
    return Response.json(REFUSED);
  };
  await expect(markRead('first')).rejects.toThrow('登录已过期');
  expect(sent).toEqual(['first']);
});
