import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { FloatPayload, TornTabs } from '@vondrel/bridge';
import type { Shell, ShellWindow } from '@vondrel/shell';
import { writeWhole } from '../lib/writeWhole';
import { push } from './push';

const FILE = 'float-tabs.json';
const WRITE_MS = 200;
/** Longer than the windows take to close when the application ends. */
const ENDING_MS = 3000;
/** After this time the main window's session, which now has these tabs, is on the disk. */
const ADOPTED_MS = 1000;

/**
 * Remembers the tabs in floating windows. Those that are open when the application ends, even if it
 * is killed, go to the main window of the next start. If the user closes a window before that, the
 * main window opens those that are not saved.
 */
export function createLeftTabs(
  { app, windows }: Pick<Shell, 'app' | 'windows'>,
  getMainWindow: () => ShellWindow | undefined,
) {
  const file = join(app.paths.userData, FILE);
  const standing = new Map<ShellWindow, TornTabs>();
  let left = read(file);
  const adoptedTabs = new WeakSet<TornTabs>();
  let timer: NodeJS.Timeout | undefined;

  function write(): void {
    clearTimeout(timer);
    timer = undefined;
    try {
      writeWhole(file, JSON.stringify([...left, ...standing.values()]));
    } catch (error) {
      console.error('[float] 独立窗口的标签未能记下：', error);
    }
  }
  const writeSoon = () => (timer ??= setTimeout(write, WRITE_MS));
  app.onQuit(() => {
    if (!timer && left.length === 0) return;
    left = get();
    write();
  });

  function giveBack(window: ShellWindow): void {
    const tabs = standing.get(window);
    if (!tabs) return;
    left.push({ ...tabs, isClosed: true });
    writeSoon();
    // If there is none, or its page is just being loaded, the next page asks for them.
    const main = getMainWindow();
    if (main) push(main, 'window.onTabsLeft', null);
  }

  function forget(window: ShellWindow): void {
    if (windows.list().every((other) => other.hidden)) return;
    standing.delete(window);
    writeSoon();
  }

  function keep(window: ShellWindow, tabs: TornTabs): void {
    if (!standing.has(window)) {
      window.onClosed(() => {
        giveBack(window);
        setTimeout(() => forget(window), ENDING_MS).unref();
      });
    }
    standing.set(window, tabs);
    writeSoon();
  }

  /**
   * Remembers the tab of a new window at once. The old window drops it as soon as the new one has
   * it, but the new page reports its tabs only after it is drawn.
   */
  function keepHanded(window: ShellWindow, payload: FloatPayload | undefined): void {
    if (!payload?.tab || standing.has(window)) return;
    const { group, tab } = payload;
    keep(window, {
      tabs: group ? [] : [tab],
      qimenTabs: group === 'qimen' ? [tab] : [],
      liuyaoTabs: group === 'liuyao' ? [tab] : [],
    });
    write();
  }

  /** What a window was opened with, but with its current tabs. */
  function asTheyStand(window: ShellWindow, payload: FloatPayload): FloatPayload {
    const now = standing.get(window);
    if (!now) return payload;
    const { tabs, qimenTabs, liuyaoTabs } = now;
    const [tab = payload.tab] = [...tabs, ...qimenTabs, ...liuyaoTabs];
    // `panType` is left out, because the tab itself has the style that was shown last.
    const { panType: _first, ...others } = payload;
    return { ...others, tab, qimenTabs: [...qimenTabs], liuyaoTabs: [...liuyaoTabs] };
  }

  /** Tabs without a window. They stay available until a main window reports that it has them. */
  const get = (): TornTabs[] => left.filter((tabs) => !adoptedTabs.has(tabs));

  function adopted(count: number): void {
    const taken = get().slice(0, count);
    if (taken.length === 0) return;
    for (const tabs of taken) adoptedTabs.add(tabs);
    setTimeout(() => {
      left = left.filter((tabs) => !taken.includes(tabs));
      writeSoon();
    }, ADOPTED_MS).unref();
  }

  return { keep, keepHanded, asTheyStand, get, adopted };
}

function read(file: string): TornTabs[] {
  try {
    const stored: unknown = JSON.parse(readFileSync(file, 'utf8'));
    return Array.isArray(stored) ? (stored as TornTabs[]) : [];
  } catch {
    return [];
  }
}
