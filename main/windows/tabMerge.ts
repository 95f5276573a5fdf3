import type { FloatMergePayload, MergedTab, OkResult, TabbarRect } from '@vondrel/bridge';
import type { ShellWindow } from '@vondrel/shell';
import { push } from './push';

type Listener = (from: ShellWindow, to: ShellWindow) => void;
const listeners = new Set<Listener>();

/** Calls `listener` when a tab was moved. The window that it came from closes with its last tab. */
export const onTabMerged = (listener: Listener) => void listeners.add(listener);

/** Moves a tab from a floating window back to the tab bar of the main window. */
export function createTabMerge(getMainWindow: () => ShellWindow | undefined) {
  /** In the main window's viewport; null while the window shows a page without tabs. */
  let tabbar: TabbarRect | null = null;
  let hovering = false;
  let missing = '';
  let lastStep: Promise<unknown> = Promise.resolve();

  /**
   * The position of a window is known only after a request, so the steps of a drag run in order.
   */
  function inOrder<T>(step: () => Promise<T>): Promise<T> {
    const result = lastStep.then(step);
    lastStep = result.catch(() => undefined);
    return result;
  }

  /** Only x: the tab bar needs no more to find the place between two tabs. */
  async function toMainViewportX(screenX: number): Promise<number | null> {
    const main = getMainWindow();
    return main ? screenX - (await main.contentOrigin()).x : null;
  }

  function bringToFront(main: ShellWindow): void {
    if (main.isMinimized()) main.restore();
    main.focus();
  }

  function reportTabRect(rect: TabbarRect | null): void {
    const text = rect
      ? `${Math.round(rect.x)},${Math.round(rect.y)} ${Math.round(rect.width)}x${Math.round(rect.height)}`
      : 'null';
    console.log(`[float] reportTabRect ${text}`);
    tabbar = rect;
    if (!rect) hovering = false;
  }

  /** In screen coordinates. */
  async function getMainTabRect(): Promise<TabbarRect | null> {
    const main = getMainWindow();
    const found = missing;
    missing = main ? (tabbar ? '' : '无标签栏') : '无主窗口';
    // Floating windows ask all the time; the log needs only what has changed.
    if (missing && missing !== found) console.log(`[float] getMainTabRect → null ${missing}`);
    if (!main || !tabbar) return null;
    const rect = tabbar;
    const origin = await main.contentOrigin();
    return { ...rect, x: rect.x + origin.x, y: rect.y + origin.y };
  }

  function mergeHover(screenX: number | null): Promise<void> {
    return inOrder(async () => {
      const main = getMainWindow();
      if (!main) return;
      if (screenX === null) {
        if (hovering) console.log('[float] mergeHover 离开');
        hovering = false;
        push(main, 'window.onMergeHover', null);
        return;
      }
      const entering = !hovering;
      hovering = true;
      if (entering) bringToFront(main);
      const viewportX = await toMainViewportX(screenX);
      if (entering) console.log(`[float] mergeHover 进入 ${screenX} → viewportX ${viewportX}`);
      push(main, 'window.onMergeHover', viewportX);
    });
  }

  function mergeTab(payload: FloatMergePayload, from?: ShellWindow): Promise<OkResult> {
    return inOrder(async () => {
      const { screenX, tab, panType, group, qimenTab } = payload;
      console.log(`[float] mergeTab ${screenX} ${group ?? 'chart'}`);
      const viewportX = await toMainViewportX(screenX);
      const main = getMainWindow();
      if (!main) return { ok: false, error: '主窗口不存在' };
      // Without a tab bar the tab would be lost, because the floating window is about to drop it.
      if (!tabbar) return { ok: false, error: '主窗口没有标签栏' };
      hovering = false;
      const merged: MergedTab = { tab, panType, viewportX };
      if (group) merged.group = group;
      if (qimenTab) merged.qimenTab = qimenTab;
      push(main, 'window.onMergeTab', merged);
      if (from) for (const listener of listeners) listener(from, main);
      bringToFront(main);
      return { ok: true };
    });
  }

  return { reportTabRect, getMainTabRect, mergeHover, mergeTab };
}
