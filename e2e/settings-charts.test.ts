/*
 * Checks in the running application that a changed day rule for late births redraws the open Zi
 * Wei chart. Before the test, start fills app and page, which the helpers read when they are
 * called. placesOf and center go to the chart before they read, so they work straight after open
 * and pick have used the settings.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { appOf } from './appState';
import { type RunningApp, startApp } from './harness';
import { openChart } from './openChart';

const userData = mkdtempSync(path.join(tmpdir(), 'vondrel-settings-'));
let app: RunningApp;
let page: Page;

async function start() {
  app = await startApp({ userData });
  page = await app.page();
}
beforeAll(start);
afterAll(async () => {
  await app.quit();
  rmSync(userData, { recursive: true, force: true, maxRetries: 5 });
});

const tab = (name: string) => page.getByRole('tab', { name, exact: true });
/** Opens a section of the settings and one of its tabs. */
async function open(section: string, part?: string) {
  await page.getByTitle('设置', { exact: true }).click();
  await tab(section).click();
  if (part) await page.getByRole('tabpanel').getByRole('tab', { name: part, exact: true }).click();
}
const pick = (row: string, value: string) =>
  page.getByRole('radiogroup', { name: row }).getByRole('radio', { name: value }).click();
const chart = async () =>
  (await appOf(page)).evaluate(({ actions }) => actions.setPage('chart'));
/** The branches in whose palaces this text stands. */
async function placesOf(text: string): Promise<string> {
  await chart();
  // nth counts from 0, so this waits for the twelfth cell. evaluateAll does not wait by itself and
  // could read a half-drawn board.
  await page.locator('[data-dizhi]').nth(11).waitFor();
  const places = page.locator('[data-dizhi]').filter({ hasText: text });
  const branches = await places.evaluateAll((cells) =>
    cells.map((cell) => (cell as HTMLElement).dataset['dizhi']),
  );
  // Joined into one string, a match with a single branch also proves that the text stands in no
  // other palace.
  return branches.sort().join('');
}
const center = async () => (await chart(), page.locator('.mp-center-data').textContent());

test('the rules of a Zi Wei chart', async () => {
  // At 23:30 the rule decides the day: counted to the same day, the lunar date is 四月十六.
  const born = { year: 1990, month: 5, day: 10, hour: 23, minute: 30 };
  await openChart(page, { name: '晚子', born });
  expect(await placesOf('紫微')).toBe('卯');
  await open('紫微');
  await pick('晚子时(23-24点)', '视为当日');
  expect(await placesOf('紫微')).toBe('巳');
  expect(await center()).toContain('四月十六');
});
