import { spawn } from 'node:child_process';
import type { Server } from 'node:net';
import { homedir, tmpdir } from 'node:os';
import path from 'node:path';
import type { ShellApp, ShellOptions, Unsubscribe } from './api';
import type { Boxes } from './boxes/box';
import { findBrowser } from './browser/find';
import { releaseProfile } from './browser/profile';
import { ForbiddenBrowser, OldBrowser, WebView } from './browser/webView';
import type { Ending } from './browser/webView';
import { PAGES_ORIGIN } from './content';
import { becomeOnlyInstance } from './instance';
import { Listeners } from './listeners';
import { userDataFolder } from './userData';
import type { WebViews, WindowList } from './windowList';

const NO_BROWSER = '没有找到浏览器：请安装 Chrome、Edge 或 Chromium，然后重新启动应用。';
const FORBIDDEN =
  '这台电脑的管理员禁止应用使用浏览器的「远程调试」，窗口因此无法显示：请安装另一种浏览器（Chrome、Edge 或 Chromium），或请管理员放开这项限制（策略 RemoteDebuggingAllowed），然后重新启动应用。';
const NOT_STARTED =
  '浏览器没有能启动，窗口无法显示：请重新启动应用；若仍失败，请更新或重新安装浏览器。';

/** Thrown when no browser could be started. Its message is for the user. */
class BrowserFailure extends Error {}

/**
 * The longest wait for one step of the shutdown, and for the first window before a box is shown.
 */
const STEP_MS = 2000;

/** Even a slow disk starts a browser within this time. */
const SILENT_MS = 60_000;

export interface ApplicationOptions extends ShellOptions {
  headless: boolean;
  /** Started by a test, which drives the pages through a debugging port. */
  tested: boolean;
  boxes: Boxes;
}

/**
 * Starts and ends the process: makes it the only instance, starts the browser, shuts down in order.
 */
export class Application implements ShellApp, WebViews {
  readonly packaged: boolean;
  readonly version: string;
  readonly versions: ShellApp['versions'];
  readonly paths: ShellApp['paths'];
  readonly #options: ApplicationOptions;
  readonly #activated = new Listeners<void>();
  readonly #quitListeners = new Set<{ call: () => void | Promise<void> }>();
  readonly #alone: Promise<void>;
  readonly #start: Promise<WebView>;
  #instance: Server | undefined;
  readonly #running = new Set<WebView>();
  /** Browsers that an administrator keeps from showing our pages. */
  readonly #forbidden: string[] = [];
  #unseen: Promise<WebView> | undefined;
  #windows: WindowList | undefined;
  #quitting = false;
  #failed = false;
  #startsAgain = false;

