import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { API_BASES, errMsg, operations } from '@vondrel/bridge';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { tempStore } from '../db/tempStore';
import { requestAs } from './requestAs';
import { forAccount } from './account';
import { cloudFetch } from './cloudFetch';
import { isNeedLoginError } from './envelope';
import { withLoginCode } from './failureCode';
import { clearLocal, persistLocal, readLocal, refreshUserInfoAsync } from './localUser';
import { request } from './request';
import { writeStoredTokens } from './tokens';

const PAGE = { page: 1, pageSize: 20 };
const USER = { uid: '1', phone: '', nickname: '云', avatarUrl: '', token: 'login' };

let store: ReturnType<typeof tempStore>;
let asked: { url: string; init: RequestInit }[];
let reply: (init: RequestInit) => Response | Promise<Response>;
const json = (body: unknown, headers?: HeadersInit) => Response.json(body, { headers });

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  vi.stubEnv('VDL_API_ENV', 'local');
  for (const level of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockReturnValue();
  asked = [];
  reply = () => json({ code: 200, data: {} });
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    asked.push({ url, init });
    return reply(init);
  });
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  vi.useRealTimers();
  store.remove();
});

test('the input of a request goes into its path, query or body', async () => {
  const { community, exam, message, profile } = operations;
  const sent = async (work: Promise<unknown>) => {
    await work.catch(() => {});
    const { url, init } = asked.at(-1)!;
    return `${init.method} ${url.replace('http://127.0.0.1:8081', '')} ${(init.body as string | undefined) ?? '-'}`;
  };
  const researchers = community.researchers.shape!('');
  expect(await sent(request(community.researchers, ...researchers))).toBe(
    'GET /study/consultation/researchers?page=1&pageSize=20 -',
  );
  expect(await sent(request(message.markRead, { id: 7 }))).toBe(
    'POST /user/notification/read/7 {}',
  );
  expect(await sent(request(community.deleteDraft, { consultNo: 'a/b' }))).toBe(
    'DELETE /study/consultation/a%2Fb -',
  );
  expect(await sent(request(profile.sendSettlementVcode, undefined))).toBe(
    'POST /researcher/settlement/send-vcode -',
  );
  expect(await sent(request(exam.submit, ...exam.submit.shape!('s1', { q_1: 'A,C' })))).toBe(
    'POST /exam/submit {"sessionNo":"s1","answers":"{\\"q_1\\":\\"A,C\\"}"}',
  );
});

test.each([
  [{ code: 'SUCCESS', data: [1] }, [1]],
  [{ code: '200' }, undefined],
  [{ code: 200, data: '' }, undefined],
  [{ code: 500, msg: '余额不足' }, '余额不足'],
  [{ code: 500, msg: '' }, '接口错误（code=500）'],
  [{ code: 401, msg: '凭证无效' }, '凭证无效'],
])('the envelope %o', async (envelope, expected) => {
  reply = () => json(envelope);
  const answer = await requestAs(operations.exam.history, PAGE).catch((error: Error) => {
    expect(error).toMatchObject({ code: envelope.code });
    expect(isNeedLoginError(error)).toBe(envelope.code === 401);
    return error.message;
  });
  expect(answer).toEqual(expected);
});

const UNREADABLE = '在线服务返回的数据有误，请稍后重试';
const GATEWAY = '在线服务暂时不可用（HTTP 502），请稍后重试';
const refused = (status: number, body: string) => async () => new Response(body, { status });

test.each([
  [refused(502, '<html>Bad Gateway'), GATEWAY, 'unanswered'],
  [refused(502, '{"message":"Bad Gateway"}'), GATEWAY, 'unanswered'],
  [refused(502, '{"code":502,"msg":"Bad Gateway"}'), GATEWAY, 'unanswered'],
  [refused(429, '{"code":429,"msg":"Too Many Requests"}'), '操作太频繁，请稍后重试', undefined],
  [refused(504, '{"code":504,"msg":"登录服务超时"}'), '登录服务超时', 'unanswered'],
  [refused(500, '{"code":500,"msg":"余额不足"}'), '余额不足', undefined],
  [() => Promise.reject(new TypeError('fetch failed')), 'fetch failed', 'unanswered'],
  [refused(200, '<html>Welcome to this network'), UNREADABLE, 'unanswered'],
  [refused(200, '{"code":200,"data":null}'), UNREADABLE, 'unanswered'],
  [refused(200, '{"code":500,"msg":"余额不足"}'), '余额不足', undefined],
  [refused(200, '{"code":502,"msg":"Bad Gateway"}'), GATEWAY, 'unanswered'],
  [refused(200, '{"code":1007,"msg":"No such coupon"}'), 'No such coupon', undefined],
  [refused(200, '{"code":401,"msg":"凭证无效"}'), '凭证无效', 'login'],
  [refused(400, '{"code":1,"msg":"登录已过期"}'), '登录已过期', 'login'],
])('%#: a failure says whether the service has answered, and with what', async (...row) => {
  const [answer, message, failureCode] = row;
  reply = answer;
  const failure: unknown = await request(operations.pay.balance, undefined).catch(withLoginCode);
  expect(failure).toMatchObject({ message, ...(failureCode && { failureCode }) });
  if (!failureCode) expect(failure).not.toHaveProperty('failureCode');
});

