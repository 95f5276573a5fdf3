import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { chromium } from 'playwright-core';
import type { Page } from 'playwright-core';
import { TestBoxes } from './boxes';
import { removeFolder } from './removeFolder';

export interface StartOptions {
  /** A folder that outlives the application, for tests that start it again. */
  userData?: string;
  env?: Record<string, string>;
  /** Entry of the main process; the built application's own unless given. */
  entry?: string;
}

export type RunningApp = Awaited<ReturnType<typeof startApp>>;

/** Replaces the key in the system's protected storage, which also stays the same over restarts. */
const STORED_KEY = Buffer.alloc(32, 'vondrel').toString('base64');

const WAIT_MS = 20_000;
const ENTRY = path.resolve('dist/main/index.js');

/** Waits until the shell has reloaded a crashed page. */
async function isBack(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const expression = 'document.readyState';
  for (let state: unknown; state !== 'complete';) {
    await new Promise((resolve) => setTimeout(resolve, 50));
    const answer = await session.send('Runtime.evaluate', { expression }).catch(() => undefined);
    state = answer?.result.value;
  }
}

/** Starts the built application in a process of its own, without a visible window. */
export async function startApp({ userData, env, entry = ENTRY }: StartOptions = {}) {
  const folder = userData ?? mkdtempSync(path.join(tmpdir(), 'vondrel-'));
  const child = spawn(process.execPath, [entry], {
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    env: {
      ...process.env,
      VONDREL_TEST: '1',
      VONDREL_TEST_KEY: STORED_KEY,
      VONDREL_USER_DATA: folder,
      ...env,
    },
  });
  let log = '';
  for (const stream of [child.stdout, child.stderr])
    stream?.setEncoding('utf8').on('data', (text: string) => (log += text));
  const exited = once(child, 'close').then(async ([code, signal]) => {
    if (userData === undefined) await removeFolder(folder);
    return { code: code as number | null, signal: signal as string | null };
  });
  const boxes = new TestBoxes(child);

  const address = await new Promise<string>((resolve, reject) => {
    child.on('message', ({ debugging }: { debugging?: string }) => debugging && resolve(debugging));
    void exited.then(() => reject(new Error(`The application ended before its window:\n${log}`)));
  });
  const browser = await chromium.connectOverCDP(address);
  const [context] = browser.contexts();
  if (!context) throw new Error('The browser has no pages');
  type Context = typeof context;
  const nameOf = (page: Page) => path.basename(new URL(page.url()).pathname, '.html');

  async function ready(page: Page): Promise<Page> {
    await page.waitForLoadState('domcontentloaded');
    page.setDefaultTimeout(WAIT_MS);
    return page;
  }

  return {
    boxes,
    userData: folder,
    pid: child.pid ?? 0,
    exited,
    log: () => log,
    pages: () => context.pages(),

    /** Waits for a window with this page; if there are several, returns the first. */
    async page(name = 'index', within: Context = context): Promise<Page> {
      const deadline = Date.now() + WAIT_MS;
      while (Date.now() < deadline) {
        const found = within.pages().find((page) => nameOf(page) === name);
        if (found) return ready(found);
        await new Promise((resolve) => setTimeout(resolve, 20));
      }
      throw new Error(`No window shows the page ${name}:\n${log}`);
    },

    async pageProcesses(): Promise<number[]> {
      const session = await browser.newBrowserCDPSession();
      const { processInfo } = await session.send('SystemInfo.getProcessInfo');
      await session.detach();
      // A process that is just starting has the id 0, which would stand for the tests themselves.
      return processInfo
        .filter(({ type, id }) => type === 'renderer' && id > 0)
        .map(({ id }) => id);
    },

    /**
     * Kills the processes of all pages, as the system does when memory runs out. Playwright gives
     * up crashed pages, so the returned function finds the reloaded ones.
     */
    async crashPages(): Promise<(name?: string) => Promise<Page>> {
      const gone = Promise.all(context.pages().map((page) => page.waitForEvent('crash')));
      for (const id of await this.pageProcesses()) process.kill(id, 'SIGKILL');
      await gone;
      // A connection made before the pages are reloaded would not see them.
      await Promise.all(context.pages().map(isBack));
      const [next] = (await chromium.connectOverCDP(address)).contexts();
      return (name) => this.page(name, next);
    },

    /** Runs the action and returns the window that it opens. */
    async newWindow(action: () => Promise<unknown>): Promise<Page> {
      const [page] = await Promise.all([
        context.waitForEvent('page', { timeout: WAIT_MS }),
        action(),
      ]);
      await page.waitForURL((url) => url.protocol === 'https:');
      return ready(page);
    },

    /** Quits as the user does; resolves with the exit code. */
    async quit(): Promise<number | null> {
      // On Windows a signal kills the process at once, without an orderly shutdown.
      if (process.platform !== 'win32') child.kill('SIGTERM');
      else if (child.connected) child.send('quit');
      return (await exited).code;
    },

    /** Kills the main process, as a crash would. */
    async kill(): Promise<void> {
      child.kill('SIGKILL');
      await exited;
    },
  };
}
