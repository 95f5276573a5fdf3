import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startApp } from '../harness';
import { fillArchive, madeUpPersons } from '../harness/archiveData';
import { folderOfTest } from '../harness/folders';
import { openingTime, typeLetters } from '../harness/measure';

const PERSONS = 10_000;

test('the Library with ten thousand persons', async () => {
  const userData = folderOfTest();
  fillArchive(userData, madeUpPersons(PERSONS));
  const app = await startApp({ userData });
  const page = await app.page();
  await page.getByTitle('首页').click();
  await page.getByText(String(PERSONS)).waitFor();

  const rows = '.persons tbody > tr';
  const visits: number[] = [];
  for (let visit = 0; visit < 9; visit++) {
    await page.getByTitle('最近打开').click();
    await page.locator(rows).first().waitFor({ state: 'detached' });
    visits.push(await openingTime(page.getByTitle('档案库'), rows));
  }
  await page.getByRole('searchbox').focus();
  const letters = (await typeLetters(page, '李静199019841'.repeat(3), 4)).painted;
  await app.quit();

  figure('the Library, from the click to its rows', percentile(visits, 0.5), 'ms', 600);
  figure('a letter in its search', percentile(letters, 0.5), 'ms', 50);
  expect(visits).toHaveLength(9);
});
