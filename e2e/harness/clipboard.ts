import type { Page } from 'playwright-core';

/** Pages have no right to read the clipboard; a test that looks into it needs one. */
export async function letReadClipboard(page: Page): Promise<void> {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'], {
    origin: new URL(page.url()).origin,
  });
}
