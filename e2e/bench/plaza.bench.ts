/*
 * Measures a topic with 200 responses and a chart: opening it, typing a reply beside it, and
 * dragging the pane. The topic is created through `desk` as the signed-in user, so `signIn` has to
 * come before the draft, and the draft before its publication and responses. Typing and dragging
 * each run inside `drawnAgain`, which gives the number of elements drawn again meanwhile. Both
 * numbers must be zero.
 */
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { signIn, startForTest, startOnline } from '../harness';
import { appOf } from '../harness/appState';
import { drawnAgain, typeLetters } from '../harness/measure';

const RESPONSES = 200;

test('a topic with many responses and a chart', async () => {
  const service = await startOnline();
  const app = await startForTest({ env: service.env });
  const page = await app.page();
  await signIn(page, service);
  await page.evaluate(async (count) => {
    const { consultNo } = await desk.community.saveDraft({
      title: '很多回答',
      description: '都在这里。',
      consultMode: 'PAID_CONSULT',
      studyField: 'ZIWEI',
      consultFee: 100,
      fateInfo: {
        fateName: '张三',
        gender: 1,
        dateType: 0,
        leapMonth: 0,
        solarDate: '1984-02-04 23:30',
        lunarDate: '1984-01-03 23:30',
        eightChar: '',
        remark: '',
      },
    });
    await desk.community.publish(consultNo);
    // The responses are sent one after another, each waiting for the one before.
    for (let n = 0; n < count; n++)
      await desk.community.respond({
        consultNo,
        content: `第 ${n} 条：${'很有道理。'.repeat(12)}`,
      });
  }, RESPONSES);
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('plaza'));
  await page.getByText('很多回答').waitFor();

  const opened = await page.evaluate(async () => {
    const start = performance.now();
    document.querySelector<HTMLElement>('.plaza-card')!.click();
    // The topic counts as opened when both a response and a palace of the chart are in the
    // document, whichever comes last.
    while (!document.querySelector('.response') || !document.querySelector('.mp-palace'))
      await new Promise(requestAnimationFrame);
    return performance.now() - start;
  });
  // Let the board settle, so that its first renders don't count.
  await page.waitForTimeout(300);

  // `drawnAgain` returns its own count, so the times of the letters leave the callback through
  // this variable.
  let keys: number[] = [];
  const typed = await drawnAgain(page, '.response-text, .mp-palace', async () => {
    await page.getByLabel('回复', { exact: true }).focus();
    keys = (await typeLetters(page, '字'.repeat(60))).work;
  });
  const moved = await drawnAgain(page, '.mp-palace', async () => {
    const { x, y } = (await page.locator('.study-pane').boundingBox())!;
    // The pane is grabbed near its upper left corner and pulled 220 pixels to the left and 48
    // down, in 30 small moves as a hand would make them.
    await page.mouse.move(x + 20, y + 12);
    await page.mouse.down();
    await page.mouse.move(x - 200, y + 60, { steps: 30 });
    await page.mouse.up();
  });
  const texts = await page.locator('.response-text').count();
  await app.quit();
  await service.close();

  figure(`a topic with ${texts} responses opened`, opened, 'ms', 200);
  figure('a letter typed beside them', percentile(keys, 0.5), 'ms', 4);
  figure('responses and palaces drawn again for 60 letters', typed, 'times', 0);
  figure('palaces drawn again while the pane moved', moved, 'times', 0);
  // The number of responses is checked along with the redraws, because on an empty topic nothing
  // could be drawn again.
  expect([texts, typed, moved]).toEqual([RESPONSES, 0, 0]);
});
