/*
 * Measures how long the dialog for a summary takes to list twenty persons out of an archive of ten
 * thousand. The selection is made once and survives closing the dialog, so the eight runs open the
 * same twenty.
 */
import { test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { fillArchive, madeUpPersons } from '../harness/archiveData';
import { folderOfTest } from '../harness/folders';
import { openingTime } from '../harness/measure';

test('twenty charts for one summary', async () => {
  const userData = folderOfTest();
  fillArchive(userData, madeUpPersons(10_000));
  const app = await startForTest({ userData });
  const page = await app.page();
  await page.getByTitle('档案库').click();
  await page.getByLabel('选中本页').check();
  const times: number[] = [];
  for (let run = 0; run < 8; run++) {
    const open = page.getByRole('button', { name: /^总结规律共性/ });
    times.push(await openingTime(open, '.pattern-list li', 20));
    await page.keyboard.press('Escape');
  }
  await app.quit();
  figure('from the click until 20 persons are listed', percentile(times, 0.5), 'ms', 500);
  // Relies on percentile leaving the order of times as it was.
  figure('the first time', times[0]!, 'ms', 500);
});
