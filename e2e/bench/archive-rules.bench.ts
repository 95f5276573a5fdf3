/*
 * Measures how long the archive takes to bring ten thousand births into line with a changed rule,
 * and whether the page stays smooth meanwhile. The setting archive.birthRules serves as the
 * signal: its value changes when the archive has caught up.
 */
import { expect, test } from 'vitest';
import { figure } from '../../scripts/bench/figure';
import { startForTest } from '../harness';
import { fillArchive, madeUpPersons } from '../harness/archiveData';
import { folderOfTest } from '../harness/folders';

const PERSONS = 10_000;

test('another rule for the births of ten thousand persons', async () => {
  const userData = folderOfTest();
  fillArchive(userData, madeUpPersons(PERSONS));
  const app = await startForTest({ userData });
  const page = await app.page();
  const rules = () => page.evaluate(() => desk.db.getSetting('archive.birthRules'));
  // The first pass over the new archive must be over, or it would be counted as part of the first
  // choice.
  await expect.poll(rules, { timeout: 20_000 }).toBeTruthy();
  await page.getByTitle('设置').click();

  /** Chooses a rule; measures until the archive follows it, and the longest frame meanwhile. */
  const choose = (name: string) =>
    page.getByText(name, { exact: true }).evaluate(async (button: HTMLElement) => {
      const before = await desk.db.getSetting('archive.birthRules');
      const start = performance.now();
      let [last, longest, isDone] = [start, 0, false];
      const frame = () => {
        const now = performance.now();
        // A gap between two frames is as long as the page was held up, so the longest gap shows
        // the worst stutter.
        longest = Math.max(longest, now - last);
        last = now;
        if (!isDone) requestAnimationFrame(frame);
      };
      requestAnimationFrame(frame);
      button.click();
      // Starts with the old value, so it asks at least once. A rule that is already in force would
      // change nothing, and the loop would not end.
      for (let now = before; !now || now === before;)
        now = await desk.db.getSetting('archive.birthRules');
      isDone = true;
      return { whole: performance.now() - start, longest };
    }, undefined);
  const runs = [];
  // 早晚子时, 晚子时 and 闰月.
  for (const [section, ...rules] of [
    ['八字', '视为次日', '视为当日'],
    ['紫微', '视为当日', '视为当月'],
  ]) {
    await page.getByRole('tab', { name: section }).click();
    for (const rule of rules) runs.push(await choose(rule));
  }
  await app.quit();

  figure('all births by another rule', Math.max(...runs.map(({ whole }) => whole)), 'ms', 1500);
  figure('the longest frame meanwhile', Math.max(...runs.map(({ longest }) => longest)), 'ms', 50);
  expect(runs).toHaveLength(4);
});
