import { spawn } from 'node:child_process';
import type { ChildProcess } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';
import { Listeners } from '../listeners';
import { unicodeLocale } from '../unicodeLocale';
import { Devtools } from './devtools';
import type { DevtoolsEvent } from './devtools';
import { isTooOld, LOWEST_VERSION } from './lowestVersion';
import { Page } from './page';
import { prepareProfile } from './profile';

export interface WebViewOptions {
  browser: string;
  /** Holds cookies, local storage and caches. Only one browser at a time can use the folder. */
  profileDir: string;
  headless: boolean;
  /** Shown by the first window until it has a page. */
  title: string;
  backgroundColor: string;
  /**
   * The origin of the pages. If it is given, the process for them starts together with the browser.
   */
  origin?: string;
  /** Opens a debugging port on this machine and tells its address. For tests only. */
  onDebuggingPort?: (address: string) => void;
  /** Called for a page that neither the shell nor its pages opened. It is closed afterwards. */
  onForeignPage?: (address: string) => Promise<unknown>;
}

export interface Ending {
  code: number | null;
  signal: NodeJS.Signals | null;
  /** The end of the browser's log, which explains a failed start. */
  lastWords: string;
}

const FLAGS = [
  '--remote-debugging-pipe',
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--disable-extensions',
  '--disable-default-apps',
  '--disable-domain-reliability',
  '--disable-quic',
  '--disable-pinch',
  '--disable-breakpad',
  '--disable-features=Translate,MediaRouter,OptimizationHints,CalculateNativeWinOcclusion',
  '--disable-renderer-backgrounding',
  '--disable-background-timer-throttling',
  '--hide-crash-restore-bubble',
  '--password-store=basic',
  '--use-mock-keychain',
  '--lang=zh-CN',
  '--accept-lang=zh-CN',
];

/**
 * Without these, the browser may restart itself on Windows, and this process could not reach it.
 */
const STAY_FLAGS = ['--do-not-de-elevate', '--edge-skip-compat-layer-relaunch'];

const END_MS = 4000;

/** Its message is for the user. */
export class OldBrowser extends Error {
  override message = `浏览器的版本太旧，无法显示界面：请把 Chrome、Edge 或 Chromium 更新到 ${LOWEST_VERSION} 或更高的版本，然后重新启动应用。`;
}

/** An administrator has forbidden this browser to take commands from other programs. */
export class ForbiddenBrowser extends Error {}

/** The browser prints this and then never answers. */
const FORBIDDEN = 'DevTools remote debugging is disallowed';

interface PageInfo {
  targetId: string;
  /** Missing if no page opened it. */
  openerId?: string;
  url: string;
}

/**
 * Whether neither the shell nor one of our pages opened it. The shell's own pages are blank at
 * first.
 */
const isForeign = ({ openerId, url }: PageInfo) =>
  openerId === undefined && url !== '' && !/^(about|data|blob):/.test(url);

/** One running browser and the pages in it. */
export class WebView {
  readonly #options: WebViewOptions;
  readonly #process: ChildProcess;
  readonly #devtools: Devtools;
  readonly #pages = new Map<string, Page>();
  readonly #ended = new Listeners<Ending>();
  readonly #started: Promise<string>;
  readonly #gone: Promise<void>;
  /** Receives the next new page. While this is not set, new pages are closed. */
  #expected: ((page: Page) => void) | undefined;
  #opening: Promise<unknown>;

