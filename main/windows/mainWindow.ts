import type { LoadFailure, Shell, ShellWindow } from '@vondrel/shell';
import { PRODUCT_NAME } from '../product';
import { openPageWindow } from './pageWindow';

/** At this size the chart board has its full scale. */
export const MAIN_WINDOW_SIZE = { width: 1460, height: 905 };

export function createWindow(shell: Pick<Shell, 'windows' | 'dialogs'>): ShellWindow {
  const { window, loaded } = openPageWindow(
    shell,
    { ...MAIN_WINDOW_SIZE, minWidth: 1024, minHeight: 700, title: PRODUCT_NAME },
    'index',
  );
  const stopWatching = window.onLoadFailed((failure) => {
    // The web engine tries again by itself, and once is enough to be told.
    stopWatching();
    reportLoadFailure(shell.dialogs, failure);
  });
  loaded.catch((error: unknown) => console.error('[main] loadFile 失败', error));
  return window;
}

function reportLoadFailure(dialogs: Shell['dialogs'], failure: LoadFailure): void {
  const { code, description, url } = failure;
  console.error('[main] 渲染层加载失败', code, description, url);
  const text = [
    `界面资源加载失败（${code} ${description}）。`,
    url,
    '请重新启动应用；若仍失败，请重新安装或联系支持。',
  ].join('\n\n');
  dialogs
    .showErrorBox('Vondrel · 界面加载失败', text)
    .catch((error: unknown) => console.error('[main] 加载失败提示无法显示', error));
}
