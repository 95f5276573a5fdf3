/*
 * Plays several starts of the application one after the other on the same folder, so that each one
 * reads what the one before has written. Real time never has to pass, because quitting writes at
 * once what would otherwise wait for a timer.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { FloatPayload, TornTabs } from '@vondrel/bridge';
import type { Shell } from '@vondrel/shell';
import { expect, test } from 'vitest';
import { fakeWindows } from './fakeWindows';
import { createLeftTabs } from './leftTabs';

const TORN: TornTabs = { tabs: [{ id: 't1' }], qimenTabs: [], liuyaoTabs: [] };

test('tabs of floating windows are kept until a main window has them, even if a start is interrupted', () => {
  const userData = mkdtempSync(join(tmpdir(), 'vondrel-tabs-'));
  const { shell, create } = fakeWindows();
  const window = create({ width: 1, height: 1, title: '张三' });
  const start = () => {
    let quit = () => {};
    const app = { paths: { userData }, onQuit: (end: () => void) => (quit = end) };
    const leftTabs = createLeftTabs({ ...shell, app } as unknown as Shell, () => undefined);
    return { ...leftTabs, quit: () => quit() };
  };

  const torn = start();
  torn.keepHanded(window, { tab: { id: 't1' } } as FloatPayload);
  // The page that replaces a crashed one gets its latest tabs.
  const cast = { id: 'c1', chart: {} };
  // The window was opened with `t1`, but the cast is now its only tab, so `asTheyStand` has to
  // return the cast.
  torn.keep(window, { tabs: [], qimenTabs: [], liuyaoTabs: [cast] });
  const opened: FloatPayload = { type: 'chart', group: 'liuyao', uid: 'l1', title: '六爻' };
  expect(torn.asTheyStand(window, opened)).toMatchObject({ ...opened, liuyaoTabs: [cast] });
  torn.keep(window, TORN);
  torn.quit();
  const brokenOff = start();
  expect(brokenOff.get()).toEqual([TORN]);
  // This start ends before any main window has taken the tabs, so they must be written again.
  brokenOff.quit();
  const next = start();
  expect(next.get()).toEqual([TORN]);
  // Adopted tabs leave the list at once but the file only later. Quitting before that must not
  // bring them back.
  next.adopted(1);
  expect(next.get()).toEqual([]);
  next.quit();
  const last = start();
  expect(last.get()).toEqual([]);
  last.keep(window, TORN);
  // Closing the window moves its tabs to those left over, marked with `isClosed`.
  window.finishClosing();
  expect(last.get()).toEqual([{ ...TORN, isClosed: true }]);
  rmSync(userData, { recursive: true });
});
