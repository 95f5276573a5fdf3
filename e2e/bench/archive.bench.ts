/*
 * Measures how fast 首页 and the Library open, and how fast the search follows typing, with ten
 * thousand persons stored. Each page is opened nine times from 最近打开, so that it is built anew, and
 * the median counts. The search comes last because it needs the Library to be open.
 */
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { fillArchive, madeUpPersons } from '../harness/archiveData';
import { folderOfTest } from '../harness/folders';
import { openingTime, typeLetters } from '../harness/measure';

const PERSONS = 10_000;

test('the Library and 首页 with ten thousand persons', async () => {
  const userData = folderOfTest();
  fillArchive(userData, madeUpPersons(PERSONS));
  const app = await startForTest({ userData });
  const page = await app.page();
  await page.getByTitle('首页').click();
  // The count on 首页 shows that the persons have been read before anything is timed.
  await page.getByText(String(PERSONS)).waitFor();

  const visits = async (title: string, shown: string) => {
    const times: number[] = [];
    for (let visit = 0; visit < 9; visit++) {
      await page.getByTitle('最近打开').click();
      // Without this wait, what is left of the last visit could be taken for the new page.
      await page.locator(shown).first().waitFor({ state: 'detached' });
      times.push(await openingTime(page.getByTitle(title), shown));
    }
    return percentile(times, 0.5);
  };
  const home = await visits('首页', '.home-counts');
  const library = await visits('档案库', '.persons tbody > tr');
  await page.getByRole('searchbox').focus();
  const letters = (await typeLetters(page, '李静199019841'.repeat(3), 4)).painted;
  await app.quit();

  figure('首页, from the click to its figures', home, 'ms', 90);
  figure('the Library, from the click to its rows', library, 'ms', 90);
  figure('a letter in its search', percentile(letters, 0.5), 'ms', 50);
  // The typed text has 11 characters and is repeated three times.
  expect(letters).toHaveLength(33);
});
