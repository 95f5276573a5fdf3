/*
 * Drives one browser page as a window of the application. The constructor starts opening the page
 * and `#setUp` prepares it; commands wait for that through `#opening`, while `push` and
 * `isMinimized` look at `#opened` and don't wait. Browser events come in through `#watch` and the
 * page script's notices through `#take`, and from there reach the listeners, the host or the
 * frame. `#load` ties a navigation to these events. A hidden window has no `Frame`, so its size is
 * emulated.
 */
import type {
  LoadFailure,
  PdfOptions,
  Rect,
  ShellImage,
  ShellWindow,
  Unsubscribe,
  WindowOptions,
} from './api';
import type { Page } from './browser/page';
import { PAGES_ORIGIN } from './content';
import type { Content } from './content';
import { Frame } from './frame';
import { guardRequests } from './gate';
import { Listeners } from './listeners';
import type { Messages, Wire } from './messages';
import type { Notice } from './page/facts';
import { capture, printToPdf } from './picture';

export interface WindowHost {
  openPage(options: WindowOptions): Promise<Page>;
  /**
   * The script that runs first in each of our pages. It needs facts that are known once the browser
   * has started.
   */
  preload: () => string;
  content: Content;
  messages: Messages;
  onFocus(window: ShellWindow, focused: boolean): void;
}

interface Opened {
  page: Page;
  /**
   * Undefined for a hidden window.
   */
  frame: Frame | undefined;
  wire: Wire;
  /**
   * The first load waits for this: the page may move to a new process, which would miss the preload
   * script.
   */
  prepared: Promise<unknown>;
}

type Milestone = 'DOMContentLoaded' | 'load';

/** A page that crashes again within this time is not reloaded, because it would crash for ever. */
const CRASHES_APART_MS = 60_000;

export class PageWindow implements ShellWindow {
  readonly hidden: boolean;
  #destroyed = false;
  #opened: Opened | undefined;
  readonly #opening: Promise<Opened>;
  readonly #readyToShow = new Listeners<void>();
  readonly #started = new Listeners<void>();
  readonly #loadFailed = new Listeners<LoadFailure>();
  readonly #outsideAddress = new Listeners<string>();
  readonly #closed = new Listeners<void>();
  /**
   * Lifecycle events of the main frame, on which `#load` waits.
   */
  readonly #milestones = new Listeners<{ loaderId: string; name: string }>();
  #document: { remove: () => void } | undefined;
  /**
   * Set by a finished load or a `started` notice, and not reset by a later navigation.
   * `#takeCrash` reloads only a page that has got this far.
   */
  #isLoaded = false;
  /**
   * Unlike `#isLoaded`, this goes back to false when `guardRequests` calls `onDocument`.
   */
  #isStarted = false;
  #crashedAt = -Infinity;
  /** The page has crashed twice within a short time and was not reloaded. */
  #isDead = false;

  constructor(
    readonly id: number,
    private readonly options: WindowOptions,
    private readonly host: WindowHost,
  ) {
    this.hidden = options.visible === false;
    this.#opening = host.openPage(options).then((page) => this.#setUp(page));
    // A window that can't be opened counts as closed. Callers that await `#opening` themselves
    // still get the error.
    this.#opening.catch(() => this.#markClosed());
  }

  get destroyed(): boolean {
    return this.#destroyed;
  }

  async loadPage(name: string, query?: Record<string, string>): Promise<void> {
    const search = query ? `?${new URLSearchParams(query).toString()}` : '';
    await this.#load(`${PAGES_ORIGIN}/${name}.html${search}`, 'DOMContentLoaded');
  }

  async loadHtml(html: string): Promise<void> {
    // The previous document goes first, so at most one document of this window is registered in
    // `content`.
    this.#document?.remove();
    const document = this.host.content.addDocument(html);
    this.#document = document;
    await this.#load(document.url, 'load');
  }

  onReadyToShow = (listener: () => void): Unsubscribe => this.#readyToShow.add(listener);
  onStarted = (listener: () => void): Unsubscribe => this.#started.add(listener);
  onLoadFailed = (listener: (failure: LoadFailure) => void) => this.#loadFailed.add(listener);
  onOutsideAddress = (listener: (url: string) => void) => this.#outsideAddress.add(listener);
  onClosed = (listener: () => void): Unsubscribe => this.#closed.add(listener);

  show(): void {
    this.focus();
  }

  focus(): void {
    if (this.hidden) return;
    this.host.onFocus(this, true);
    this.#do(({ page }) => page.send('Page.bringToFront'));
    // The user starts the application again, as the message about the crash says.
    if (this.#isDead) this.#do(({ page }) => page.send('Page.reload'));
    this.#isDead = false;
  }

  restore(): void {
    this.#do(({ frame }) => frame?.restore());
  }

  isMinimized(): boolean {
    // Answers at once, so it is false until the page is set up, and for hidden windows.
    return this.#opened?.frame?.minimized ?? false;
  }

  setSize(width: number, height: number): void {
    this.#do(({ page, frame }) =>
      frame ? frame.setSize(width, height) : setUnseenSize(page, width, height),
    );
  }

