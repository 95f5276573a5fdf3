/*
 * Keeps the open windows and routes the work that depends on which of them are open, hidden or
 * focused. `create` gives each window the shared host, through which it asks for its page and
 * reports focus changes. Closing leads back to `#remove`, which drops the window and then signals
 * when the last hidden or the last shown one has gone.
 */
import type { ShellWindow, ShellWindows, WindowOptions } from './api';
import type { Page } from './browser/page';
import type { WebView } from './browser/webView';
import { Listeners } from './listeners';
import { PageWindow } from './window';
import type { WindowHost } from './window';

export interface WebViews {
  /** The browser that the user sees. */
  seen(): Promise<WebView>;
  /** A headless browser. Without a display it is the same as `seen`. */
  unseen(): Promise<WebView>;
  /** Called when the last hidden window is closed. */
  releaseUnseen(): void;
}

export class WindowList implements ShellWindows {
  readonly allClosed = new Listeners<void>();
  readonly #windows: PageWindow[] = [];
  readonly #host: WindowHost;
  #focused: ShellWindow | undefined;
  #lastId = 0;

  constructor(
    private readonly webViews: WebViews,
    host: Pick<WindowHost, 'content' | 'messages' | 'preload'>,
  ) {
    this.#host = {
      ...host,
      openPage: async (options) => {
        // Only an explicit `false` picks the unseen browser; with `visible` left out, the page
        // opens in the seen one.
        const webView = await (options.visible === false ? webViews.unseen() : webViews.seen());
        return webView.openPage(options);
      },
      onFocus: (window, focused) => {
        // If B reports focus before A reports losing it, A's late report must not clear B, hence
        // the comparison.
        if (focused) this.#focused = window;
        else if (this.#focused === window) this.#focused = undefined;
      },
    };
  }

  create(options: WindowOptions): ShellWindow {
    const window = new PageWindow(++this.#lastId, options, this.#host);
    this.#windows.push(window);
    window.onClosed(() => this.#remove(window));
    return window;
  }

  list(): ShellWindow[] {
    return [...this.#windows];
  }

  focused(): ShellWindow | undefined {
    return this.#focused;
  }

  /** A visible page, preferably the one with the focus. */
  async anyPage(): Promise<Page | undefined> {
    const shown = this.#windows.filter((window) => !window.hidden);
    return (shown.find((window) => window === this.#focused) ?? shown[0])?.openedPage();
  }

  blockedWhile<T>(window: ShellWindow | undefined, box: () => Promise<T>): Promise<T> {
    // An undefined window, or one no longer in the list, has nothing to block, so `box` then
    // simply runs.
    const owner = this.#windows.find((open) => open === window);
    return owner ? owner.blockedWhile(box) : box();
  }

  closeAll(): Promise<unknown> {
    return Promise.all(this.#windows.map((window) => window.close()));
  }

  #remove(window: PageWindow): void {
    // The window must leave the list first, or the checks below would still count it.
    this.#windows.splice(this.#windows.indexOf(window), 1);
    if (this.#focused === window) this.#focused = undefined;
    if (window.hidden) {
      // Hidden windows don't hold back `allClosed`, and closing one never emits it.
      if (!this.#windows.some((open) => open.hidden)) this.webViews.releaseUnseen();
    } else if (!this.#windows.some((open) => !open.hidden)) this.allClosed.emit();
  }
}
