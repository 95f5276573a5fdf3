/*
 * Measures how long a letter typed into the search of the help page takes until it is painted. Six
 * characters are typed four times over, and the median of the 24 times is reported.
 */
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { typeLetters } from '../harness/measure';

test('the help page', async () => {
  const app = await startForTest();
  const page = await app.page();
  await page.getByTitle('帮助', { exact: true }).click();
  await page.getByPlaceholder('搜索功能、按钮名或关键词…').focus();
  // Nearly every section contains these characters.
  const letters = (await typeLetters(page, '的一的是的在'.repeat(4), 1)).painted;
  await app.quit();

  figure('a letter in the search of the help page', percentile(letters, 0.5), 'ms', 50);
  expect(letters).toHaveLength(24);
});
