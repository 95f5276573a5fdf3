/*
 * Measures what it costs to show an answer that grows by 20 letters at a time up to 20,000, with
 * three charts at its start. Frame times are collected inside the page, and the work done is read
 * before and after. Once the three charts are drawn, any further drawing of them is counted, and
 * there must be none.
 */
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { drawnAgain, workOf } from '../harness/measure';

const LETTERS = 20_000;
const PIECE = 20;

const CHARTS = [
  { type: 'line', xAxis: ['春', '夏', '秋', '冬'], series: [[1, 2, 3, 4]], smooth: true },
  {
    type: 'bar',
    xAxis: Array.from({ length: 12 }, (_, i) => `${i + 1}月`),
    series: [Array(12).fill(3)],
  },
  { type: 'radar', axes: ['甲', '乙', '丙', '丁'], series: [[1, 2, 3, 4]], max: 5 },
].map((spec) => `\`\`\`chart\n${JSON.stringify(spec)}\n\`\`\`\n`);

const SECTION = `## 流年细看\n\n${'命宫见**紫微**，三方会照，宜稳中求进。'.repeat(8)}\n\n- 先看大限\n- 再看流年\n\n`;

test('an answer that grows', async () => {
  const app = await startForTest();
  const page = await app.page();
  await page.goto('https://app.invalid/answers.html');
  // The charts come first, so they are finished early and most of the text grows below them. A
  // section has 194 letters, so 200 of them are more than enough to be cut to length.
  const text = (CHARTS.join(SECTION) + SECTION.repeat(200)).slice(0, LETTERS);
  await page.getByLabel('原文').fill(text);
  await page.getByLabel('每次字数').fill(String(PIECE));
  // Must be in place before the answer starts. Each callback that the page asks for then notes the
  // time of its frame. The original function is bound because it fails without window as its this.
  await page.evaluate(() => {
    const times: number[] = [];
    Object.assign(window, { pieces: times });
    const frame = window.requestAnimationFrame.bind(window);
    window.requestAnimationFrame = (run) =>
      frame((time) => {
        times.push(time);
        run(time);
      });
  });
  const busy = await workOf(page);

  const before = await busy();
  await page.getByRole('button', { name: '逐字生成' }).click();
  await page.waitForFunction(() => document.querySelectorAll('.chart-drawing').length === 3);
  const redrawn = await drawnAgain(page, '.chart-drawing', () =>
    page.getByRole('button', { name: '逐字生成' }).waitFor({ timeout: 120_000 }),
  );
  const work = (await busy()) - before;
  const times = await page.evaluate(() => (window as unknown as { pieces: number[] }).pieces);
  await app.quit();

  // slice(1) shifts the index by one, so times[i] is the frame before: 0, 16 and 33 give waits of
  // 16 and 17.
  const waits = times.slice(1).map((time, i) => time - times[i]!);
  figure('work for each further piece of an answer', work / times.length, 'ms', 16);
  figure('from one piece to the next, 95th percentile', percentile(waits, 0.95), 'ms', 17);
  console.log(`finished charts drawn again: ${redrawn}`);
  // 20,000 letters in pieces of 20 need at least 1000 frames.
  expect(times.length).toBeGreaterThanOrEqual(LETTERS / PIECE);
  expect(redrawn).toBe(0);
});
