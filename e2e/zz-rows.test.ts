/*
 * Prints which of three chart styles change their drawing when a single settings row is changed.
 * It first records the canvas HTML of each style with empty settings, then draws all three again
 * for each row and compares the strings. Nothing is asserted: the result is the console output.
 */
import { test } from 'vitest';
import { appOf } from './appState';
import { startApp } from './harness';
import { openChart } from './openChart';
import { FEIXING_ROWS, SANHE_ROWS, SIHUA_ROWS } from '../renderer/src/pages/settings/ziwei/rows';

test('x', async () => {
  const app = await startApp();
  const page = await app.page();
  const born = { year: 1990, month: 5, day: 10, hour: 9, minute: 30 };
  await openChart(page, { name: '晚子', born });
  await page.locator('.mp-board').waitFor();
  const state = await appOf(page);
  // Applies one style with just the given settings, repeats the same clicks and returns the canvas
  // HTML, so two results differ only through style or settings.
  const look = async (style: string, settings: Record<string, string>) => {
    await state.evaluate(({ store, actions }, [kind, map]) => {
      store.set({ settings: map as never });
      actions.setPanType(kind as never);
    }, [style, settings] as const);
    await page.evaluate(() => new Promise((r) => requestAnimationFrame(() => setTimeout(r, 30))));
    const d = page.locator('.timeline-panel, .tl').first();
    void d;
    // A style without such a button is let through, and the drawing is still compared.
    await page.getByRole('button', { name: /2023/ }).first().click().catch(() => {});
    await page.locator('[data-dizhi=寅]').click({ position: { x: 60, y: 60 } });
    // Moves the pointer off the board so that hover effects don't enter the HTML.
    await page.mouse.move(5, 700);
    await page.evaluate(() => new Promise((r) => requestAnimationFrame(() => setTimeout(r, 60))));
    return page.evaluate(() => document.querySelector('.canvas-area')!.outerHTML);
  };
  console.log(await page.locator('.dock, aside').allTextContents());
  const base: Record<string, string> = {};
  for (const s of ['sanhe', 'sihua', 'feixing']) base[s] = await look(s, {});
  for (const [own, rows] of [['sanhe', SANHE_ROWS], ['sihua', SIHUA_ROWS], ['feixing', FEIXING_ROWS]] as const)
    for (const row of rows) {
      const offs = ['mingpan.sanhe.showZhuanGong','mingpan.sanhe.showLaiYin','mingpan.starAllBlack','mingpan.sihua.lineOverCenterText','mingpan.sihua.zihuaSpread'];
      // Picks a value unlike the default: for a list, a later entry other than none, with letter
      // allowed only for the shengNianMark rows of sihua and feixing; for a switch, 1 if listed in
      // `offs`, else 0.
      const value = row.values ? row.values.find(([v], i) => i > 0 && v !== 'none' && v!=='letter' || (own === 'sihua' && row.key.endsWith('shengNianMark') && v === 'letter') || (own==='feixing' && row.key.endsWith('shengNianMark') && v === 'letter'))![0] : offs.includes(row.key) ? '1' : '0';
      const changed = [];
      for (const s of ['sanhe', 'sihua', 'feixing']) if ((await look(s, { [row.key]: value })) !== base[s]) changed.push(s);
      // The arrow marks rows whose effect isn't limited to their own style: a sanhe row that
      // changes sanhe and sihua gives "sanhe,sihua" and is marked.
      console.log(own, row.label, row.key, value, '→', changed.join(' ') || 'NONE', changed.join() === own ? '' : '   <<<<');
    }
  await app.quit();
}, 300000);
