import type { Shell, ShellWindow } from '@vondrel/shell';
import { PRODUCT_NAME } from '../lib/product';
import { openPageWindow, tellLoadFailure } from './pageWindow';

/** At this size the chart board has its full scale. */
export const MAIN_WINDOW_SIZE = { width: 1460, height: 905 };

/** `giveUp` is called instead of a message to the user if the first page fails before its start. */
export function createWindow(
  shell: Pick<Shell, 'windows' | 'dialogs'>,
  giveUp?: (title: string, text: string) => void,
): ShellWindow {
  const { window, loaded } = openPageWindow(
    shell,
    { ...MAIN_WINDOW_SIZE, minWidth: 1024, minHeight: 700, title: PRODUCT_NAME },
    'index',
  );
  tellLoadFailure(shell, window, giveUp);
  loaded.catch((error: unknown) => console.error('[main] loadFile 失败', error));
  return window;
}
