import path from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach } from 'vitest';
import { startApp, type RunningApp, type StartOptions } from './app';
import { folderOfFile } from './folders';
import { type OnlineService, startOnline } from './online';
import { rememberFiles } from './rememberFiles';

/** The application that runs now, its main window, and the online service that it uses. */
export let app: RunningApp;
export let page: Page;
export let service: OnlineService;

interface Beginning extends Pick<StartOptions, 'env' | 'entry'> {
  /** Starts an online service first, to which the application connects. */
  online?: boolean;
  /** Fills the user-data folder before the first start. */
  fill?: (userData: string) => void;
  /** Runs after the first start, to sign in or to store something. */
  begin?: () => unknown;
  /** Runs after every start, to open a page. */
  open?: () => unknown;
}

let options: StartOptions;
let openPage: Beginning['open'];

async function start(change: StartOptions['env'] = {}): Promise<void> {
  app = await startApp({ ...options, env: { ...options.env, ...change } });
  page = await app.page();
}

/**
 * Starts one application for all tests of a file. After a failed test it is started again with the
 * data from before that test, so that nothing the test has left behind makes the next ones fail.
 */
export function startForFile({ online, env, entry, fill, begin, open }: Beginning = {}): void {
  // Many users have folders with Chinese names.
  const userData = path.join(folderOfFile(), '张三');
  beforeAll(async () => {
    fill?.(userData);
    // Other services may not send empty lists, so the application must not need them.
    if (online) service = await startOnline({ sendsNull: true });
    options = { userData, entry, env: { ...(online && service.env), ...env } };
    openPage = open;
    await start();
    await begin?.();
    await open?.();
  });
  beforeEach(async ({ onTestFailed }) => {
    const bringBack = await rememberFiles(userData);
    onTestFailed(async () => {
      service?.behave({});
      await app.quit();
      await bringBack();
      await restart();
    });
  });
  afterAll(async () => {
    await app?.quit();
    await service?.close();
  });
}

/** Quits the application, if it still runs, and starts it again with the same data. */
export async function restart(change?: StartOptions['env']): Promise<void> {
  await app.quit();
  await start(change);
  await openPage?.();
}