  async setContentSize(width: number, height: number): Promise<void> {
    const { page, frame } = await this.#opening;
    await (frame ? frame.setContentSize(width, height) : setUnseenSize(page, width, height));
  }

  setPosition(x: number, y: number): void {
    this.#do(({ frame }) => frame?.setPosition(x, y));
  }

  async contentOrigin(): Promise<{ x: number; y: number }> {
    const { frame } = await this.#opening;
    return frame ? frame.contentOrigin() : { x: 0, y: 0 };
  }

  async close(): Promise<void> {
    if (this.#destroyed) return;
    // Subscribes before the command is sent, so that the close event can't be missed. A failed
    // opening ends this wait too, through `#markClosed`.
    const gone = new Promise<void>((resolve) => this.onClosed(resolve));
    this.#do(({ page }) => page.send('Target.closeTarget', { targetId: page.id }));
    await gone;
  }

  destroy(): void {
    void this.close();
  }

  push(name: string, payload: unknown): void {
    // Dropped, not queued, while the page isn't open yet.
    this.#opened?.wire.push(name, payload);
  }

  async capture(rect?: Rect, density?: number): Promise<ShellImage> {
    // `density` counts image pixels per CSS pixel: 3 on a screen with ratio 2 gives scale 1.5,
    // which the capture multiplies by 2 again. Without it the image has the screen's resolution.
    const scale = density ? density / (await this.evaluate<number>('devicePixelRatio')) : 1;
    return capture((await this.#opening).page, rect, scale);
  }

  async printToPdf(options: PdfOptions): Promise<Uint8Array> {
    return printToPdf((await this.#opening).page, options);
  }

  async evaluate<T>(expression: string): Promise<T> {
    const { page } = await this.#opening;
    const { result, exceptionDetails } = await page.send<{
      result: { value: T; description?: string };
      exceptionDetails?: { text: string };
    }>('Runtime.evaluate', { expression, returnByValue: true, awaitPromise: true });
    // For a thrown Error, `description` holds its message and stack. A thrown string has no
    // description, so the general text is used.
    if (exceptionDetails) throw new Error(result.description ?? exceptionDetails.text);
    return result.value;
  }

  /** The browser page, for other parts of the shell that send commands to it. */
  async openedPage(): Promise<Page> {
    return (await this.#opening).page;
  }

  /** While a native box of this window is open, its page takes no clicks and no keys. */
  async blockedWhile<T>(box: () => Promise<T>): Promise<T> {
    const block = (ignore: boolean) =>
      this.#do(({ page }) => page.send('Input.setIgnoreInputEvents', { ignore }));
    // Both calls go through `#do`, so the block is sent before its release, and the release is
    // sent even if `box` throws.
    block(true);
    try {
      return await box();
    } finally {
      block(false);
    }
  }

  /**
   * Runs as part of `#opening`, so nobody who awaits that sees a page without its listeners. The
   * settings and the preload script are sent before `Runtime.runIfWaitingForDebugger`, which lets
   * a page that is held at its start go on.
   */
  #setUp(page: Page): Opened {
    const { host, options } = this;
    page.onClosed(() => this.#markClosed());
    page.tell('Page.enable');
    page.tell('Page.setLifecycleEventsEnabled', { enabled: true });
    guardRequests(page, host.content, {
      title: options.title,
      onOutsideAddress: (url) => this.#outsideAddress.emit(url),
      onDocument: () => (this.#isStarted = false),
      onMissing: (url) => {
        // Later on, the page itself reports what it can't load.
        if (!this.#isStarted)
          this.#loadFailed.emit({ code: -6, description: 'ERR_FILE_NOT_FOUND', url });
      },
    });
    const wire = host.messages.connect(page, this, (notice) => this.#take(notice));
    this.#watch(page);
    const { backgroundColor } = options;
    if (backgroundColor)
      page.tell('Emulation.setDefaultBackgroundColorOverride', { color: toRgba(backgroundColor) });
    if (options.scripts === false)
      page.tell('Emulation.setScriptExecutionDisabled', { value: true });
    const prepared = page.send('Page.addScriptToEvaluateOnNewDocument', { source: host.preload() });
    // Only avoids an unhandled rejection when no load follows. `#load` awaits `prepared` itself
    // and still fails with the error.
    prepared.catch(() => {});
    page.tell('Runtime.runIfWaitingForDebugger');
    const frame = this.hidden ? undefined : new Frame(page, options);
    if (frame) void frame.place(options).catch(() => {});
    else void setUnseenSize(page, options.width, options.height).catch(() => {});
    return (this.#opened = { page, frame, wire, prepared });
  }

  #watch(page: Page): void {
    page.on<{ frameId: string; loaderId: string; name: string }>('Page.lifecycleEvent', (event) => {
      // Frames inside the page send these events too, and must not end a load of the page itself.
      if (event.frameId === page.id) this.#milestones.emit(event);
    });
    // Reports what `guardLeaving` can't catch in the page, such as a form that asks for a new
    // window.
    page.on<{ url: string }>('Page.windowOpen', ({ url }) => {
      if (url !== 'about:blank') this.#outsideAddress.emit(url);
    });
    page.on('Inspector.targetCrashed', () => this.#takeCrash(page));
  }

  /** Reloads a visible page after a crash, unless it has crashed a short time before. */
  #takeCrash(page: Page): void {
    // Measured from the latest crash: crashes at 0 s and 70 s are both reloaded, but of those at 0
    // s and 50 s only the first. The initial -Infinity lets the first crash pass.
    const isFirst = Date.now() - this.#crashedAt > CRASHES_APART_MS;
    this.#crashedAt = Date.now();
    if (this.#isLoaded && isFirst && !this.hidden) {
      console.error('[shell] 页面意外结束，窗口重新载入');
      page.tell('Page.reload');
      return;
    }
    // `focus` reloads a page in this state. The event below also rejects a load that is under way.
    this.#isDead = true;
    this.#loadFailed.emit({ code: -1000, description: 'PAGE_CRASHED', url: PAGES_ORIGIN });
  }

  #take(notice: Notice): void {
    if (notice.kind === 'outside') this.#outsideAddress.emit(notice.url);
    else if (notice.kind === 'focus') this.host.onFocus(this, notice.focused);
    else if (notice.kind === 'started') {
      this.#isLoaded = true;
      this.#isStarted = true;
      this.#started.emit();
    } else if (notice.kind === 'failed') {
      const { reason, isTold } = notice;
      this.#loadFailed.emit({ code: -1001, description: reason, url: PAGES_ORIGIN, isTold });
    } else this.#do(({ frame }) => frame?.take(notice));
  }

  /**
   * Resolves when the new document reaches `milestone`. It rejects if the window closes, the
   * navigation fails or `#loadFailed` emits anything meanwhile, such as a missing file or a failed
   * script of the page.
   */
  async #load(url: string, milestone: Milestone): Promise<void> {
    const { page, prepared } = await this.#opening;
    await prepared;
    const stops: Unsubscribe[] = [];
    // Events may arrive before the answer that names their loader, so they are collected here and
    // checked again once it is known.
    const reached = new Set<string>();
    try {
      await new Promise<void>((resolve, reject) => {
        // Empty until `Page.navigate` has answered, then for example `A load`. If the user
        // reloads, `init` of loader B turns it into `B load`, so the end of A no longer counts.
        let wanted = '';
        const check = () => reached.has(wanted) && resolve();
        stops.push(
          this.#milestones.add(({ loaderId, name }) => {
            // The user may have reloaded a slow page.
            if (name === 'init' && wanted) wanted = `${loaderId} ${milestone}`;
            reached.add(`${loaderId} ${name}`);
            check();
          }),
          this.onClosed(() => reject(new Error('ERR_ABORTED (-3): the window was closed'))),
          // A crashed page sends no more events, so this load would never end.
          this.onLoadFailed(({ description, code }) =>
            reject(new Error(`${description} (${code}) loading '${url}'`)),
          ),
        );
        page
          .send<{ loaderId: string; errorText?: string }>('Page.navigate', { url })
          .then(({ loaderId, errorText }) => {
            // The browser reports a failed navigation in an ordinary answer, so it has to be
            // turned into a rejection here.
            if (errorText) throw new Error(`${errorText} loading '${url}'`);
            wanted = `${loaderId} ${milestone}`;
            check();
          })
          .catch(reject);
      });
    } finally {
      // Runs after success and failure alike, so no listener of this load outlives it.
      for (const stop of stops) stop();
    }
    // Clears the history, so that no key or mouse button leads back to an earlier page.
    page.tell('Page.resetNavigationHistory');
    this.#isLoaded = true;
    // Emitted after each successful load, not only the first.
    this.#readyToShow.emit();
  }

  /** Runs an action without waiting for it. A failure is logged, unless the window is closed. */
  #do(action: (opened: Opened) => Promise<unknown> | undefined): void {
    // Actions start in the order of the calls, because they all hang on the same promise, but none
    // waits for an earlier one to finish.
    void this.#opening.then(action).catch((error: unknown) => {
      if (!this.#destroyed) console.error('[shell]', error);
    });
  }

  #markClosed(): void {
    // A failed opening and the page's close event both lead here, and listeners must hear of it
    // only once.
    if (this.#destroyed) return;
    this.#destroyed = true;
    this.#document?.remove();
    this.#closed.emit();
  }
}

/**
 * Gives a page without a frame its size. The browser wants whole numbers, and a scale factor of 0
 * leaves the screen's own in force.
 */
function setUnseenSize(page: Page, width: number, height: number): Promise<unknown> {
  return page.send('Emulation.setDeviceMetricsOverride', {
    width: Math.round(width),
    height: Math.round(height),
    deviceScaleFactor: 0,
    mobile: false,
  });
}

/**
 * Expects six hex digits: `#336699` gives r 51, g 102 and b 153, one byte each from the top down.
 */
function toRgba(color: string): { r: number; g: number; b: number } {
  const value = Number.parseInt(color.replace('#', ''), 16);
  return { r: (value >> 16) & 255, g: (value >> 8) & 255, b: value & 255 };
}
