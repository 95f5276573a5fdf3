import type { Page } from 'playwright-core';
import { afterAll, beforeAll } from 'vitest';
import { type RunningApp, startApp, type StartOptions } from './app';
import { type OnlineService, startOnline } from './online';

interface Started {
  app: RunningApp;
  page: Page;
}

/** Starts one application for all tests of a file and runs `begin`; quits after the last test. */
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

/** The same, with an online service to which the application connects. */
export function startOnlineForFile(
  begin: (started: Started & { service: OnlineService }) => unknown,
) {
  let service: OnlineService;
  beforeAll(async () => {
    service = await startOnline();
  });
  // Vitest runs `afterAll` hooks in reverse order, so the application quits before the service.
  afterAll(() => service.close());
  startForFile(
    (started) => begin({ ...started, service }),
    () => ({ env: service.env }),
  );
}
