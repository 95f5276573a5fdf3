/*
 * Checks that typing into a prompt dialog leaves the sidebar alone. A counting getter replaces a
 * setting in the store, a dialog is opened over the page, and the count is compared before and
 * after 60 letters.
 */
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { appOf, dialogsOf } from '../harness/appState';
import { typeLetters } from '../harness/measure';

test('typing draws only the field', async () => {
  const app = await startForTest();
  const page = await app.page();
  // The sidebar reads this setting at each render, so the reads count its renders.
  const draws = await (
    await appOf(page)
  ).evaluateHandle(({ store }) => {
    const counted = { times: 0 };
    const settings = {
      get 'nav.paipanList'() {
        counted.times++;
        return undefined;
      },
    };
    store.set({ settings });
    return counted;
  });
  // `void` drops the promise of the prompt; returning it would make `evaluate` wait for an answer
  // to the dialog.
  await (await dialogsOf(page)).evaluate((service) => void service.prompt('标题'));
  await page.getByRole('textbox').focus();

  const before = await draws.evaluate(({ times }) => times);
  const keys = (await typeLetters(page, 'a'.repeat(60))).work;
  const elsewhere = (await draws.evaluate(({ times }) => times)) - before;
  await app.quit();

  figure('a letter typed in a dialog', percentile(keys, 0.5), 'ms', 8);
  figure('redraws of the sidebar for 60 letters', elsewhere, 'times', 0);
  expect(keys).toHaveLength(60);
  // Without a read before the typing, the zero below would prove nothing, since the getter might
  // not be in use.
  expect(before).toBeGreaterThan(0);
  expect(elsewhere).toBe(0);
});