  constructor(options: ApplicationOptions) {
    const { packaged, version, pagesDir } = options;
    this.#options = options;
    this.packaged = packaged;
    this.version = version;
    this.versions = { shell: version, engine: '', runtime: `Node.js ${process.versions.node}` };
    this.paths = {
      userData: userDataFolder(options),
      resources: path.dirname(pagesDir),
      temp: tmpdir(),
      home: homedir(),
    };
    this.#alone = this.#becomeOnly();
    this.#start = this.#alone.then(() => this.#begin());
    this.#start.catch(() => {});
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const)
      process.on(signal, () => this.quit());
    if (options.tested) {
      process.once('disconnect', () => this.quit());
      process.on('message', (message) => message === 'quit' && this.quit());
    }
  }

  useWindows(windows: WindowList): void {
    this.#windows = windows;
  }

  whenAlone(): Promise<void> {
    return this.#alone;
  }

  async whenReady(): Promise<void> {
    await this.#start;
  }

  /**
   * Waits for the browser's first window, because it would open on top of a box that is already
   * shown.
   */
  async whenBoxesAreSeen(): Promise<void> {
    if (this.#windows?.list().length) return;
    const shown = this.#start.then((webView) => webView.whenShown());
    // If the browser did not start, no window can cover the box.
    await atMost(STEP_MS, () => shown.catch(() => {}));
  }

  onWindowAllClosed(listener: () => void): Unsubscribe {
    return this.#windows?.allClosed.add(listener) ?? (() => {});
  }

  onActivate = (listener: () => void): Unsubscribe => this.#activated.add(listener);

  onQuit(listener: () => void | Promise<void>): Unsubscribe {
    const entry = { call: listener };
    this.#quitListeners.add(entry);
    return () => this.#quitListeners.delete(entry);
  }

  quit(): void {
    void this.#end(0);
  }

  restart(): void {
    this.#startsAgain = true;
    this.quit();
  }

  async fail(title: string, text: string): Promise<never> {
    // An earlier failure is already being shown.
    if (this.#failed) return new Promise(() => {});
    this.#failed = true;
    // If the user starts the application again while the box is open, that start must be a new try.
    this.#instance?.close();
    // Otherwise an empty window and the browser's own error boxes would surround this box.
    for (const webView of this.#running) void webView.end();
    const { boxes, isTried } = this.#options;
    if (!isTried)
      await boxes.error(title, text).catch((error: unknown) => console.error('[shell]', error));
    for (const webView of this.#running) webView.kill();
    process.exit(1);
  }

  seen(): Promise<WebView> {
    return this.#start;
  }

  async unseen(): Promise<WebView> {
    if (this.#options.headless) return this.#start;
    this.#unseen ??= this.#bringUp('unseen', true);
    return this.#unseen;
  }

  releaseUnseen(): void {
    this.#unseen?.then(
      (webView) => webView.end(),
      () => {},
    );
    this.#unseen = undefined;
  }

  async #becomeOnly(): Promise<void> {
    this.#instance = await becomeOnlyInstance(this.paths.userData, () => this.#activated.emit());
    if (!this.#instance) {
      console.log(`${this.#options.name} 已经在运行，它的窗口已到最前面。`);
      process.exit(0);
    }
  }

  async #begin(): Promise<WebView> {
    const { name, headless, tested } = this.#options;
    const starting = this.#bringUp('web', headless);
    this.#tellOfSilence(starting);
    const webView = await starting.catch((error: unknown) => {
      if (error instanceof BrowserFailure) return this.#giveUp(error.message);
      throw error;
    });
    webView.onEnded((ending) => this.#webViewEnded(ending));
    if (headless && !tested) console.log(`${name} 没有找到显示器，在后台运行（按 Ctrl+C 结束）。`);
    this.versions.engine = await webView.started;
    // Not awaited, because they are only needed once the first window is open.
    const permissions = ['localFonts', 'clipboardSanitizedWrite'];
    webView
      .send('Browser.grantPermissions', { origin: PAGES_ORIGIN, permissions })
      .catch((error: unknown) => console.error('[shell]', error));
    return webView;
  }

  /**
   * Starts a browser and waits until it answers. If it exits with code 0 before that, it has handed
   * over to a running browser that this process can't control. It is started once more when that
   * one has ended.
   */
  async #bringUp(profile: string, headless: boolean, isLastTry = false): Promise<WebView> {
    const browser = findBrowser(this.#forbidden);
    if (!browser) throw new BrowserFailure(this.#forbidden.length > 0 ? FORBIDDEN : NO_BROWSER);
    await releaseProfile(this.#profile(profile));
    // The start failed meanwhile.
    if (this.#failed) return new Promise(() => {});
    const webView = this.#launch(profile, headless, browser);
    const ended = new Promise<Ending>((resolve) => webView.onEnded(resolve));
    try {
      await webView.started;
      return webView;
    } catch (error) {
      if (error instanceof OldBrowser) {
        webView.kill();
        throw new BrowserFailure(error.message);
      }
      if (error instanceof ForbiddenBrowser) {
        webView.kill();
        this.#forbidden.push(browser);
        return this.#bringUp(profile, headless);
      }
      const { code, lastWords } = await ended;
      if (code === 0 && !isLastTry && !this.#quitting)
        return this.#bringUp(profile, headless, true);
      if (lastWords) console.error(lastWords.trim());
      throw new BrowserFailure(NOT_STARTED);
    }
  }

  /**
   * Asks every minute whether to go on waiting for a browser that doesn't answer. The start goes on
   * meanwhile, so the window may open beside the box.
   */
  #tellOfSilence(starting: Promise<unknown>): void {
    let isSilent = true;
    const ask = async () => {
      if (!isSilent || this.#quitting || this.#failed) return;
      const answer = await this.#options.boxes.message({
        type: 'warning',
        title: this.#options.name,
        message: '浏览器还没有回应，窗口暂时打不开',
        detail: [
          '电脑正忙时请继续等待：浏览器一有回应，窗口就会打开。',
          '',
          '若一直没有回应，请退出，然后更新浏览器或重新启动电脑。单位的电脑可能限制了浏览器，请询问管理员。',
        ].join('\n'),
        buttons: ['继续等待', '退出'],
        cancelId: 0,
      });
      if (!isSilent) return;
      if (answer === 1) this.quit();
      else timer.refresh();
    };
    // If this process was busy itself, it has not read the browser's answer yet.
    const timer = setTimeout(() => setImmediate(() => void ask()), SILENT_MS);
    const end = () => {
      isSilent = false;
      clearTimeout(timer);
    };
    starting.then(end, end);
  }

  /**
   * Prints why there is no window and ends the process. If the terminal may be invisible, it also
   * shows a box.
   */
  async #giveUp(reason: string): Promise<never> {
    // The user has quit and needs no message.
    if (this.#quitting || this.#failed) return new Promise(() => {});
    console.error(reason);
    const { headless, name } = this.#options;
    // The terminal of an installed build may be invisible.
    const isRead = process.stderr.isTTY && !this.packaged;
    if (headless || isRead) process.exit(1);
    return this.fail(name, reason);
  }

  #profile(name: string): string {
    return path.join(this.paths.userData, name);
  }

  #launch(profile: string, headless: boolean, browser: string): WebView {
    const { name, tested, boxes, backgroundColor = '#ffffff' } = this.#options;
    const webView = new WebView({
      browser,
      profileDir: this.#profile(profile),
      headless,
      title: name,
      backgroundColor,
      origin: PAGES_ORIGIN,
      onDebuggingPort:
        tested && profile === 'web'
          ? (address) => process.send?.({ debugging: address })
          : undefined,
      onForeignPage: async (address) => boxes.passOn?.(browser, address),
    });
    this.#running.add(webView);
    webView.onEnded(() => this.#running.delete(webView));
    return webView;
  }

  #webViewEnded({ code, signal }: Ending): void {
    if (this.#quitting || this.#failed) return;
    // The user closed the last window, or ended the browser from its own menu.
    if (code === 0) return this.quit();
    const how = signal ? `信号 ${signal}` : `代码 ${code}`;
    console.error(`网页视图已结束（${how}），${this.#options.name} 随之退出。`);
    void this.#end(1);
  }

  async #end(code: number): Promise<void> {
    if (this.#quitting) return;
    this.#quitting = true;
    // A start from now on must open a new instance, not a window in this one.
    this.#instance?.close();
    await atMost(STEP_MS, async () => this.#windows?.closeAll());
    for (const { call } of this.#quitListeners) await atMost(STEP_MS, async () => call());
    await Promise.all([...this.#running].map((webView) => webView.end()));
    if (this.#startsAgain) this.#startNext();
    process.exit(code);
  }

  /** Starts the application again in a process that outlives this one. */
  #startNext(): void {
    const { launcher } = this.#options;
    const [command, args] = launcher
      ? [launcher, []]
      : // Only the script: any further arguments were meant for this start alone.
        [process.execPath, [...process.execArgv, ...process.argv.slice(1, 2)]];
    // Windows ends child processes that aren't detached. Elsewhere the new process prints to this
    // terminal.
    const detached = process.platform === 'win32';
    spawn(command, args, { detached, stdio: detached ? 'ignore' : 'inherit' }).unref();
  }
}

/** Waits for a step of the shutdown for a limited time. A failure is logged and stops nothing. */
async function atMost(ms: number, step: () => Promise<unknown>): Promise<void> {
  let timer: NodeJS.Timeout | undefined;
  const late = new Promise((resolve) => (timer = setTimeout(resolve, ms)));
  await Promise.race([step(), late]).catch((error: unknown) => console.error('[shell]', error));
  clearTimeout(timer);
}
