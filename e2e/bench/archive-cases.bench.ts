/*
 * Measures the archive with 5000 cases of each kind: how fast the list of 测卦 opens, and how fast
 * the boards of thirty tabs are fetched by their ids. Both are repeated nine times within one app,
 * and the median is reported.
 */
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { fillCases } from '../harness/caseData';
import { folderOfTest } from '../harness/folders';
import { openingTime } from '../harness/measure';

const CASES = 5000;
/** As many tabs as a busy day leaves open; each asks for its case at the next start. */
const TABS = 30;

test('five thousand cases of each kind', async () => {
  const userData = folderOfTest();
  fillCases(userData, CASES);
  const app = await startForTest({ userData });
  const page = await app.page();
  await page.getByTitle('档案库').click();
  const tab = (name: string) => page.getByRole('tab', { name });
  const rows = '.cases tbody > tr';
  const times: number[] = [];
  for (let visit = 0; visit < 9; visit++) {
    await tab('命理').click();
    // The old rows must be gone first, or the measurement would find them and end at once.
    await page.locator(rows).first().waitFor({ state: 'detached' });
    times.push(await openingTime(tab('测卦'), rows));
  }
  const lookups = await page.evaluate(
    async ([tabs, cases]) => {
      // With 5000 cases and 30 tabs these are qm_4999 down to qm_4970.
      const uids = Array.from({ length: tabs }, (_, tab) => `qm_${cases - 1 - tab}`);
      const runs: number[] = [];
      for (let run = 0; run < 9; run++) {
        const start = performance.now();
        // The requests go out together, so a run lasts until the slowest one is answered.
        await Promise.all(uids.map((uid) => desk.qimen.getCase(uid)));
        runs.push(performance.now() - start);
      }
      return runs;
    },
    [TABS, CASES] as const,
  );
  await app.quit();

  figure('测卦, from the click to its rows', percentile(times, 0.5), 'ms', 200);
  figure(`${TABS} saved boards, looked up together`, percentile(lookups, 0.5), 'ms', 105);
  expect(times).toHaveLength(9);
});
