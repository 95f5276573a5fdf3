import { readFileSync } from 'node:fs';
import path from 'node:path';
import { buildLiuYaoChart } from '@vondrel/liuyao';
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { appOf } from '../harness/appState';
import { app, page, startForFile } from '../harness/forFile';
import { openChart, setSetting } from '../harness/openChart';

startForFile();

const WINDOWS = [
  { width: 1024, height: 700 },
  { width: 1920, height: 1080 },
  { width: 480, height: 640 },
];

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });

/** Exports the notes beside the board, and returns the pictures of the board in the document. */
async function exported(): Promise<Buffer[]> {
  const file = path.join(app.userData, 'notes.html');
  app.boxes.answer('saveFile', file);
  await button('导出').press('Enter');
  await page.getByRole('menuitem', { name: 'HTML' }).press('Enter');
  await page.getByText('已导出到').waitFor();
  await page.keyboard.press('Enter');
  const pictures = readFileSync(file, 'utf8').matchAll(/<img src="data:image\/png;base64,([^"]+)/g);
  return Array.from(pictures, ([, data]) => Buffer.from(data!, 'base64'));
}

/** The size of the smallest text of the board in points, measured while its picture is taken. */
const smallestText = () =>
  page
    .waitForFunction(
      () => {
        const sheet = document.querySelector<HTMLElement>('[data-paper]');
        if (!sheet?.style.transform) return undefined;
        const shown = sheet.getBoundingClientRect().width / sheet.offsetWidth;
        const sizes = Array.from(sheet.querySelectorAll('*'), (element) => {
          const isText = [...element.childNodes].some(
            (node) => node instanceof Text && node.data.trim(),
          );
          const isSeen = element.checkVisibility({ opacityProperty: true });
          if (!isText || !isSeen || element.closest('.pop')) return Infinity;
          const size = Number.parseFloat(getComputedStyle(element).fontSize);
          const drawing = element instanceof SVGGraphicsElement && element.getScreenCTM();
          return drawing ? (size * drawing.a) / shown : size;
        });
        return (Math.min(...sizes) * 186) / sheet.offsetWidth / (25.4 / 72);
      },
      undefined,
      { polling: 'raf' },
    )
    .then((found) => found.jsonValue());

async function addNote() {
  await page.locator('.note-field').fill('用神得令');
  await button('添加批注').click();
  await page.locator('.note-card').waitFor();
}

