import type { Page } from 'playwright-core';

/**
 * Runs the action and waits until an element shows this text. The text may soon disappear again, so
 * the page starts to watch for it before the action.
 */
export async function tells(
  page: Page,
  selector: string,
  text: string,
  action: () => Promise<unknown>,
): Promise<void> {
  const told = page.waitForFunction(
    ([where, wanted]) =>
      [...document.querySelectorAll(where)].some(({ textContent }) => textContent === wanted),
    [selector, text] as const,
  );
  await Promise.all([told, action()]);
}
