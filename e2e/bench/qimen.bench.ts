/*
 * Measures how fast a qimen board follows clicks on 下一局, and checks that moving the pointer over
 * it draws no cell again. One palace is clicked first, then 60 steps are timed inside the page,
 * and the hovering comes last on the board they leave behind.
 */
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { appOf } from '../harness/appState';
import { drawnAgain } from '../harness/measure';

test('steps of a qimen board, and the pointer over it', async () => {
  const app = await startForTest();
  const page = await app.page();
  await (
    await appOf(page)
  ).evaluate(({ actions }) => {
    actions.addQimenTab({ askTime: '2026-02-10 10:30', question: '今天能否成交' });
    actions.setPage('qimen');
  });
  await page.getByRole('button', { name: '巽4宫' }).click();
  const steps = await page.evaluate(async () => {
    // The frame callback runs before the painting; the timer set in it fires after that, so the
    // time includes layout and paint.
    const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done, 0)));
    const next = [...document.querySelectorAll('button')].find(
      ({ textContent }) => textContent === '下一局',
    )!;
    const times: number[] = [];
    for (let step = 0; step < 60; step++) {
      // A random pause, because a user's clicks fall at any point between two frames.
      await new Promise((done) => setTimeout(done, 20 + Math.random() * 30));
      const start = performance.now();
      next.click();
      await painted();
      times.push(performance.now() - start);
    }
    return times;
  });

  const again = await drawnAgain(page, '.qm-cell', async () => {
    // In the traditional square of nine palaces this order goes round the rim and ends in the
    // middle, so the pointer moves from neighbour to neighbour.
    for (const gong of [4, 9, 2, 7, 6, 1, 8, 3, 5]) await page.hover(`[data-gong="${gong}"]`);
    // Shows that the page did react to the pointer. Otherwise a count of zero could come from
    // hovering without effect.
    await page.locator('.qm-hover').waitFor();
  });
  await app.quit();

  figure('下一局, from the click to the painted board', percentile(steps, 0.5), 'ms', 50);
  figure('the same, 95th percentile', percentile(steps, 0.95), 'ms', 80);
  expect([steps.length, again]).toEqual([60, 0]);
});
