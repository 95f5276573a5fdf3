import type { Page } from 'playwright-core';

/** The application's pages may not read the clipboard, so tests that do must allow it first. */
export async function letReadClipboard(page: Page): Promise<void> {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'], {
    origin: new URL(page.url()).origin,
  });
}