test.each([
  ['需要初级以上研习者才能回复', undefined],
  ['登录已过期', 'login'],
  ['请重新登陆', 'login'],
  ['令牌已失效', 'login'],
  ['会话已过期', 'login'],
  ['Forbidden', 'login'],
  ['', 'login'],
])('with the code 403 and the reason "%s", a signed-in user is asked for: %s', async (...row) => {
  const [msg, failureCode] = row;
  reply = () => json({ code: 403, msg });
  const refusal = () => request(operations.pay.balance, undefined).catch(withLoginCode);
  expect(await refusal()).toHaveProperty('failureCode', 'login');
  persistLocal(USER);
  const { failureCode: told } = (await refusal()) as { failureCode?: string };
  expect(told).toBe(failureCode);
});

test('a reply that takes too long is aborted', async () => {
  vi.useFakeTimers();
  reply = ({ signal }) =>
    new Response(
      new ReadableStream({
        start: (body) => signal!.addEventListener('abort', () => body.error(signal!.reason)),
      }),
    );
  const late = requestAs(operations.pay.balance, undefined, { timeoutMs: 50 });
  const ended = expect(late).rejects.toMatchObject({ name: 'AbortError' });
  await vi.advanceTimersByTimeAsync(50);
  await ended;
});

test('a connection that breaks during the reply is reported as a network failure', async () => {
  const broken = new ReadableStream({ start: (body) => body.error(new TypeError('terminated')) });
  reply = () => new Response(broken);
  const failure = await request(operations.pay.balance, undefined).catch(errMsg);
  expect(failure).toBe('网络异常，请检查网络后重试');
});

test('only the service gets the login', async () => {
  writeStoredTokens({ login: 'login', refresh: 'long' });
  const cookieTo = async (url: string) => {
    await cloudFetch(url);
    return new Headers(asked.at(-1)!.init.headers).get('Cookie');
  };
  expect(await cookieTo('http://127.0.0.1:8081/x')).toBe('vd-l-t=login; vd-r-t=long');
  expect(await cookieTo('http://127.0.0.1:8081@other.example/x')).toBeNull();
});

test('a redirect to another host does not take the login along', async () => {
  writeStoredTokens({ login: 'login', refresh: 'long' });
  reply = () =>
    asked.length === 1
      ? new Response(null, { status: 307, headers: { Location: 'https://other.example/x' } })
      : json({});
  await cloudFetch('http://127.0.0.1:8081/x', {
    method: 'POST',
    body: '{}',
    headers: { 'X-Login-Token': 'login', client: 'PC' },
  });
  const [, { url, init } = { url: '', init: {} }] = asked;
  expect([url, init.method, [...new Headers(init.headers).keys()]]).toEqual([
    'https://other.example/x',
    'POST',
    ['client'],
  ]);
});

test('a field that is null counts as missing, and the log shows no account data', async () => {
  const data = { alipayAccount: 'a@b.example', realName: '张三', isVerified: null, rows: [null] };
  reply = () => json({ code: 200, data });
  const { isVerified: _unknown, ...known } = data;
  expect(await request(operations.profile.alipayInfo, undefined)).toEqual(known);
  expect(vi.mocked(console.info).mock.calls.flat().join()).not.toMatch(/a@b|张三/);
});

test.each([
  ['2', '账号已更换，没有发送'],
  ['1', ''],
  // A page may not know the id of its account yet.
  ['', ''],
])('an action of the account %j, while 1 is signed in', async (uid, refusal) => {
  persistLocal(USER);
  const read = () => request(operations.pay.creditSummary, undefined);
  const failure = await forAccount(uid, read).then(() => '', errMsg);
  expect(failure).toBe(refusal);
  expect(asked.some(({ url }) => url.includes('/credit/summary'))).toBe(refusal === '');
});

test('a user whom the service names by two ids stays the same one', async () => {
  reply = () => json({ code: 200, data: { loginStatus: true, userInfo: { userId: 'B' } } });
  const readAs = (uid: string) =>
    forAccount(uid, () => request(operations.pay.creditSummary, undefined));
  // The last run ended before the second id was known.
  persistLocal({ ...USER, uid: 'other' });
  writeFileSync(path.join(store.userData, 'vd-l-u-local'), '{"uid":"A"}');
  const user = readLocal()!;
  await refreshUserInfoAsync(user);
  await readAs('A');
  clearLocal();
  persistLocal(user);
  await readAs('B');
});

test.skipIf(API_BASES.beta)('without an address nothing is sent', async () => {
  vi.stubEnv('VDL_API_ENV', 'beta');
  await expect(request(operations.pay.balance, undefined)).rejects.toThrow('尚未接入在线服务');
  expect(asked).toEqual([]);
});

test('a late reply neither signs a user in again nor renames the next one', async () => {
  persistLocal(USER);
  let answer = (_reply: Response) => {};
  reply = () => new Promise((resolve) => (answer = resolve));
  const refresh = refreshUserInfoAsync(USER);
  clearLocal();
  persistLocal({ ...USER, uid: '2', nickname: '水', token: 'second' });
  const info = { loginStatus: true, userInfo: { userId: 1, nickName: '云' } };
  answer(json({ code: 200, data: info }, { 'X-Login-Token': 'renewed' }));
  await refresh;
  expect(readLocal()).toMatchObject({ uid: '2', nickname: '水', token: 'second' });
});

test('a refresh signs the user out if the service has ended the login, but not if it fails', async () => {
  persistLocal(USER);
  reply = () => Promise.reject(new TypeError('fetch failed'));
  await refreshUserInfoAsync(USER);
  expect(readLocal()).toEqual(USER);
  reply = () => json({ code: 200, data: { loginStatus: false } });
  await refreshUserInfoAsync(USER);
  expect(readLocal()).toBeUndefined();
});
