import type { Shell, ShellWindow, WindowOptions } from '@vondrel/shell';
import { windowColor } from './windowColor';

/** Opens a window with one of our own pages and shows it as soon as the page is ready. */
export function openPageWindow(
  { windows, dialogs }: Pick<Shell, 'windows' | 'dialogs'>,
  options: WindowOptions,
  page: string,
  query?: Record<string, string>,
): { window: ShellWindow; loaded: Promise<void> } {
  const window = windows.create({ backgroundColor: windowColor(), ...options });
  window.onReadyToShow(() => window.show());
  window.onOutsideAddress((url) => {
    dialogs
      .openOutside(url)
      .catch((error: unknown) => console.error('[main] 无法打开外部链接', error));
  });
  return { window, loaded: window.loadPage(page, query) };
}

/**
 * Tells the user if the page of a window can't be loaded. Until the page has started, `giveUp` is
 * called instead, if there is one.
 */
export function tellLoadFailure(
  { dialogs }: Pick<Shell, 'dialogs'>,
  window: ShellWindow,
  giveUp?: (title: string, text: string) => void,
): void {
  let tell = giveUp;
  window.onStarted(() => (tell = undefined));
  const stopWatching = window.onLoadFailed(({ code, description, url, isTold }) => {
    console.error('[main] 渲染层加载失败', code, description, url);
    if (isTold && !tell) return;
    // The browser tries again by itself, and one message is enough.
    stopWatching();
    const text = [
      `界面资源加载失败（${code} ${description}）。`,
      url,
      '请重新启动应用；若仍失败，请重新安装或联系支持。',
    ].join('\n\n');
    (tell ?? showOnce(dialogs))('Vondrel · 界面加载失败', text);
  });
}

/** Several windows may share a process of the browser. If it ends, one box is enough for all. */
let isTelling = false;

const showOnce =
  (dialogs: Shell['dialogs']) =>
  (title: string, text: string): void => {
    if (isTelling) return;
    isTelling = true;
    dialogs
      .showErrorBox(title, text)
      .catch((error: unknown) => console.error('[main] 加载失败提示无法显示', error))
      .finally(() => (isTelling = false));
  };
