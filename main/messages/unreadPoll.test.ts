import { mkdirSync } from 'node:fs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { tempStore } from '../db/tempStore';
import { fakeWindows } from '../windows/fakeWindows';
import { createUnreadPoll } from './unreadPoll';

let store: ReturnType<typeof tempStore>;

beforeEach(() => {
  store = tempStore();
  mkdirSync(store.userData);
  vi.stubEnv('VDL_API_ENV', 'local');
  vi.useFakeTimers();
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  vi.useRealTimers();
  store.remove();
});

test('every window is told when the number of unread messages changes, until polling stops', async () => {
  let reply = async (): Promise<Response> => Response.json({ code: 200, data: {} });
  vi.stubGlobal('fetch', () => reply());
  const { shell, create } = fakeWindows();
  const windows = [
    create({ width: 1, height: 1, title: '' }),
    create({ width: 1, height: 1, title: '' }),
  ];
  const heard = () => windows.map(({ pushed }) => pushed.splice(0).map(([, payload]) => payload));
  const poll = createUnreadPoll(shell.windows);

  poll.startUnreadPolling();
  poll.startUnreadPolling();
  await vi.advanceTimersByTimeAsync(1);
  expect(heard()).toEqual([[{ count: 0 }], [{ count: 0 }]]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(heard()).toEqual([[], []]);
  reply = () => Promise.reject(new TypeError('fetch failed'));
  await vi.advanceTimersByTimeAsync(60_000);
  reply = async () => Response.json({ code: 200, data: { totalUnread: 4 } });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(heard()).toEqual([[{ count: 4 }], [{ count: 4 }]]);

  let answer = (_reply: Response) => {};
  reply = () => new Promise((resolve) => (answer = resolve));
  await vi.advanceTimersByTimeAsync(60_000);
  poll.stopUnreadPolling();
  answer(Response.json({ code: 200, data: { totalUnread: 9 } }));
  await vi.advanceTimersByTimeAsync(120_000);
  expect(heard()).toEqual([[], []]);
});
