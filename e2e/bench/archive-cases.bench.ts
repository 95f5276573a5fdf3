import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startApp } from '../harness';
import { fillCases } from '../harness/caseData';
import { folderOfTest } from '../harness/folders';
import { openingTime } from '../harness/measure';

test('three hundred cases of each kind', async () => {
  const userData = folderOfTest();
  fillCases(userData, 300);
  const app = await startApp({ userData });
  const page = await app.page();
  await page.getByTitle('档案库').click();
  const tab = (name: string) => page.getByRole('tab', { name });
  const rows = '.cases tbody > tr';
  const times: number[] = [];
  for (let visit = 0; visit < 9; visit++) {
    await tab('命理').click();
    await page.locator(rows).first().waitFor({ state: 'detached' });
    times.push(await openingTime(tab('测卦'), rows));
  }
  await app.quit();

  figure('测卦, from the click to its rows', percentile(times, 0.5), 'ms', 200);
  expect(times).toHaveLength(9);
});