async function saveCase() {
  await button('保存案例').click();
  await page.getByRole('dialog').getByRole('button', { name: /^保存/ }).click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

async function openPerson(shushu: 'ziwei' | 'char8') {
  const uid = await page.evaluate(async () => {
    // Fourteen stars stand in one palace.
    const person = { name: '张三', gender: 1, bornDate: '1963-03-20 01:00' } as const;
    return (await desk.db.addPerson(person)).uid!;
  });
  const born = { year: 1963, month: 3, day: 20, hour: 1, minute: 0 };
  await openChart(page, { uid, shushu, born });
  await setSetting(page, 'mingpan.rightDock', 'notes');
}

const BOARDS = {
  async 三合() {
    await openPerson('ziwei');
    await page.getByRole('tab', { name: '三合' }).click();
    // The stars of a year have the smallest texts.
    await setSetting(page, 'mingpan.rightDock', 'timeline');
    for (const period of [0, 1])
      await page.locator('.timeline-section').nth(period).getByRole('button').nth(4).click();
    await setSetting(page, 'mingpan.rightDock', 'notes');
  },
  八字: () => openPerson('char8'),
  async 奇门() {
    await (
      await appOf(page)
    ).evaluate(({ actions }) => {
      actions.addQimenTab({ askTime: '2026-06-21 12:00' });
      actions.setPage('qimen');
    });
    await saveCase();
    await setSetting(page, 'qimen.dock', 'notes');
    await page.locator('.qm-plate button').nth(1).click();
  },
  async 六爻() {
    const cast = buildLiuYaoChart({
      askTime: '2026-02-10 10:30',
      method: 'MANUAL',
      question: '能否成交',
      category: '财运',
      yao: [6, 7, 8, 9, 7, 8],
    });
    await (
      await appOf(page)
    ).evaluate(({ actions }, chart) => {
      const { question, category, timeInfo } = chart;
      actions.addLiuYaoTab({ chart, askTime: timeInfo.solar, question, category });
      actions.setPage('liuyao');
    }, cast);
    // The page before it stays until this one is loaded, and has the same button.
    await page.locator('button.ly-row').first().waitFor();
    await saveCase();
    if (!(await page.locator('.side-panel').isVisible())) await button(/^批注/).click();
    await page.locator('button.ly-row').nth(2).click();
  },
};

const sizeOf = async (png: Buffer) => {
  const { width, height } = await sharp(png).metadata();
  return { width, height };
};

test.each(Object.entries(BOARDS))(
  'documents have the same readable board of %s from every window',
  async (name, open) => {
    await page.setViewportSize({ width: 1460, height: 905 });
    await open();
    await addNote();
    // 宫位详情 has a picture of its own.
    const count = name === '奇门' ? 2 : 1;
    const first: { width: number; height: number }[] = [];
    for (const size of WINDOWS) {
      await page.setViewportSize(size);
      const [text, pictures] = await Promise.all([smallestText(), exported()]);
      // A single board may be made smaller, to fit on a page with its text.
      const least = name === '八字' ? 0.77 : 0.9;
      expect(text).toBeGreaterThanOrEqual(count > 1 ? 6 : 6 / least);
      expect(pictures).toHaveLength(count);
      for (const [i, { width, height }] of (await Promise.all(pictures.map(sizeOf))).entries()) {
        first[i] ??= { width, height };
        expect(width).toBe(first[i].width);
        expect(Math.abs(height - first[i].height)).toBeLessThan(10);
      }
    }
  },
);

/**
 * The largest difference between the colours of two pictures. They are made smaller first, because
 * the browser may place the letters of a drawing a fraction of a pixel further on.
 */
async function difference(...pictures: [Buffer, Buffer]): Promise<number> {
  const small = (picture: Buffer) =>
    sharp(picture).resize({ width: 500 }).removeAlpha().raw().toBuffer();
  const [one, other] = await Promise.all([small(pictures[0]), small(pictures[1])]);
  expect(one.length).toBe(other.length);
  return one.reduce((most, value, i) => Math.max(most, Math.abs(value - other[i]!)), 0);
}

test('documents have the same board in every skin, while the page keeps its own', async () => {
  await page.setViewportSize({ width: 1460, height: 905 });
  const [light] = await exported();
  await setSetting(page, 'app.skin', 'dark');
  await setSetting(page, 'app.softMode', '1');
  const skin = () => page.evaluate(() => document.documentElement.dataset['skin']);
  const [meanwhile, dark] = await Promise.all([
    page.waitForSelector('[data-paper]').then(skin),
    exported(),
  ]);
  expect(meanwhile).toBe('dark');
  expect(dark).toHaveLength(1);
  expect(await difference(light!, dark[0]!)).toBeLessThan(40);
  await setSetting(page, 'app.skin', 'default');
  await setSetting(page, 'app.softMode', '0');
});

test('the page around a board stays as it is while its picture is taken', async () => {
  await page.setViewportSize({ width: 1460, height: 905 });
  const places = () =>
    page.evaluate(() =>
      ['.sidebar', '.note-field', '.dock-rail'].map((part) => {
        const { x, y } = document.querySelector(part)!.getBoundingClientRect();
        const seen = document.elementFromPoint(x + 5, y + 5)?.closest(part);
        return [x, y, seen !== null];
      }),
    );
  const before = await places();
  const [meanwhile] = await Promise.all([
    page.waitForSelector('[data-paper]').then(places),
    exported(),
  ]);
  expect(meanwhile).toEqual(before);
});

test('a board that was scrolled is where it was after an export', async () => {
  await page.setViewportSize({ width: 1024, height: 700 });
  const board = page.locator('.ly-chart-body');
  await board.evaluate((element) => (element.scrollTop = 90));
  await exported();
  expect(await board.evaluate((element) => element.scrollTop)).toBe(90);
});
