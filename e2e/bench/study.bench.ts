/*
 * Times how long the study pop-up takes from the end of a 500 ms rest of the pointer until it is
 * painted. A timer wrapper put into the page collects one time per rest, and the test empties that
 * list once after the stars and once after the columns of stems. The same run counts how often
 * palaces are drawn again while the pointer moves. A separate search over made-up entries is timed
 * in this process and added to the second figure.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { attachThick, loadBaziThick } from '../../renderer/src/pages/chart/explain/baziThick';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { drawnAgain } from '../harness/measure';
import { openChart, setSetting } from '../harness/openChart';

const born = { year: 1990, month: 5, day: 17, hour: 8, minute: 30 };

/** Records how long the page takes to paint after the pointer has rested for 500 ms. */
const watchRests = (page: Page) =>
  page.evaluate(() => {
    const times: number[] = [];
    // The list hangs on window because restTimes reads it in a later, separate evaluate call.
    Object.assign(window, { paintedAfter: times });
    const painted = new MessageChannel();
    // A message posted from an animation frame arrives after that frame was painted, so the
    // difference covers the callback, the rendering and the paint.
    painted.port1.onmessage = ({ data }) => times.push(performance.now() - data);
    // The original is kept before the replacement below; otherwise the wrapper would call itself
    // without end.
    const later = window.setTimeout.bind(window);
    const timed = (run: () => void, delay?: number) =>
      later(() => {
        const start = performance.now();
        run();
        // Only timers of exactly 500 ms count as a rest, so a changed hover delay would leave the
        // list empty and fail the count at the end.
        if (delay === 500) requestAnimationFrame(() => painted.port2.postMessage(start));
      }, delay);
    Object.assign(window, { setTimeout: timed });
  });
/**
 * Taking the times out empties the list, so the next call returns only the rests since this one.
 */
const restTimes = (page: Page) =>
  page.evaluate(() => (window as unknown as { paintedAfter: number[] }).paintedAfter.splice(0));

test('the study pop-up', async () => {
  const app = await startForTest();
  const page = await app.page();
  await setSetting(page, 'study.hover.enabled', '1');
  await openChart(page, { born });
  await page.locator('.mp-board').waitFor();
  await watchRests(page);
  const restOn = async (star: string) => {
    await page.locator(`[data-star="${star}"]`).hover();
    await page.locator('.study-float h2', { hasText: star }).waitFor();
    await page.keyboard.press('Escape');
  };

  // Once this pop-up is open the board has settled, and its first renders don't count.
  await restOn('太阳');
  const redrawn = await drawnAgain(page, '.mp-palace', async () => {
    const { x, y, width } = (await page.locator('.mp-board').boundingBox())!;
    for (let round = 0; round < 4; round++) {
      await page.mouse.move(x + 10, y + 20 + round * 150);
      await page.mouse.move(x + width - 10, y + 20 + round * 150, { steps: 30 });
    }
    // With the first pop-up, these seven make the eight times expected below.
    for (const star of ['天梁', '紫微', '天机', '贪狼', '武曲', '天同', '破军']) await restOn(star);
  });
  const stars = await restTimes(page);

  await openChart(page, { born, shushu: 'char8' });
  const stems = page.getByRole('row', { name: /^天干/ }).getByRole('cell');
  for (let column = 0; column < 7; column++) {
    await stems.nth(column).hover();
    await page.locator('.study-float').waitFor();
    await page.keyboard.press('Escape');
  }
  const cells = await restTimes(page);
  await app.quit();

  // For each pop-up the page searches the entry packs in memory. The application above has none, so
  // that search is timed here.
  const entries = Array.from({ length: 2000 }, (_, i) => ({
    tags: ['论命', `条目${i}`, '甲乙丙丁'.charAt(i % 4)],
    section: `卷${i}`,
    source: `第${i % 300}篇`,
    originalText: '古'.repeat(200),
    vernacularText: '今'.repeat(400),
  }));
  await loadBaziThick({
    products: async () => [{ assetId: 'a', name: '书', category: 'BAZI' }],
    entries: async () => entries,
  });
  const searches = Array.from({ length: 50 }, () => {
    const start = performance.now();
    // Every fourth entry carries the tag 甲, which makes 500 of the 2,000.
    attachThick({} as never, '甲');
    return performance.now() - start;
  });

  const search = percentile(searches, 0.5);
  console.log(`palaces drawn again while the pointer moved: ${redrawn}`);
  figure('from the end of a rest to the painted pop-up, 紫微', percentile(stars, 0.5), 'ms', 30);
  figure('the same, 八字 with 2,000 entries', percentile(cells, 0.5) + search, 'ms', 30);
  // An extra time would mean that a 500 ms timer also fired during the sweeps, a missing one that
  // a pop-up came without it.
  expect([redrawn, stars.length, cells.length]).toEqual([0, 8, 7]);
});
