/*
 * Measures a full upload and download of 10,000 persons against one online service. The first
 * application starts on a folder filled beforehand and pushes; a second one, started without that
 * folder, pulls what the service then holds. While either operation runs, the page keeps asking
 * for a setting, which shows how long other requests are held up.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { figure } from '../../scripts/bench/figure';
import { signIn, startForTest, startOnline } from '../harness';
import { fillArchive, madeUpPerson } from '../harness/archiveData';
import { folderOfTest } from '../harness/folders';

const PERSONS = 10_000;

/** Syncs; measures how long that takes, and how long another request has to wait meanwhile. */
const timed = (page: Page, operation: 'syncPush' | 'syncPull') =>
  page.evaluate(async (name) => {
    // The operation is started without waiting for it, so that the loop can send requests
    // meanwhile. The flag is set in finally, so a failed sync ends the loop too and its error
    // comes out at the await below. The total includes the last request, which may end after the
    // sync.
    const start = performance.now();
    let isDone = false;
    const work = desk.auth[name]().finally(() => (isDone = true));
    let longest = 0;
    while (!isDone) {
      const asked = performance.now();
      await desk.db.getSetting('app.skin');
      longest = Math.max(longest, performance.now() - asked);
    }
    return { result: await work, took: performance.now() - start, longest };
  }, operation);

test('ten thousand persons are uploaded and downloaded on another computer', async () => {
  const folder = folderOfTest();
  const persons = Array.from({ length: PERSONS }, (_, n) => ({
    ...madeUpPerson(n),
    name: `人${n}`,
  }));
  fillArchive(folder, persons);
  const service = await startOnline();
  const times = [];
  // The push has to come first, because the pull expects its 10,000 persons.
  for (const [userData, operation] of [
    [folder, 'syncPush'],
    [undefined, 'syncPull'],
  ] as const) {
    const app = await startForTest({ userData, env: service.env });
    const page = await app.page();
    await signIn(page, service);
    await page.getByTitle('档案库').waitFor();
    times.push(await timed(page, operation));
    await app.quit();
  }
  await service.close();

  const [push, pull] = times;
  // The counts are checked before the figures are reported, so a partial sync yields no figures.
  expect([push?.result, pull?.result]).toMatchObject([{ pushed: PERSONS }, { imported: PERSONS }]);
  figure('上传 of 10,000 persons', push!.took, 'ms', 3000);
  figure('下拉 of 10,000 persons', pull!.took, 'ms', 3000);
  figure(
    'the longest wait of another request meanwhile',
    Math.max(push!.longest, pull!.longest),
    'ms',
    500,
  );
});
