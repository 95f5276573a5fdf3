/*
 * Measures the knowledge page with much data: a pack of 5,000 entries, a pack with a 50 MB book,
 * and 2,000 notes of the user. Packs are published to a local service and downloaded through the
 * app, while notes are saved directly through `desk`. Both list tests switch to another view and
 * back for nine rounds and take the median. The large download is judged by something else, namely
 * how long small requests wait while it runs.
 */
import type { RawPackEntry } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { publishPack } from '../../service/packs';
import { startForTest, startOnline } from '../harness';
import { appOf } from '../harness/appState';
import { openingTime, typeLetters } from '../harness/measure';

const ENTRIES = 5000;
const LARGE = 50 * 1024 * 1024;

/**
 * The number appears in the section title and in the text, so entries differ, while the tags `类0`
 * to `类39` are each shared by 125 of the 5,000.
 */
const entry = (n: number): RawPackEntry => ({
  id: String(n),
  section: `第${n}条`,
  originalText: '命宫在午，七杀独坐，三方见破军贪狼。'.repeat(6),
  vernacularText: `大意是先看三方，再看四化；第 ${n} 条另有一说。`.repeat(8),
  tags: ['七杀', '格局', `类${n % 40}`],
  starNames: ['七杀'],
});

test('the knowledge page with large packs', async () => {
  const service = await startOnline();
  const entries = Array.from({ length: ENTRIES }, (_, n) => entry(n));
  publishPack(service.db, { packId: 'many', version: '1', content: { name: '五千条', entries } });
  const app = await startForTest({ env: service.env });
  const page = await app.page();
  await page.evaluate(() => desk.pack.download('many'));
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('kb'));
  await page.getByRole('tab', { name: '我的词条' }).click();
  const pack = (name: string) => page.getByTitle(name, { exact: true });
  const openings: number[] = [];
  for (let round = 0; round < 9; round++) {
    await pack('十二天将').click();
    // The old list must have left the document, or `openingTime` would meet its entries at once.
    await page.locator('.kb-entry').first().waitFor({ state: 'detached' });
    openings.push(await openingTime(pack('五千条'), '.kb-entry'));
  }
  await page.getByRole('searchbox').focus();
  const letters = (await typeLetters(page, '第499另有一说'.repeat(3), 4)).painted;

  // A book of 50 MB, nearly all of it text.
  const paras = Array.from(
    { length: 50 },
    () => ({ kind: 'text', text: 'a'.repeat(LARGE / 50) }) as const,
  );
  const book = { title: '大书', chapters: [{ no: 1, sections: [{ paras }] }] };
  publishPack(service.db, { packId: 'large', version: '1', content: { name: '大书', book } });
  const waits = await page.evaluate(async () => {
    let isDone = false;
    const stages = new Set<number>();
    // The listener is registered before the download starts, so that an early stage isn't missed.
    desk.pack.onProgress(({ stage }) => stages.add(stage));
    // `finally` ends the loop below after a failure too; awaiting `download` afterwards then
    // passes the error on to the test.
    const download = desk.pack.download('large').finally(() => (isDone = true));
    const answers: number[] = [];
    // One request at a time: the next is sent when the last is answered, so a blocked main process
    // shows up as one long wait.
    while (!isDone) {
      const start = performance.now();
      await desk.db.getSetting('app.skin');
      // The main process is idle until the manifest has arrived, so earlier times don't count.
      if (stages.size > 0) answers.push(performance.now() - start);
    }
    await download;
    return answers;
  });
  await app.quit();
  await service.close();

  figure('5,000 entries, from the click to their list', percentile(openings, 0.5), 'ms', 300);
  figure('a letter in their search', percentile(letters, 0.5), 'ms', 50);
  figure('another request while 50 MB are downloaded, the slowest', Math.max(...waits), 'ms', 50);
  // The slowest of a handful of answers would say little, and `Math.max` of an empty list is
  // -Infinity, which would pass for a very good figure.
  expect(waits.length).toBeGreaterThan(10);
});

test('2,000 notes', async () => {
  const app = await startForTest();
  const page = await app.page();
  await page.evaluate(async () => {
    const body = '紫微在命，辅弼来夹，三方四正会吉。'.repeat(30);
    const save = (_: unknown, n: number) =>
      desk.kb.saveEntry({ id: `n${n}`, level: 'self', title: `第${n}条`, body });
    // The saves are started together, and all must have succeeded before the page is opened.
    await Promise.all(Array.from({ length: 2000 }, save));
  });
  const state = await appOf(page);
  await state.evaluate(({ actions }) => actions.setPage('kb'));
  const tab = (name: string) => page.getByRole('tab', { name });
  const openings: number[] = [];
  for (let round = 0; round < 9; round++) {
    await tab('我的书籍').click();
    await page.locator('.kb-entry').first().waitFor({ state: 'detached' });
    openings.push(await openingTime(tab('我的笔记'), '.kb-entry'));
  }
  // The last item of the list is the note saved with n = 0.
  await page.getByRole('listbox').press('End');
  const title = page.getByRole('textbox', { name: '标题' });
  // The editor may still show another note right after the key press. Typing before the title has
  // changed would measure the wrong one.
  await expect.poll(() => title.inputValue()).toBe('第0条');
  await page.getByRole('textbox', { name: '正文' }).focus();
  const letters = (await typeLetters(page, '机月同梁作吏人'.repeat(3))).painted;

  figure('2,000 notes, from the click to their list', percentile(openings, 0.5), 'ms', 200);
  figure('a letter in the oldest of them', percentile(letters, 0.5), 'ms', 50);
});
