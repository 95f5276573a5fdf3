/*
 * Measures two costs of a chart page in a running app: how long the share preview takes to appear,
 * and how much work a freehand line causes over a canvas that already holds 200 shapes. The
 * preview rounds come first and close their dialog each time; then the drawing panel is opened and
 * filled. Counters placed on `window` run during the stroke and are read back before the app
 * quits, so the figures are reported afterwards from plain numbers.
 */
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { workOf } from '../harness/measure';
import { openChart } from '../harness/openChart';

const SHAPES = 200;
const STEPS = 400;

test('sharing a board, and drawing over it', async () => {
  const app = await startForTest();
  const page = await app.page();
  await openChart(page);
  await page.locator('.canvas-area').waitFor();
  await page.waitForTimeout(500);

  const previews: number[] = [];
  for (let round = 0; round < 11; round++) {
    previews.push(
      await page.evaluate(async () => {
        const button = [...document.querySelectorAll('button')].find(
          ({ textContent }) => textContent === '分享',
        );
        const start = performance.now();
        button!.click();
        let preview: HTMLImageElement | null = null;
        while (!preview) {
          await new Promise(requestAnimationFrame);
          preview = document.querySelector('.share-preview');
        }
        // An image element can be in the document before its pixels are ready, so the time runs on
        // through decoding and one more frame.
        await preview.decode();
        await new Promise(requestAnimationFrame);
        return performance.now() - start;
      }),
    );
    // The preview has to be gone before the next round, or its first query would find the old
    // image and stop the clock too early.
    await page.getByRole('button', { name: '取消' }).click();
  }

  await page.getByRole('button', { name: '画板' }).click();
  const canvas = await page.locator('.drawing > canvas').boundingBox();
  const { x, y } = canvas!;
  await page.getByRole('button', { name: '圆形' }).click();
  for (let i = 0; i < SHAPES; i++) {
    // Twenty shapes to a row, each 40 by 50 pixels. Shape 21 has `i % 20` = 1 and row 1, so it
    // starts at x + 65, y + 85, clear of its neighbours.
    const [left, top] = [x + 20 + (i % 20) * 45, y + 20 + Math.floor(i / 20) * 65];
    await page.mouse.move(left, top);
    await page.mouse.down();
    await page.mouse.move(left + 40, top + 50);
    await page.mouse.up();
  }
  await page.getByRole('button', { name: '手绘' }).click();
  await page.evaluate(() => {
    const counts = { frames: 0, board: 0 };
    Object.assign(window, { counts });
    const count = () => {
      counts.frames++;
      requestAnimationFrame(count);
    };
    requestAnimationFrame(count);
    // Counts batches of changes under the board, not single changes; for the expected zero the two
    // are the same.
    new MutationObserver(() => counts.board++).observe(document.querySelector('.canvas-area')!, {
      attributes: true,
      characterData: true,
      childList: true,
      subtree: true,
    });
  });
  const busy = await workOf(page);
  const before = await busy();
  await page.mouse.move(x + 30, y + 30);
  await page.mouse.down();
  for (let i = 0; i < STEPS; i++) {
    // A wave from x + 30 to x + 828 and between y + 50 and y + 550, which keeps the line within
    // the area of the shapes.
    await page.mouse.move(x + 30 + i * 2, y + 300 + 250 * Math.sin(i / 20));
  }
  await page.mouse.up();
  const work = (await busy()) - before;
  const { frames, board } = await page.evaluate(
    () => (window as unknown as { counts: { frames: number; board: number } }).counts,
  );
  await app.quit();

  figure('from the click on 分享 to the preview', percentile(previews.slice(1), 0.5), 'ms', 500);
  figure('the same for the first time', previews[0]!, 'ms', 500);
  figure(`work for each frame of a line over ${SHAPES} shapes`, work / frames, 'ms', 16);
  console.log(`changes of the board meanwhile: ${board}`);
  expect(board).toBe(0);
});
