/*
 * Checks how positions are converted between the main window's page and the screen, and what
 * happens when the window or its tab bar is missing. The lookup passed in returns nothing once the
 * fake window is destroyed.
 */
import { expect, test, vi } from 'vitest';
import { fakeWindows } from './fakeWindows';
import { createTabMerge } from './tabMerge';

// The page of a fake window begins at 200, 100 on the screen.
function open() {
  vi.spyOn(console, 'log').mockReturnValue();
  const main = fakeWindows().create({ width: 1460, height: 905, title: 'Vondrel' });
  return { main, tabs: createTabMerge(() => (main.destroyed ? undefined : main)) };
}

test('the place of the tab bar is given in screen coordinates', async () => {
  const { main, tabs } = open();
  expect(await tabs.getMainTabRect()).toBeNull();
  tabs.reportTabRect({ x: 60, y: 8, width: 900, height: 36 });
  // The origin of the page is added: 60 + 200 = 260 and 8 + 100 = 108.
  expect(await tabs.getMainTabRect()).toEqual({ x: 260, y: 108, width: 900, height: 36 });
  main.finishClosing();
  expect(await tabs.getMainTabRect()).toBeNull();
});

test('a hover is reported in order and brings the main window up once', async () => {
  const { main, tabs } = open();
  // No call waits for the one before, yet the `null` that ends the hover must arrive last. After
  // it, the next hover focuses the window again.
  await Promise.all([tabs.mergeHover(500), tabs.mergeHover(510.5), tabs.mergeHover(null)]);
  expect(main.pushed.map(([, x]) => x)).toEqual([300, 310.5, null]);
  expect(main.calls).toEqual(['focus']);
  await tabs.mergeHover(520);
  expect(main.calls).toEqual(['focus', 'focus']);
});

test('a dropped tab reaches the main window, or is refused if there is no tab bar', async () => {
  const { main, tabs } = open();
  const dropped = { tab: { id: 'q1' }, screenX: 250, group: 'qimen' as const };
  expect(await tabs.mergeTab(dropped)).toEqual({ ok: false, error: '主窗口没有标签栏' });
  expect(main.pushed).toEqual([]);
  tabs.reportTabRect({ x: 60, y: 8, width: 900, height: 36 });
  expect(await tabs.mergeTab(dropped)).toEqual({ ok: true });
  // The screen position loses the origin of the page: 250 - 200 = 50.
  expect(main.pushed).toEqual([
    ['window.onMergeTab', { tab: { id: 'q1' }, panType: undefined, viewportX: 50, group: 'qimen' }],
  ]);
  main.finishClosing();
  expect(await tabs.mergeTab(dropped)).toEqual({ ok: false, error: '主窗口不存在' });
});
