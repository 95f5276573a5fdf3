/*
 * Measures a liuyao board in two ways: the time from a click on a line until the drawing is
 * painted, and the work of typing into the feedback field beside it. The chart is built in the
 * test and wrapped so that reads of its lines are counted. The clicks come first, and the count is
 * read after them, so that it covers nothing but the typing. That part expects no redraw of board
 * or drawing.
 */
import { buildLiuYaoChart } from '@vondrel/liuyao';
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { appOf } from '../harness/appState';
import { typeLetters } from '../harness/measure';

test('choosing lines, and typing beside them', async () => {
  const app = await startForTest();
  const page = await app.page();
  const state = await appOf(page);
  const askTime = '2024-02-10 10:30';
  const chart = buildLiuYaoChart({ askTime, method: 'MANUAL', yao: [6, 9, 7, 8, 6, 9] });
  // Board and drawing read `yaoList` at each render, so the reads count their renders. `toJSON`
  // keeps them from being counted when the tab is stored.
  const draws = await state.evaluateHandle(
    ({ actions }, [cast, time]) => {
      const counted = { times: 0 };
      const watched = {
        ...cast,
        // This getter comes after the spread and so replaces the plain `yaoList` copied from
        // `cast`; the lines it returns are the original ones.
        get yaoList() {
          counted.times++;
          return cast.yaoList;
        },
        toJSON: () => cast,
      };
      // The new tab's id is needed to mark it as saved. The page is switched last, when tab and
      // dock are already set.
      const id = actions.addLiuYaoTab({ askTime: time, chart: watched });
      actions.updateLiuYaoTab(id, { savedUid: 'ly_1' });
      actions.setSettingValue('liuyao.dock', 'notes');
      actions.setPage('liuyao');
      return counted;
    },
    [chart, askTime] as const,
  );
  await page.locator('.ly-board').waitFor();

  const clicks = await page.evaluate(async () => {
    const painted = new MessageChannel();
    const rows = [...document.querySelectorAll<HTMLElement>('button.ly-row')];
    const times: number[] = [];
    for (let click = 0; click < 60; click++) {
      // A random pause, because a user's clicks fall at any point between two frames.
      await new Promise((done) => setTimeout(done, 30 + Math.random() * 40));
      const start = performance.now();
      rows[click % 6]?.click();
      // A frame callback runs before its frame is painted. The message posted from it arrives as a
      // task of its own, so the clock stops after the painting and not before.
      await new Promise((done) => {
        painted.port1.onmessage = done;
        requestAnimationFrame(() => painted.port2.postMessage(null));
      });
      // A click that leaves no drawing on the page adds no time, so the check for 60 times below
      // also proves that a drawing followed each click.
      if (document.querySelector('.ly-rel')) times.push(performance.now() - start);
    }
    return times;
  });

  const before = await draws.evaluate(({ times }) => times);
  await page.locator('.ly-feedback textarea').focus();
  const letters = (await typeLetters(page, '应'.repeat(60))).work;
  const redraws = (await draws.evaluate(({ times }) => times)) - before;
  await app.quit();

  figure('from the click on a line to its painted drawing', percentile(clicks, 0.5), 'ms', 50);
  figure('a letter typed into 验卦', percentile(letters, 0.5), 'ms', 8);
  figure('redraws of board and drawing for 60 letters', redraws, 'times', 0);
  expect([clicks.length, letters.length]).toEqual([60, 60]);
  // The getter must have been read by now; otherwise zero redraws would mean that the counter
  // isn't connected.
  expect(before).toBeGreaterThan(0);
  expect(redraws).toBe(0);
});
