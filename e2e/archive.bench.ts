/*
 * Measures two things in an archive of ten thousand persons: opening the Library, and typing a
 * letter in its search field. The archive is written to a temporary folder before the application
 * starts on it. Both loops run inside the page, where waiting for painted frames marks the end of
 * a measurement, and the medians go to `figure`.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, test } from 'vitest';
import { figure, percentile } from '../scripts/bench/figure';
import { fillArchive, madeUpPerson } from './archiveData';
import { startApp } from './harness';

const PERSONS = 10_000;

test('the Library with ten thousand persons', async () => {
  const userData = mkdtempSync(path.join(tmpdir(), 'vondrel-bench-'));
  fillArchive(
    userData,
    Array.from({ length: PERSONS }, (_, n) => madeUpPerson(n)),
  );
  const app = await startApp({ userData });
  const page = await app.page();
  await page.getByTitle('首页').click();
  // The first visit is timed only after the home page shows the number of persons, so loading at
  // the start is not measured.
  await page.getByText(String(PERSONS)).waitFor();

  const times = await page.evaluate(async () => {
    const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done, 0)));
    const until = async (isThere: () => boolean) => {
      while (!isThere()) await painted();
      // The condition may hold before the rows are on the screen, so one more frame is awaited.
      await painted();
    };
    const entry = (title: string) => document.querySelector<HTMLElement>(`[title='${title}']`)!;
    const row = () => document.querySelector('.persons tbody > tr') !== null;

    const visits: number[] = [];
    for (let visit = 0; visit < 9; visit++) {
      entry('最近打开').click();
      await until(() => !row());
      const start = performance.now();
      entry('档案库').click();
      await until(row);
      visits.push(performance.now() - start);
    }

    const letters: number[] = [];
    const field = document.querySelector<HTMLInputElement>('[type=search]')!;
    field.focus();
    for (const letter of '李静199019841'.repeat(3)) {
      // A fifth character replaces the four before it, so from an empty field the queries grow to
      // 李静19, then 9019, then 841李.
      if (field.value.length === 4) field.select();
      await painted();
      const start = performance.now();
      // `insertText` replaces the selection and fires an input event as typing does; setting
      // `value` in a script would fire none.
      document.execCommand('insertText', false, letter);
      await painted();
      letters.push(performance.now() - start);
    }
    return { visits, letters };
  });
  await app.quit();
  rmSync(userData, { recursive: true, force: true, maxRetries: 5 });

  figure('the Library, from the click to its rows', percentile(times.visits, 0.5), 'ms', 600);
  figure('a letter in its search', percentile(times.letters, 0.5), 'ms', 50);
  expect(times.visits).toHaveLength(9);
});