  constructor(options: WebViewOptions) {
    this.#options = options;
    this.#isNewProfile = prepareProfile(options.profileDir);
    const { onDebuggingPort } = options;
    this.#process = spawn(
      options.browser,
      [
        ...this.#flags(),
        ...(onDebuggingPort ? ['--remote-debugging-port=0'] : []),
        `--app=${this.#firstAddress()}`,
      ],
      {
        stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
        // Detached, so that Ctrl+C in a terminal only reaches the main process, which then ends the
        // browser properly.
        detached: process.platform !== 'win32',
        env: environment(options.backgroundColor),
      },
    );
    const [, , log, output, input] = this.#process.stdio;
    this.#devtools = new Devtools(output as Writable, input as Readable, (event) =>
      this.#onEvent(event),
    );
    this.#gone = this.#watchEnd(log as Readable);

    const first = this.#nextPage();
    this.#opening = first;
    this.#firstWaits = true;
    this.#started = Promise.race([this.#attach(first), this.#whenForbidden(log as Readable)]);
    // `started` reports the failure. If nobody awaits it, `onEnded` does.
    this.#started.catch(() => {});
    first.then(
      (page) => this.#keepEmpty(page),
      () => {},
    );
    this.#first = first;
  }

  readonly #isNewProfile: boolean;
  #first: Promise<Page>;
  #firstWaits: boolean;

  /**
   * The browser's name and version. Rejects with `OldBrowser` if it is too old for the pages, and
   * with `ForbiddenBrowser` if it will never answer.
   */
  get started(): Promise<string> {
    return this.#started;
  }

  onEnded = (listener: (ending: Ending) => void) => this.#ended.add(listener);

  /** Opens a window that is still empty. */
  openPage(size: { width: number; height: number; x?: number; y?: number }): Promise<Page> {
    if (this.#firstWaits) {
      this.#firstWaits = false;
      return this.#first.then((page) => {
        // It opens where the user left it the last time.
        page.hasPlace = !this.#isNewProfile && !this.#options.headless;
        return page;
      });
    }
    const opened = this.#opening.then(() => this.#openNext(size));
    this.#opening = opened.catch(() => (this.#expected = undefined));
    return opened;
  }

  /** Resolves as soon as the first window is on the screen. */
  async whenShown(): Promise<void> {
    const page = await this.#first;
    const expression = 'new Promise(requestAnimationFrame)';
    await page.send('Runtime.evaluate', { expression, awaitPromise: true });
  }

  send<T>(method: string, params?: object): Promise<T> {
    return this.#devtools.send<T>(method, params);
  }

  /** Ends the browser after it has saved its data, such as local storage. */
  async end(): Promise<void> {
    const timer = setTimeout(() => this.kill(), END_MS);
    await this.#devtools.send('Browser.close').catch(() => {});
    await this.#gone;
    clearTimeout(timer);
  }

  kill(): void {
    const { pid } = this.#process;
    if (pid === undefined) return;
    try {
      if (process.platform === 'win32') this.#process.kill();
      else process.kill(-pid, 'SIGKILL');
    } catch {
      // It has ended by itself.
    }
  }

  #flags(): string[] {
    const { profileDir, headless, title, backgroundColor } = this.#options;
    return [
      ...FLAGS,
      ...(process.platform === 'win32' ? STAY_FLAGS : []),
      `--user-data-dir=${profileDir}`,
      // Without this, the task bar of Linux takes our windows for the browser's own.
      ...(process.platform === 'linux' ? [`--class=${title}`] : []),
      ...(headless ? ['--headless'] : []),
      // Until a page is drawn, the browser fills its window with white, or with dark grey in this
      // mode.
      ...(!headless && isDark(backgroundColor) ? ['--force-dark-mode'] : []),
      // Under Wayland a program can neither read nor change the position of its windows.
      ...(!headless && process.platform === 'linux' && process.env.DISPLAY
        ? ['--ozone-platform=x11']
        : []),
      // The browser's sandbox does not work for root.
      ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
    ];
  }

  /** The first window must not show an error page while it has no page yet. */
  #keepEmpty(page: Page): void {
    if (!this.#options.origin) return;
    page.tell('Page.stopLoading');
    // If `openPage` was already called, it takes the window before this runs.
    setImmediate(() => {
      if (this.#firstWaits) page.tell('Page.navigate', { url: this.#emptyPage() });
    });
  }

  #emptyPage(): string {
    const { title, backgroundColor } = this.#options;
    const color = encodeURIComponent(backgroundColor);
    return `data:text/html,<title>${encodeURIComponent(title)}</title><body bgcolor=${color}>`;
  }

  /**
   * The address at which the first window opens, still empty. It names the origin of our pages, so
   * the browser already starts the process that they need. As a `blob:` address it causes no
   * network request. The browser remembers the window's position by it, which only works without a
   * dot.
   */
  #firstAddress(): string {
    const { origin, title } = this.#options;
    if (!origin) return this.#emptyPage();
    return `blob:${origin.replaceAll('.', '%2E')}/${encodeURIComponent(title)}`;
  }

  async #attach(first: Promise<Page>): Promise<string> {
    const [product] = await Promise.all([
      this.#version(),
      this.#devtools.send('Target.setAutoAttach', {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        filter: [{ type: 'page' }],
      }),
      // Some policies only keep the pages back.
      first,
    ]);
    return product;
  }

  #whenForbidden(log: Readable): Promise<never> {
    return new Promise((_, reject) => {
      let line = '';
      log.on('data', (text: string) => {
        line += text;
        if (line.includes(FORBIDDEN)) reject(new ForbiddenBrowser());
        line = line.slice(line.lastIndexOf('\n') + 1);
      });
    });
  }

  async #version(): Promise<string> {
    const { product } = await this.#devtools.send<{ product: string }>('Browser.getVersion');
    if (isTooOld(product)) throw new OldBrowser();
    return product;
  }

  #nextPage(): Promise<Page> {
    return new Promise((resolve, reject) => {
      const stop = this.#ended.add(() => reject(new Error('the web view has ended')));
      this.#expected = (page) => {
        this.#expected = undefined;
        stop();
        resolve(page);
      };
    });
  }

  async #openNext(size: { width: number; height: number; x?: number; y?: number }): Promise<Page> {
    const next = this.#nextPage();
    // If the window can't be opened, nothing awaits this promise.
    next.catch(() => {});
    // A window that one of our pages opens has no tabs and no address bar either.
    const opener = [...this.#pages.values()].find((page) => !page.closed);
    if (opener) await opener.openBeside(size);
    else if (this.#options.headless)
      await this.send('Target.createTarget', { url: 'about:blank', newWindow: true });
    else
      spawn(this.#options.browser, [...this.#flags().slice(1), `--app=${this.#firstAddress()}`], {
        stdio: 'ignore',
        env: environment(this.#options.backgroundColor),
      });
    return next;
  }

  #onEvent({ method, params, sessionId }: DevtoolsEvent): void {
    if (sessionId !== undefined) {
      this.#pages.get(sessionId)?.take(method, params);
      return;
    }
    if (method === 'Target.attachedToTarget') {
      const { sessionId: id, targetInfo } = params as {
        sessionId: string;
        targetInfo: PageInfo;
      };
      if (!this.#expected || isForeign(targetInfo)) {
        void this.#turnAway(targetInfo);
        return;
      }
      const page = new Page(this.#devtools, id, targetInfo.targetId, !this.#options.headless);
      this.#pages.set(id, page);
      this.#expected(page);
    } else if (method === 'Target.detachedFromTarget') {
      const { sessionId: id } = params as { sessionId: string };
      const page = this.#pages.get(id);
      this.#pages.delete(id);
      page?.close();
    }
  }

  async #turnAway(page: PageInfo): Promise<void> {
    if (isForeign(page)) await this.#options.onForeignPage?.(page.url);
    await this.send('Target.closeTarget', { targetId: page.targetId }).catch(() => {});
  }

  #watchEnd(log: Readable): Promise<void> {
    const { onDebuggingPort } = this.#options;
    let lastWords = '';
    log.setEncoding('utf8').on('data', (text: string) => {
      lastWords = (lastWords + text).slice(-2000);
      const address = /DevTools listening on (\S+)/.exec(text)?.[1];
      if (address) onDebuggingPort?.(address);
    });
    return new Promise((resolve) => {
      const finish = (code: number | null, signal: NodeJS.Signals | null) => {
        this.#devtools.close();
        // Reported before the pages close. Otherwise it would look as if the user had closed the
        // last window.
        this.#ended.emit({ code, signal, lastWords });
        for (const page of this.#pages.values()) page.close();
        this.#pages.clear();
        resolve();
      };
      this.#process.once('exit', finish);
      this.#process.once('error', (error) => {
        lastWords = error.message;
        finish(null, null);
      });
    });
  }
}

const environment = (backgroundColor: string): NodeJS.ProcessEnv => ({
  ...process.env,
  // Under Linux, a new window first shows the background of this theme, which is usually white.
  ...(process.platform === 'linux' && isDark(backgroundColor) && { GTK_THEME: 'Adwaita:dark' }),
  // The browser's own dialogs are in Chinese, whatever the user's locale is.
  LANGUAGE: 'zh_CN',
  ...unicodeLocale(),
  // If this is set, Edge restarts itself.
  __COMPAT_LAYER: undefined,
});

/** Whether a colour such as `#f5f6fa` is closer to black than to white. */
const isDark = (color: string): boolean =>
  (color.match(/[\da-f]{2}/gi) ?? []).reduce((sum, part) => sum + Number.parseInt(part, 16), 0) <
  384;
