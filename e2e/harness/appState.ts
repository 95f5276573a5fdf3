import type { JSHandle, Page } from 'playwright-core';
import type { App } from '../../renderer/src/app/createApp';
import type { DialogService } from '../../renderer/src/ui/dialogQueue';

/** What a page offers while a test drives it. */
declare const __tested: { app?: App; dialogs?: DialogService };

/** The app state of a window, as its components have it. */
export const appOf = (page: Page) =>
  page.waitForFunction(() => __tested.app) as Promise<JSHandle<App>>;
export const dialogsOf = (page: Page) =>
  page.waitForFunction(() => __tested.dialogs) as Promise<JSHandle<DialogService>>;

/** A page that has begun anew knows its settings and its login a moment after its first frame. */
export async function isSettled(page: Page): Promise<void> {
  await page.waitForFunction(
    ({ store }) => {
      const { settingsReady, userReady } = store.get();
      return settingsReady && userReady;
    },
    await appOf(page),
  );
}
