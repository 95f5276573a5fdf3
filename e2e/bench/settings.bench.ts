/*
 * Measures the brightness table of the settings, which has 816 select fields: how long it takes to
 * appear, and how long a change to one field takes to be painted. Nine visits run inside the page,
 * each leaving the tab, coming back and changing one field.
 */
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { startForTest } from '../harness';

test('the brightness table', async () => {
  const app = await startForTest();
  const page = await app.page();
  await page.getByTitle('设置').click();
  await page.getByRole('tab', { name: '紫微' }).click();
  await page.getByRole('tab', { name: '庙旺' }).waitFor();

  const { opened, changed } = await page.evaluate(async () => {
    const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done, 0)));
    const tab = (name: string) =>
      [...document.querySelectorAll<HTMLElement>('[aria-label=紫微设置] [role=tab]')].find(
        ({ textContent }) => textContent === name,
      )!;
    const fields = () => document.querySelectorAll<HTMLSelectElement>('.brightness select');
    const times = { opened: [] as number[], changed: [] as number[] };
    for (let visit = 0; visit < 9; visit++) {
      tab('星曜').click();
      // The old fields must be gone, or the count of 816 would be reached before the new table
      // exists.
      while (fields().length > 0) await painted();
      const start = performance.now();
      tab('庙旺').click();
      while (fields().length < 816) await painted();
      await painted();
      times.opened.push(performance.now() - start);

      // A different field at each visit, from 0 to 640 in steps of 80, so the index stays below
      // 816.
      const field = fields()[visit * 80]!;
      const begun = performance.now();
      // The new value differs from the old in either case, so each visit makes a real change.
      field.value = field.value === '陷' ? '庙' : '陷';
      // Setting a value from a script fires no event. This one bubbles, so that listeners further
      // up hear it as well.
      field.dispatchEvent(new Event('change', { bubbles: true }));
      await painted();
      times.changed.push(performance.now() - begun);
    }
    return times;
  });
  await app.quit();

  figure('庙旺, from the click to its 816 fields', percentile(opened, 0.5), 'ms', 400);
  figure('a changed field', percentile(changed, 0.5), 'ms', 50);
  expect(opened).toHaveLength(9);
});
