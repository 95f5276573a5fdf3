/*
 * Checks in the running app that palaces and qimen cells crowded with stars and marks stay
 * legible. Each test brings about a crowded layout through settings, app actions and window sizes,
 * then measures the rendered board. Measurements are polled, because a board may still be changing
 * right after an action. Settings are changed through the page and last beyond the step that made
 * them, so a loop that raises the font scale is followed by a reset to 100.
 */
import { expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { measureTexts } from '../harness/boardTexts';
import { page, startForFile } from '../harness/forFile';
import { openChart, setSetting } from '../harness/openChart';

startForFile();

/** The smallest window, in which a panel leaves the least room to the board. */
const SMALLEST = { width: 1024, height: 700 };

test('beside a panel, palaces with fourteen stars can be read', async () => {
  await page.setViewportSize(SMALLEST);
  for (const key of ['mingpan.sanhe.showLaiYin', 'mingpan.feixing.showShen'] as const)
    await setSetting(page, key, '1');
  // 廉贞 and 贪狼 stand in 巳 with twelve other stars.
  await openChart(page, { born: { year: 1963, month: 3, day: 20, hour: 1 } });
  // The panel must be on show before anything is measured: a poll that ran earlier could pass on
  // the wider board without it.
  await (await appOf(page)).evaluate(({ actions }) => actions.setRightDock('study'));
  await page.locator('.dock-panel').first().waitFor();
  for (const style of ['四化', '飞星', '三合']) {
    await page.getByRole('tab', { name: style, exact: true }).click();
    for (const size of ['100', '150']) {
      await setSetting(page, 'app.fontScale', size);
      const read = () => measureTexts(page, '.mp-board', '[data-dizhi]');
      // Fields other than faults are ignored here, and the message tells which of the six
      // combinations of style and size failed.
      await expect.poll(read, { message: `${style} ${size}` }).toMatchObject({ faults: [] });
      expect((await read()).smallest).toBeGreaterThan(8.4);
    }
  }
  // The loop ends at 150, and the low board below is to be measured at 100.
  await setSetting(page, 'app.fontScale', '100');

  // With the names and flowing stars of all layers, a low board is the fullest.
  const state = await appOf(page);
  await setSetting(page, 'mingpan.tianMaType', 'all');
  // The locator is resolved anew at each of the five clicks, so if a click adds a section, the
  // next click goes to that one.
  await state.evaluate(({ actions }) => actions.setRightDock('timeline'));
  for (let layer = 0; layer < 5; layer++)
    await page.locator('.timeline-section').last().getByRole('button').nth(3).click();
  await state.evaluate(({ actions }) => actions.setRightDock('study'));
  await page.setViewportSize({ width: 1240, height: 800 });
  await expect
    .poll(() => measureTexts(page, '.mp-board', '[data-dizhi]'))
    .toMatchObject({ faults: [] });
});

test('in 三合, 身宫 and a second row of stars stand apart from their neighbours', async () => {
  await setSetting(page, 'mingpan.type', 'sanhe');
  const state = await appOf(page);
  for (const born of [
    // Ten stars stand beside 身宫.
    { year: 1988, month: 3, day: 17, hour: 6, minute: 45, gender: 'female' },
    // Fourteen stand in 巳.
    { year: 1963, month: 3, day: 20, hour: 1 },
  ] as const) {
    await openChart(page, { born });
    for (const height of [SMALLEST.height, 768])
      for (const panel of ['timeline', 'study'] as const) {
        await page.setViewportSize({ ...SMALLEST, height });
        await state.evaluate(({ actions }, key) => actions.setRightDock(key), panel);
        // Gives one number for each palace, the narrowest gap in CSS pixels. A palace without
        // marks and without a star below a status gives Infinity, the minimum of nothing, and so
        // passes.
        const gaps = () =>
          page.locator('.mp-board').evaluate((board) => {
            const boxes = (within: Element, selector: string) =>
              Array.from(within.querySelectorAll(selector), (each) => each.getBoundingClientRect());
            return Array.from(board.querySelectorAll('.mp-sanhe'), (palace) => {
              const [side] = boxes(palace, '.mp-sanhe-side');
              const marks = boxes(palace, '.mp-shen');
              const below = [...boxes(palace, '.mp-star'), ...marks];
              // A box counts as below a status if it shares some of its width and starts at most 5
              // pixels above its bottom edge. With a bottom of 100, a box at 97 gives -3 and fails
              // the test, while one at 95 belongs to the same row and is left out.
              const above = boxes(palace, '.mp-star-status').flatMap(({ left, right, bottom }) =>
                below
                  .filter((box) => box.top > bottom - 5 && box.left < right && box.right > left)
                  .map((box) => box.top - bottom),
              );
              return Math.min(...marks.map(({ bottom }) => side!.top - bottom), ...above);
            });
          });
        await expect.poll(async () => Math.min(...(await gaps()))).toBeGreaterThan(0.5);
      }
  }
});

test('a qimen board with all marks can be read, and grows with the font size', async () => {
  for (const key of [
    'qimen.showAnZhi',
    'qimen.showChangSheng',
    'qimen.showGongTip',
    'qimen.board.showJiLine',
  ] as const)
    await setSetting(page, key, '1');
  await setSetting(page, 'qimen.maStars', 'yi,tian,ding,year,day');
  await setSetting(page, 'qimen.kongWang', 'year,month,day,hour');
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('qimen'));
  for (const dish of ['zhuanpan', 'feipan']) {
    await setSetting(page, 'qimen.defaultDish', dish);
    await state.evaluate(({ actions }) => actions.addQimenTab({ askTime: '2024-06-18 22:10' }));
    // Holds, in order, the smallest window at 100, the large window at 100 and the large window at
    // 150.
    const smallest: number[] = [];
    for (const [window, size] of [
      [SMALLEST, '100'],
      [{ width: 1460, height: 905 }, '100'],
      [{ width: 1460, height: 905 }, '150'],
    ] as const) {
      await page.setViewportSize(window);
      await setSetting(page, 'app.fontScale', size);
      const read = () => measureTexts(page, '.qm-grid', '.qm-cell');
      await expect.poll(read, { message: `${dish} ${size}` }).toMatchObject({ faults: [] });
      smallest.push((await read()).smallest);
    }
    expect(smallest[0]).toBeGreaterThanOrEqual(10);
    // Entries 1 and 2 share a window, so the font scale alone accounts for the difference.
    expect(smallest[2]).toBeGreaterThan(smallest[1]!);
  }
  await setSetting(page, 'app.fontScale', '100');
});
