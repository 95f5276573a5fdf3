import type { Locator, Page } from 'playwright-core';

/**
 * Types into the focused field. Returns for each letter how many milliseconds the page was busy
 * with it, and how many passed until it was painted. Once the field has `most` letters, the next
 * one replaces them.
 */
export const typeLetters = (page: Page, letters: string, most = Infinity) =>
  page.evaluate(
    async ([text, limit]) => {
      const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
      const field = document.activeElement as HTMLInputElement;
      const times = { work: [] as number[], painted: [] as number[] };
      for (const letter of text) {
        if (field.value.length >= limit) field.select();
        await painted();
        const start = performance.now();
        if (!document.execCommand('insertText', false, letter)) throw new Error('No field');
        times.work.push(performance.now() - start);
        await painted();
        times.painted.push(performance.now() - start);
      }
      return times;
    },
    [letters, most] as const,
  );

/** Milliseconds from a click until `count` elements that match `shown` are painted. */
export const openingTime = (opener: Locator, shown: string, count = 1) =>
  opener.evaluate(
    async (button: HTMLElement, [selector, wanted]) => {
      const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
      const start = performance.now();
      button.click();
      while (document.querySelectorAll(selector).length < wanted) await painted();
      await painted();
      return performance.now() - start;
    },
    [shown, count] as const,
  );

/** Returns a function that reads how many milliseconds the page has been busy so far. */
export async function workOf(page: Page): Promise<() => Promise<number>> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  return async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0) * 1000;
  };
}

/** The React props of each element; an element that is rendered again gets a new object. */
const drawings = (page: Page, selector: string) =>
  page.evaluateHandle(
    (wanted) =>
      [...document.querySelectorAll(wanted)].map((element) => {
        const key = Object.keys(element).find((name) => name.startsWith('__reactProps$'));
        return (element as unknown as Record<string, unknown>)[key ?? ''];
      }),
    selector,
  );

/** Counts the elements that React renders again while `act` runs. */
export async function drawnAgain(page: Page, selector: string, act: () => Promise<unknown>) {
  const before = await drawings(page, selector);
  await act();
  return page.evaluate(([first, last]) => last.filter((props, i) => props !== first[i]).length, [
    before,
    await drawings(page, selector),
  ] as const);
}
