import type { JSHandle, Page } from 'playwright-core';
import type { App } from '../../renderer/src/app/createApp';
import type { DialogService } from '../../renderer/src/ui/dialogQueue';

/** Pages set this when the application runs with VONDREL_TEST. */
declare const __tested: { app?: App; dialogs?: DialogService };

/** The app state that the components of a window use. */
export const appOf = (page: Page) =>
  page.waitForFunction(() => __tested.app) as Promise<JSHandle<App>>;
export const dialogsOf = (page: Page) =>
  page.waitForFunction(() => __tested.dialogs) as Promise<JSHandle<DialogService>>;

/** Waits until a loaded page has read its settings and login, which follows its first frame. */
export async function isSettled(page: Page): Promise<void> {
  await page.waitForFunction(
    ({ store }) => {
      const { settingsReady, userReady } = store.get();
      return settingsReady && userReady;
    },
    await appOf(page),
  );
}
