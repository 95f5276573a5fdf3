/*
 * Measures how long a letter typed into the search of the help page takes to be painted, and
 * reports the median.
 */
import { expect, test } from 'vitest';
import { figure, percentile } from '../scripts/bench/figure';
import { startApp } from './harness';

test('the help page', async () => {
  const app = await startApp();
  const page = await app.page();
  await page.getByTitle('帮助', { exact: true }).click();
  await page.getByPlaceholder('搜索功能、按钮名或关键词…').focus();
  const letters = await page.evaluate(async () => {
    const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done, 0)));
    const field = document.activeElement as HTMLInputElement;
    const times: number[] = [];
    // Each stands in nearly every section.
    for (const letter of '的一的是的在'.repeat(4)) {
      // The next letter replaces the selected one, so each search is for a single letter. Waiting
      // for a paint here keeps the selecting out of the measured time.
      field.select();
      await painted();
      const start = performance.now();
      document.execCommand('insertText', false, letter);
      await painted();
      times.push(performance.now() - start);
    }
    return times;
  });
  await app.quit();

  figure('a letter in the search of the help page', percentile(letters, 0.5), 'ms', 50);
  // Six letters, four times over.
  expect(letters).toHaveLength(24);
});
