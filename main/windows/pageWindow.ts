import type { Shell, ShellWindow, WindowOptions } from '@vondrel/shell';

/** A window for the user with one of our own pages, shown as soon as the page can be seen. */
export function openPageWindow(
  { windows, dialogs }: Pick<Shell, 'windows' | 'dialogs'>,
  options: WindowOptions,
  page: string,
  query?: Record<string, string>,
): { window: ShellWindow; loaded: Promise<void> } {
  const window = windows.create({ backgroundColor: '#F5F6FA', ...options });
  window.onReadyToShow(() => window.show());
  window.onOutsideAddress((url) => {
    dialogs
      .openOutside(url)
      .catch((error: unknown) => console.error('[main] 无法打开外部链接', error));
  });
  return { window, loaded: window.loadPage(page, query) };
}
