import type { Page } from 'playwright-core';

/**
 * Runs what makes an element say this. It is told for a moment only, so the page itself looks out
 * for it, from before the action on.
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
