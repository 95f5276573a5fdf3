/*
 * Measures how long the chart page takes to be painted after a click on a layer, a tab or a
 * person, and how many frames a second it manages while its size changes. watchClicks installs a
 * recorder in the page, and timesOf empties it, clicks through a list of names and reads the times
 * back. The recorder must be installed before the clicks that it is to time, and again after each
 * start of the app.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { appOf } from '../harness/appState';
import { openChart, setSetting } from '../harness/openChart';

/** Records from now on, for each click, how long it takes until the page is painted. */
const watchClicks = (page: Page) =>
  page.evaluate(() => {
    const times: number[] = [];
    Object.assign(window, { paintedAfter: times });
    // A message posted in an animation frame is handled after that frame is painted, so its
    // arrival marks the end of the painting.
    const painted = new MessageChannel();
    let start = 0;
    painted.port1.onmessage = () => times.push(performance.now() - start);
    window.addEventListener(
      'click',
      ({ timeStamp }) => {
        // The event's own time is on the same clock as performance.now(), and it includes any wait
        // before the listener ran.
        start = timeStamp;
        requestAnimationFrame(() => painted.port2.postMessage(null));
      },
      { capture: true },
    );
  });

async function timesOf(page: Page, rounds: number, names: readonly RegExp[]): Promise<number[]> {
  await page.evaluate(() => {
    // Emptied in place, because the recorder keeps pushing to this same array.
    (window as unknown as { paintedAfter: number[] }).paintedAfter.length = 0;
  });
  for (let round = 0; round < rounds; round++)
    for (const name of names) {
      await page.getByRole('button', { name }).or(page.getByRole('tab', { name })).first().click();
      // A random pause, because a user's clicks fall at any point between two frames.
      await page.waitForTimeout(30 + Math.random() * 40);
    }
  return page.evaluate(() => (window as unknown as { paintedAfter: number[] }).paintedAfter);
}

/**
 * The last layer is there twice, so that a click on the layer just clicked is measured too.
 */
const LAYERS = [/^36-45/, /^2020/, /^四月/, /^初五/, /^午时/, /^46-55/, /^46-55/];

test('layers, tabs and window sizes', async () => {
  const app = await startForTest();
  const page = await app.page();
  await openChart(page);
  await openChart(page, { name: '李四', born: { year: 1990, month: 6, hour: 8 } });
  await openChart(page, { name: '王五', shushu: 'char8' });
  await setSetting(page, 'mingpan.type', 'sanhe');
  await (await appOf(page)).evaluate(({ actions }) => actions.setPanType('sanhe'));
  await watchClicks(page);

  // The two names alternate, so that each click changes the tab. The runs below end on 张三, whose
  // board the layers then use.
  const tabs = await timesOf(page, 15, [/^张.*张三/, /^李.*李四/]);
  const systems = await timesOf(page, 15, [/^王.*王五/, /^张.*张三/]);
  const layers = await timesOf(page, 15, LAYERS);
  // Panels stay mounted after their first opening, which must not slow the board down.
  for (const dock of ['study', 'aichart']) {
    await setSetting(page, 'mingpan.rightDock', dock);
    await page.locator('.dock-panel:visible').waitFor();
  }
  // Leaves the two panels mounted but out of sight while the same layers are clicked again.
  await setSetting(page, 'mingpan.rightDock', 'timeline');
  const besidePanels = await timesOf(page, 15, LAYERS);
  const resizing = await page.evaluate(async () => {
    const shell = document.querySelector<HTMLElement>('.shell')!;
    const nextFrame = () => new Promise<number>(requestAnimationFrame);
    // Starts at a frame, so that whole frames are counted.
    const start = await nextFrame();
    let end = start;
    for (let step = 0; step < 90; step++) {
      shell.style.width = `${1460 - step * 4}px`;
      shell.style.height = `${905 - step * 2}px`;
      end = await nextFrame();
    }
    // 90 frames, times 1000 ms: if they take 1500 ms, the result is 60 a second.
    return 90_000 / (end - start);
  });
  await app.quit();

  figure('from the click on a layer to the painted board', percentile(layers, 0.5), 'ms', 32);
  figure('the same, 95th percentile', percentile(layers, 0.95), 'ms', 60);
  figure('the same with folded panels', percentile(besidePanels, 0.5), 'ms', 32);
  figure('from one open tab to another', percentile(tabs, 0.5), 'ms', 50);
  figure('the same between 紫微 and 八字', percentile(systems, 0.5), 'ms', 50);
  console.log(`frames a second while the window is resized: ${resizing.toFixed(0)}  (at least 30)`);
  // Fifteen rounds of two tabs and of seven layers; a click without a painted frame would be
  // missing here.
  expect([tabs.length, systems.length, layers.length]).toEqual([30, 30, 105]);
});

test('the first chart after a start', async () => {
  const times: number[] = [];
  for (let run = 0; run < 7; run++) {
    // A new app for each run, because a second chart in the same app would no longer be the first.
    const app = await startForTest();
    const page = await app.page();
    await page.evaluate(() =>
      desk.db.addPerson({
        groupId: null,
        name: '张三',
        gender: 1,
        bornDate: '1984-02-04 23:30',
        dateType: 'EN',
        monthType: 'NORMAL',
      }),
    );
    await (await appOf(page)).evaluate(({ actions }) => actions.setPage('chart'));
    const person = page.getByText('张三');
    await person.waitFor();
    // Installed when the person is already listed, so the click below is the first one recorded.
    await watchClicks(page);
    await person.click();
    await page.locator('.mp-board').waitFor();
    times.push(
      await page.evaluate(() => (window as unknown as { paintedAfter: number[] }).paintedAfter[0]!),
    );
    await app.quit();
  }
  figure('from the click on a person to the first chart', percentile(times, 0.5), 'ms', 200);
});
