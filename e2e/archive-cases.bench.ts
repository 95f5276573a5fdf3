/*
 * Measures the time from a click on the case tab of the Library until its rows are painted. It
 * fills a temporary data folder, starts the application on it and switches between two tabs nine
 * times. The loop runs inside the page, so the traffic between test and page is not timed. The
 * median goes to `figure`, and the folder is removed after the application has quit.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, test } from 'vitest';
import { figure, percentile } from '../scripts/bench/figure';
import { fillCases } from './caseData';
import { startApp } from './harness';

test('three hundred cases of each kind', async () => {
  const userData = mkdtempSync(path.join(tmpdir(), 'vondrel-bench-'));
  fillCases(userData, 300);
  const app = await startApp({ userData });
  const page = await app.page();
  await page.getByTitle('档案库').click();
  await page.getByRole('tab', { name: '测卦' }).waitFor();

  const times = await page.evaluate(async () => {
    // A timeout set within an animation frame normally runs after that frame is painted.
    const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done, 0)));
    const tabs = [...document.querySelectorAll<HTMLElement>('[role=tab]')];
    const tab = (name: string) => tabs.find(({ textContent }) => textContent === name)!;
    const isThere = () => document.querySelector('.cases tbody > tr') !== null;
    const visits: number[] = [];
    for (let visit = 0; visit < 9; visit++) {
      tab('命理').click();
      // The old rows must be gone before the clock starts, or the wait after the next click would
      // end at once.
      while (isThere()) await painted();
      const start = performance.now();
      tab('测卦').click();
      while (!isThere()) await painted();
      await painted();
      visits.push(performance.now() - start);
    }
    return visits;
  });
  await app.quit();
  rmSync(userData, { recursive: true, force: true, maxRetries: 5 });

  figure('测卦, from the click to its rows', percentile(times, 0.5), 'ms', 200);
  expect(times).toHaveLength(9);
});
