import type { Page } from 'playwright-core';
import { afterAll, beforeAll } from 'vitest';
import { type RunningApp, startApp, type StartOptions } from './app';
import { type OnlineService, startOnline } from './online';

interface Started {
  app: RunningApp;
  page: Page;
}

/** One application for all tests of a file, ended after them; `begin` is run before them. */
export function startForFile(
  begin: (started: Started) => unknown,
  options = (): StartOptions => ({}),
): void {
  let app: RunningApp;
  beforeAll(async () => {
    app = await startApp(options());
    await begin({ app, page: await app.page() });
  });
  afterAll(async () => {
    await app.quit();
  });
}

/** The same with an online service, which the application finds. */
export function startOnlineForFile(
  begin: (started: Started & { service: OnlineService }) => unknown,
) {
  let service: OnlineService;
  beforeAll(async () => {
    service = await startOnline();
  });
  // Vitest ends in reverse order: the application first.
  afterAll(() => service.close());
  startForFile(
    (started) => begin({ ...started, service }),
    () => ({ env: service.env }),
  );
}
