import type { JSHandle, Page } from 'playwright-core';
import type { App } from '../../renderer/src/app/createApp';
import type { DialogService } from '../../renderer/src/ui/dialogQueue';

interface Fiber {
  child: Fiber | null;
  stateNode: { current: Fiber };
  memoizedProps: { value?: unknown } | null;
}

/** What a component of the page hands down to those below it, found by one of its fields. */
function handedDown<Value>(page: Page, field: string): Promise<JSHandle<Value>> {
  return page.waitForFunction((wanted) => {
    const root = document.getElementById('root');
    const key = Object.keys(root ?? {}).find((name) => name.startsWith('__reactContainer$'));
    const container = key && (root as unknown as Record<string, Fiber>)[key];
    let fiber: Fiber | null = container ? container.stateNode.current : null;
    for (; fiber; fiber = fiber.child) {
      const value = fiber.memoizedProps?.value;
      if (typeof value === 'object' && value && wanted in value) return value;
    }
    return null;
  }, field) as Promise<JSHandle<Value>>;
}

/** The app state of a window, as its components have it. */
export const appOf = (page: Page) => handedDown<App>(page, 'actions');
export const dialogsOf = (page: Page) => handedDown<DialogService>(page, 'confirm');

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
