/*
 * Drives the running desktop application and checks its floating windows: opening them, merging a
 * dragged tab into the main window, passing links on and ending with the last window. Tests create
 * floats through `openFloat`, call the `desk` bridge inside a page, and read back the events that
 * `listen` collects there. They share one application and leave floats open behind them, so their
 * order matters: the last test opens no float of its own and works with those still there.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import type { FloatPayload } from '@vondrel/bridge';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { app, page as main, startForFile } from '../harness/forFile';

startForFile();

/** Opens a floating window from the main one, as a tab bar does. */
function openFloat(floatId: string, payload: FloatPayload): Promise<Page> {
  // The request is made inside the callback, so `newWindow` can pair it with the window that
  // opens. A refusal fails at the assertion there and shows the answer.
  return app.newWindow(async () => {
    const answer = await main.evaluate((options) => desk.window.createFloat(options), {
      floatId,
      title: `命盘 · ${payload.title}`,
      payload,
    });
    expect(answer).toEqual({ ok: true });
  });
}

/** Notes every event of this kind that reaches the page; read them with `heard`. */
function listen(
  page: Page,
  event: 'onMergeHover' | 'onMergeTab' | 'onFloatClosed' | 'onSettingChanged',
) {
  // This function runs in the browser and cannot see `event`, which is therefore handed in as an
  // argument. The list is kept on the page's `window` under the event's name, so one page can
  // collect several kinds side by side.
  return page.evaluate((name) => {
    const heard: unknown[] = [];
    Object.assign(window, { [`heard-${name}`]: heard });
    desk.window[name]((payload: unknown) => heard.push(payload));
  }, event);
}
/**
 * Gives a copy of the list as it is now, so an event that may still be on its way has to be polled
 * for. Without an earlier `listen` for the same event the result is undefined.
 */
const heard = (page: Page, event: string) =>
  page.evaluate((name) => (window as unknown as Record<string, unknown[]>)[`heard-${name}`], event);

const TAB: FloatPayload = { type: 'chart', uid: 'u_1', title: '张三', tab: { id: 't1' } };
const STUDY: FloatPayload = { type: 'study', uid: 'u_2', title: '李四' };

test('a floating window opens once, gets its payload once and hears changed settings', async () => {
  const float = await openFloat('chart-tab-1', TAB);
  expect(float.url()).toMatch(/float-window\.html\?floatId=chart-tab-1$/);
  // The float has already taken its payload while loading, so asking again succeeds but brings no
  // payload.
  expect(await float.evaluate(() => desk.window.getFloatPayload())).toEqual({ ok: true });
  expect(
    await main.evaluate(
      (payload) => desk.window.createFloat({ floatId: 'chart-tab-1', payload }),
      TAB,
    ),
  ).toMatchObject({ ok: false });

  await listen(float, 'onSettingChanged');
  await listen(main, 'onSettingChanged');
  await main.evaluate(() => desk.window.broadcastSetting({ key: 'app.test', value: '1' }));
  await expect
    .poll(() => heard(float, 'onSettingChanged'))
    .toEqual([{ key: 'app.test', value: '1' }]);
  // The sender must not hear its own change. This is checked after the float has its event, when
  // the broadcast has certainly gone out.
  expect(await heard(main, 'onSettingChanged')).toEqual([]);
});

test('the main window hears where a tab is dragged over it, and receives the tab', async () => {
  const float = await openFloat('chart-tab-2', TAB);
  await listen(main, 'onMergeHover');
  await listen(main, 'onMergeTab');
  await listen(main, 'onFloatClosed');
  await main.evaluate(() => {
    window.addEventListener('mousemove', ({ screenX, screenY }) =>
      Object.assign(window, { pointer: { screenX, screenY } }),
    );
    desk.window.reportTabRect({ x: 60, y: 8, width: 900, height: 36 });
  });
  // The pointer goes to the corner of the reported rectangle, and the listener notes where that is
  // on the screen. The test thus needs no knowledge of the window's position or frame.
  await main.mouse.move(60, 8);
  const { screenX, screenY } = await main.evaluate(
    () => (window as unknown as { pointer: { screenX: number; screenY: number } }).pointer,
  );
  expect(await float.evaluate(() => desk.window.getMainTabRect())).toEqual({
    ok: true,
    rect: { x: screenX, y: screenY, width: 900, height: 36 },
  });
  const merged = await float.evaluate((x) => {
    // Floats speak in screen positions and the main window hears viewport positions. `screenX`
    // lies at viewport 60, so the hover arrives as 60 and `x + 40` arrives as 100; null is passed
    // on as null.
    desk.window.mergeHover(x);
    desk.window.mergeHover(null);
    return desk.window.mergeTab({ tab: { id: 't2' }, panType: 'sanhe', screenX: x + 40 });
  }, screenX);
  expect(merged).toEqual({ ok: true });
  expect(await heard(main, 'onMergeHover')).toEqual([60, null]);
  expect(await heard(main, 'onMergeTab')).toEqual([
    { tab: { id: 't2' }, panType: 'sanhe', viewportX: 100 },
  ]);

  // The tab gets a new window while its old one is still closing.
  await main.evaluate(() => void desk.window.closeFloat('chart-tab-2'));
  const again = await openFloat('chart-tab-2', TAB);
  expect(again.isClosed()).toBe(false);
  expect(await heard(main, 'onFloatClosed')).toEqual(['chart-tab-2']);
});

test('links to other sites are passed on, and never load in the application', async () => {
  const float = await openFloat('study-case-1', STUDY);
  for (const page of [main, float]) {
    // Earlier steps leave their entries in these lists, so each round compares with the counts at
    // its own start.
    const { length } = app.boxes.asked;
    const windows = app.pages().length;
    const url = page.url();
    await page.evaluate(() => {
      window.open('https://outside.example/new');
      location.href = 'https://outside.example/away';
    });
    const opened = () => app.boxes.asked.slice(length).flatMap(({ args }) => args);
    await expect.poll(opened).toHaveLength(2);
    expect(opened()).toEqual(
      expect.arrayContaining(['https://outside.example/new', 'https://outside.example/away']),
    );
    // A file address is neither opened nor passed on: the counts below allow for just the two
    // links above. The bridge call that follows gives the attempt time to show an effect.
    await page.evaluate(() => void window.open('file:///etc/passwd'));
    expect(await page.evaluate(() => desk.app.isPackaged())).toBe(false);
    expect([page.url(), app.pages().length, app.boxes.asked.length]).toEqual([
      url,
      windows,
      length + 2,
    ]);
  }
});

test('the application ends with its last window; a second start reopens the main one', async () => {
  const floats = app.pages().filter((page) => page !== main);
  // One float is kept alive while the main window closes, which leaves `mergeTab` without a
  // target.
  const last = floats.pop()!;
  for (const page of [main, ...floats]) await page.close();
  expect(await last.evaluate(() => desk.window.mergeTab({ tab: {}, screenX: 0 }))).toEqual({
    ok: false,
    error: '主窗口不存在',
  });

  // The second process shares the user data folder, so it hands over to the running application
  // and exits with 0. The main window then stands beside the remaining float, two pages in all.
  const second = spawn(process.execPath, ['dist/main/index.js'], {
    env: { ...process.env, VONDREL_USER_DATA: app.userData },
  });
  expect(await once(second, 'exit')).toEqual([0, null]);
  const reopened = await app.page('index');
  expect(app.pages()).toHaveLength(2);
  await reopened.close();

  await last.close();
  expect(await app.exited).toEqual({ code: 0, signal: null });
});
