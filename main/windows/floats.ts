import type { FloatOptions, FloatPayload, FloatSettingChange, OkResult } from '@vondrel/bridge';
import type { Shell, ShellWindow } from '@vondrel/shell';
import { messageOf } from '../lib/failures';
import { openPageWindow, tellLoadFailure } from './pageWindow';
import { push } from './push';

/** If a page hasn't asked for its payload by then, opening the window has failed. */
const PAGE_START_MS = 20_000;

interface Float {
  window: ShellWindow;
  payload: FloatPayload | undefined;
  /** Asked to close, though it may still be on the screen. */
  closing: boolean;
  closed: Promise<void>;
  /** Called when the page takes its payload. */
  reportStarted: () => void;
}

export type Floats = ReturnType<typeof createFloats>;

/** Manages the floating windows by their ids: torn-out tabs and the charts of study cases. */
export function createFloats(shell: Pick<Shell, 'windows' | 'dialogs'>) {
  const floats = new Map<string, Float>();

  const floatOf = (window: ShellWindow) =>
    [...floats.values()].find((float) => float.window === window);

  /** Looked up each time, because the main window may have been closed and opened again. */
  function getMainWindow(): ShellWindow | undefined {
    return shell.windows
      .list()
      .find((window) => !window.destroyed && !window.hidden && !floatOf(window));
  }

  /**
   * Resolves when the new page has its payload; only then may the caller close its own copy of the
   * tab. If a window with this id is open already, it gets the focus and a tab is refused.
   */
  async function createFloatWindow(options: FloatOptions): Promise<OkResult> {
    const { floatId, payload } = options;
    console.log(`[float] create ${floatId}`);
    for (let open = floats.get(floatId); open; open = floats.get(floatId)) {
      if (!open.closing) {
        open.window.focus();
        return payload?.tab ? { ok: false, error: '该标签已在独立窗口中打开' } : { ok: true };
      }
      await open.closed;
    }
    try {
      await openFloat(options);
      return { ok: true };
    } catch (error) {
      console.error(`[float] create FAIL ${floatId}`, error);
      return { ok: false, error: messageOf(error) };
    }
  }

  async function openFloat(options: FloatOptions): Promise<void> {
    const { floatId, width = 480, height = 640, x, y, title = '命盘', payload } = options;
    const { window, loaded } = openPageWindow(
      shell,
      { width, height, minWidth: 320, minHeight: 400, x, y, title },
      'float-window',
      { floatId },
    );
    const closed = new Promise<void>((resolve) => {
      window.onClosed(() => {
        console.log(`[float] closed ${floatId}`);
        floats.delete(floatId);
        const main = getMainWindow();
        if (main) push(main, 'window.onFloatClosed', floatId);
        resolve();
      });
    });
    let timer: NodeJS.Timeout | undefined;
    let stopWatching = () => {};
    const started = new Promise<void>((resolve, reject) => {
      const fail = (error: unknown) => {
        console.error('[float] 浮窗加载失败（渲染产物缺失？）', error);
        reject(new Error('独立窗口加载失败'));
      };
      floats.set(floatId, { window, payload, closing: false, closed, reportStarted: resolve });
      timer = setTimeout(() => reject(new Error('独立窗口没有响应')), PAGE_START_MS);
      void closed.then(() => reject(new Error('独立窗口已关闭')));
      loaded.catch(fail);
      stopWatching = window.onLoadFailed(({ description }) => fail(description));
    });
    try {
      await started;
      tellLoadFailure(shell, window);
    } catch (error) {
      // The caller keeps the tab, so this page must not show it, too.
      window.destroy();
      throw error;
    } finally {
      clearTimeout(timer);
      stopWatching();
    }
  }

  function closeFloat(floatId: string): OkResult {
    const float = floats.get(floatId);
    if (!float) return { ok: false, error: 'not found' };
    float.closing = true;
    float.window
      .close()
      .catch((error: unknown) => console.error(`[float] close FAIL ${floatId}`, error));
    return { ok: true };
  }

  /** Puts the payload back for the page that is loaded after a crash. */
  function giveBack(window: ShellWindow, payload: FloatPayload | undefined): void {
    const float = floatOf(window);
    if (float) float.payload = payload;
  }

  /** Returns what the window was opened with, once for each page. */
  function takePayload(window: ShellWindow): FloatPayload | undefined {
    const float = floatOf(window);
    if (!float) return undefined;
    const { payload } = float;
    float.payload = undefined;
    float.reportStarted();
    return payload;
  }

  /** Sends a changed setting to all floating windows except the sender; returns their number. */
  function broadcastSettingToFloats(change: FloatSettingChange, sender?: ShellWindow): number {
    const { key, value } = change;
    const others = [...floats.values()].filter(
      ({ window }) => window !== sender && !window.destroyed,
    );
    for (const { window } of others) push(window, 'window.onSettingChanged', { key, value });
    if (others.length > 0) {
      console.log(`[float] broadcastSetting ${key} → ${others.length} 个浮窗`);
    }
    return others.length;
  }

  return {
    getMainWindow,
    createFloatWindow,
    closeFloat,
    takePayload,
    giveBack,
    broadcastSettingToFloats,
  };
}
