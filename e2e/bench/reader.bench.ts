/*
 * Measures opening a book at a long chapter and turning to the next. The book is published to a
 * local service and downloaded before the clock starts, so neither is part of the times. Nine
 * visits run inside the page, each from the home page to chapter one and on to chapter two, and
 * the medians are reported.
 */
import { expect, test } from 'vitest';
import { figure, percentile } from '../../scripts/bench/figure';
import { publishPack } from '../../service/packs';
import { startForTest, startOnline } from '../harness';
import { appOf } from '../harness/appState';

const LETTERS = 50_000;
const LINE = '天地之间，一气流行，分而为阴阳，散而为五行。'.repeat(6);

test('a long chapter', async () => {
  const service = await startOnline();
  // `LINE` has 22 × 6 = 132 characters, so 50,000 letters need 379 paragraphs. Every fourth one is
  // a quotation.
  const paras = Array.from({ length: Math.ceil(LETTERS / LINE.length) }, (_, i) => ({
    kind: i % 4 === 3 ? ('quote' as const) : ('text' as const),
    text: `${i} ${LINE}`,
  }));
  const chapter = (no: number) => ({ no, title: `长章 ${no}`, sections: [{ paras }] });
  // With nine chapters no number has two digits. A tenth would break the search for 长章 1, since 长章
  // 10 contains it.
  publishPack(service.db, {
    packId: 'long',
    version: '1',
    content: { name: '长篇', book: { chapters: [1, 2, 3, 4, 5, 6, 7, 8, 9].map(chapter) } },
  });
  const app = await startForTest({ env: service.env });
  const page = await app.page();
  await page.evaluate(() => desk.pack.download('long'));
  const state = await appOf(page);

  const times = await state.evaluate(async ({ actions }) => {
    const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done, 0)));
    const heading = () => document.querySelector('.br-chapter h2')?.textContent ?? '';
    // The title tells when the wanted chapter is there; one more round then lets it be painted
    // before the clock is read.
    const until = async (start: number, title: string) => {
      while (!heading().includes(title)) await painted();
      await painted();
      return performance.now() - start;
    };
    const opened: number[] = [];
    const turned: number[] = [];
    for (let visit = 0; visit < 9; visit++) {
      actions.setPage('home');
      // `heading` is empty when no chapter is shown. Without this wait the heading of the last
      // visit could still be on the page when the clock starts.
      while (heading()) await painted();
      let start = performance.now();
      // The book and chapter are chosen before the page is switched, so the reader opens with
      // them. Chapter 0 is the one titled 长章 1.
      actions.setBookReadFocus({ assetId: 'long', name: '', from: 'market', chapter: 0 });
      actions.setPage('bookread');
      opened.push(await until(start, '长章 1'));
      start = performance.now();
      document.querySelector<HTMLElement>('.br-pager > button:last-child')!.click();
      turned.push(await until(start, '长章 2'));
    }
    return { opened, turned };
  });
  await app.quit();
  await service.close();

  figure(`a book, opened at ${LETTERS} letters`, percentile(times.opened, 0.5), 'ms', 100);
  figure('its next chapter', percentile(times.turned, 0.5), 'ms', 100);
  expect(times.turned).toHaveLength(9);
});
