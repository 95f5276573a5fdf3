import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const USER = { uid: '1', phone: '', nickname: '云', avatarUrl: '', token: 'login' };
const SECONDS_30 = 30_000;

interface Upload {
  deviceId: string;
  events: { eventId: string; eventName: string; params: object; eventTime: string }[];
}

let store: ReturnType<typeof import('../db/tempStore').tempStore>;
let uploads: Upload[];
let answer: () => Response;
let tracking: typeof import('./track');
let users: typeof import('../online/localUser');

/** Loads the modules anew for each test, so that no events are left from the one before. */
beforeEach(async () => {
  vi.useFakeTimers();
  vi.stubEnv('VDL_API_ENV', 'local');
  uploads = [];
  answer = () => Response.json({ code: 200 });
  vi.stubGlobal('fetch', async (_url: string, init: RequestInit) => {
    uploads.push(JSON.parse(init.body as string) as Upload);
    return answer();
  });
  vi.resetModules();
  store = (await import('../db/tempStore')).tempStore();
  mkdirSync(store.userData);
  tracking = await import('./track');
  users = await import('../online/localUser');
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  store.remove();
});

const count = (from: number, to: number) => {
  for (let n = from; n <= to; n++) tracking.track(`e${n}`, { n });
};
const names = () => uploads.map(({ events }) => events.map(({ eventName }) => eventName));
const run = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => `e${from + index}`);

test('ten events go out in one upload, fewer after half a minute', async () => {
  vi.setSystemTime(new Date(2026, 1, 14, 9, 30, 5));
  writeFileSync(join(store.userData, 'vd-dev'), ` ${'a'.repeat(80)}\n`);
  users.persistLocal(USER);
  tracking.track('x'.repeat(65));
  count(1, 9);
  await vi.advanceTimersByTimeAsync(SECONDS_30 - 1);
  expect(uploads).toEqual([]);
  count(10, 10);
  await vi.advanceTimersByTimeAsync(0);
  expect(names()).toEqual([run(1, 10)]);
  expect(uploads[0]?.deviceId).toBe('a'.repeat(64));
  expect(uploads[0]?.events[0]).toEqual({
    eventId: expect.stringMatching(/^a{12}_\w+_1$/),
    eventName: 'e1',
    params: { n: 1 },
    eventTime: '2026-02-14 09:30:05',
  });
  count(11, 11);
  await vi.advanceTimersByTimeAsync(SECONDS_30);
  expect(names()).toEqual([run(1, 10), ['e11']]);
});

test('while the user is signed out, the newest 100 events are kept', async () => {
  count(1, 120);
  await vi.advanceTimersByTimeAsync(SECONDS_30);
  expect(uploads).toEqual([]);
  users.persistLocal(USER);
  await vi.advanceTimersByTimeAsync(2 * SECONDS_30);
  expect(names()).toEqual([run(21, 70), run(71, 120)]);
});

test('events that the service did not accept are sent again, in order', async () => {
  users.persistLocal(USER);
  answer = () => new Response('', { status: 502 });
  count(1, 12);
  await vi.advanceTimersByTimeAsync(0);
  answer = () => Response.json({ code: 500, msg: '稍后' });
  await vi.advanceTimersByTimeAsync(SECONDS_30);
  answer = () => Response.json({ code: 'SUCCESS' });
  await vi.advanceTimersByTimeAsync(2 * SECONDS_30);
  expect(names()).toEqual([run(1, 10), run(1, 12), run(1, 12)]);
  expect(uploads[0]?.deviceId).toBe(readFileSync(join(store.userData, 'vd-dev'), 'utf8'));
  expect(uploads[0]?.deviceId).toMatch(/^[0-9a-f]{24}$/);
});
