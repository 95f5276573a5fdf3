/*
 * Checks the life of floating windows against fake ones, with the test in the role of the page.
 * `createFloatWindow` runs without a pause up to its wait for the page, so `newest()` is the new
 * window as soon as the call returns. Its promise then stays open until the test takes the payload
 * or makes the start fail.
 */
import type { FloatPayload } from '@vondrel/bridge';
import { expect, test, vi } from 'vitest';
import { fakeWindows } from './fakeWindows';
import { createFloats } from './floats';

const TAB: FloatPayload = { type: 'chart', uid: 'u_1', title: '张三', tab: { id: 't1' } };
const STUDY: FloatPayload = { type: 'study', uid: 'u_1', title: '张三', person: {} };

/**
 * The hidden window comes first in the list, so the search for the main window has to skip it and
 * can't just take the first entry.
 */
function open() {
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  const { shell, all, create } = fakeWindows();
  create({ width: 1, height: 1, title: '导出', visible: false });
  const main = create({ width: 1460, height: 905, title: 'Vondrel' });
  return { floats: createFloats(shell), main, all, newest: () => all.at(-1)! };
}

test('opening succeeds when the page has taken its payload, which it gets only once', async () => {
  const { floats, newest } = open();
  let answer: unknown;
  const asked = floats
    .createFloatWindow({ floatId: 'chart-tab-1', payload: TAB })
    .then((a) => (answer = a));
  await Promise.resolve();
  expect(newest().page).toBe('float-window?floatId=chart-tab-1');
  expect(answer).toBeUndefined();
  // Taking the payload also reports the start, and this is what lets `asked` resolve.
  expect(floats.takePayload(newest())).toEqual(TAB);
  await asked;
  expect(answer).toEqual({ ok: true });
  expect(floats.takePayload(newest())).toBeUndefined();
});

test('a window that is open already gets the focus; only a tab is refused', async () => {
  const { floats, all, newest } = open();
  const asked = floats.createFloatWindow({ floatId: 'a', payload: STUDY });
  // Without this the first call would wait for the page until its time limit of 20 seconds.
  floats.takePayload(newest());
  await asked;
  const count = all.length;
  expect(await floats.createFloatWindow({ floatId: 'a', payload: STUDY })).toEqual({ ok: true });
  expect(await floats.createFloatWindow({ floatId: 'a', payload: TAB })).toMatchObject({
    ok: false,
  });
  // Both repeated calls focus the window. The payloads differ only in `tab`, which decides the
  // answer: the caller of a refused tab has to keep it.
  expect(newest().calls).toEqual(['focus', 'focus']);
  expect(all).toHaveLength(count);
});

test('a tab whose window is closing gets a new one', async () => {
  const { floats, main, newest } = open();
  const first = floats.createFloatWindow({ floatId: 'a', payload: TAB });
  const old = newest();
  floats.takePayload(old);
  await first;
  expect(floats.closeFloat('a')).toEqual({ ok: true });
  // The fake `close` ends nothing, so the id is still taken and this call waits for the `closed`
  // promise of the old window.
  const again = floats.createFloatWindow({ floatId: 'a', payload: TAB });
  old.finishClosing();
  // The new window is created some promise steps after the old one has closed, not within
  // `finishClosing`.
  await vi.waitFor(() => expect(newest()).not.toBe(old));
  floats.takePayload(newest());
  expect(await again).toEqual({ ok: true });
  expect(main.pushed).toEqual([['window.onFloatClosed', 'a']]);
  newest().finishClosing();
  expect(floats.closeFloat('a')).toEqual({ ok: false, error: 'not found' });
});

test.each([
  [
    'cannot be loaded',
    (window: ReturnType<typeof open>['main']) => window.failLoad(new Error('x')),
  ],
  [
    'fails before it has started',
    (window: ReturnType<typeof open>['main']) =>
      window.reportLoadFailure({ code: -1001, description: 'x', url: '' }),
  ],
  ['is closed first', (window: ReturnType<typeof open>['main']) => window.finishClosing()],
])('the caller keeps its tab when the page %s', async (_what, fail) => {
  // The first two cases end in the same error about loading, the third in one about closing. In
  // those two the window is still there and `createFloats` destroys it, so that the tab isn't
  // shown twice.
  const { floats, newest } = open();
  const asked = floats.createFloatWindow({ floatId: 'a', payload: TAB });
  fail(newest());
  expect(await asked).toMatchObject({ ok: false, error: expect.stringMatching(/^独立窗口/) });
  expect(newest().destroyed).toBe(true);
});

test('a changed setting is sent to the other floating windows, but not to the main window', async () => {
  const { floats, main, all } = open();
  // No page takes a payload here, so these promises stay pending. The windows are registered
  // before that wait and get settings already.
  void floats.createFloatWindow({ floatId: 'a' });
  void floats.createFloatWindow({ floatId: 'b' });
  const [hidden, , a, b] = all;
  const change = { key: 'app.skin', value: '墨', more: 1 };
  // Four windows exist, but two are not floating and `a` is the sender, which leaves 1. The extra
  // field `more` is not passed on.
  expect(floats.broadcastSettingToFloats(change, a)).toBe(1);
  expect(b?.pushed).toEqual([['window.onSettingChanged', { key: 'app.skin', value: '墨' }]]);
  expect([...(a?.pushed ?? []), ...main.pushed, ...(hidden?.pushed ?? [])]).toEqual([]);
  expect(floats.getMainWindow()).toBe(main);
  main.finishClosing();
  // The hidden window and both floating ones are still open, yet none of them may pass for the
  // main window.
  expect(floats.getMainWindow()).toBeUndefined();
});
