/*
 * Exports documents through `desk.export.run` in the page and reads them back the way a recipient
 * would: PDFs by their text, HTML files in a separate browser, pictures by their pixels and their
 * QR code. `exportAs` prepares the file box, sends one request and returns the answer with the
 * path. That path depends only on the format, so the next export of the same format overwrites the
 * file, and a test has to read it before then. The layout tests use plain red boards and repeated
 * words of chosen length, then check which words end up on which page and at what size.
 */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { type ExportRequest, PICTURE_DENSITY } from '@vondrel/bridge';
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { chromium } from 'playwright-core';
import decodeQR from 'qr/decode.js';
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { mdToHtml } from '../../renderer/src/answers/html/blocksToHtml';
import { findBrowser } from '../../shell/src/browser/find';
import { brokenNames } from '../harness/brokenNames';
import { letReadClipboard } from '../harness/clipboard';
import { folderOfFile } from '../harness/folders';
import { app, page, startForFile } from '../harness/forFile';

const SITE = 'https://www.vondrel.example';

const folder = folderOfFile();

startForFile();

/**
 * The heading appears once, and `count` sets only the number of notes, so it controls the length
 * of the document.
 */
const notes = (count: number) =>
  `<h2 class="sec-title">批注</h2>${'<section class="note"><div>事业宫有禄</div></section>'.repeat(count)}`;

async function exportAs(format: ExportRequest['format'], more: Partial<ExportRequest> = {}) {
  const filePath = path.join(folder, `document.${format}`);
  app.boxes.answer('saveFile', filePath);
  const request = { format, title: '张三 · 批注', charts: [], bodyHtml: notes(2), scene: 'note' };
  // The function runs in the page and cannot see variables from here, so the request is passed as
  // an argument. Fields in `more` replace the defaults, but the path and the file box always
  // follow `format`.
  const answer = await page.evaluate((sent) => desk.export.run(sent), { ...request, ...more });
  return { answer, filePath };
}

const boardPicture = async (width: number, height: number) => {
  // The size is in pixels of the picture. Documents show it at half of that, so 1200 becomes 600
  // on the page.
  const create = { width, height, channels: 3 as const, background: 'red' };
  const png = await sharp({ create }).png().toBuffer();
  return `data:image/png;base64,${png.toString('base64')}`;
};

async function readPdf(file: string) {
  const document = await getDocument({ data: new Uint8Array(readFileSync(file)) }).promise;
  const pages = Array.from({ length: document.numPages }, async (_, index) => {
    // Pages are counted from 1 in a PDF. Some items only mark structure and have no `str`. The
    // rest are joined without spaces, so the patterns in the tests expect neighbouring texts to
    // touch.
    const { items } = await (await document.getPage(index + 1)).getTextContent();
    return items.map((item) => ('str' in item ? item.str : '')).join('');
  });
  const { info } = await document.getMetadata();
  const { Title: title, Creator: creator } = info as { Title?: string; Creator?: string };
  return { title, creator, pages: await Promise.all(pages) };
}

/** Reads the QR code in the lower left corner of a picture, as a phone would. */
async function readQr(png: string | Buffer): Promise<string> {
  const { width, height } = await sharp(png).metadata();
  // At most 800 pixels each way are cut out, and less if the picture is smaller, since `extract`
  // fails outside the picture. The decoder gets four bytes for each pixel, hence the alpha
  // channel.
  const side = Math.min(800, height);
  const { data, info } = await sharp(png)
    .extract({ left: 0, top: height - side, width: Math.min(800, width), height: side })
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  return decodeQR({ width: info.width, height: info.height, data });
}

test('the HTML file loads nothing from elsewhere and runs no scripts', async () => {
  // If the handler or the script ran, the title would become 1 or 2 and the check of the title
  // would fail. The paragraph shows that harmless content is kept.
  const foreign =
    '<img src="https://elsewhere.example/a.png" onerror="document.title = 1">' +
    '<script>document.title = 2</script><p id="kept">甲</p>';
  const charts = [{ dataUrl: await boardPicture(1200, 800) }];
  const { answer, filePath } = await exportAs('html', { bodyHtml: foreign, charts });
  expect(answer).toEqual({ ok: true, filePath, bytes: readFileSync(filePath).length });

  const browser = await chromium.launch({ executablePath: findBrowser() });
  const reader = await browser.newPage();
  const asked: string[] = [];
  // Listening has to start before `goto`, or the first answers would be missed. Pictures inside
  // the file have `data:` addresses and are left out of the comparison.
  reader.on('response', (response) => asked.push(response.url()));
  const address = pathToFileURL(filePath).href;
  await reader.goto(address);
  expect(await reader.textContent('#kept')).toBe('甲');
  expect(await reader.title()).toBe('张三 · 批注');
  expect(asked.filter((url) => !url.startsWith('data:'))).toEqual([address]);
  // The picture has two pixels for each pixel of the page, so it is shown at half its width.
  expect((await reader.locator('figure img').boundingBox())?.width).toBeCloseTo(600, 0);
  await browser.close();
});

test('a PDF has its title, the whole board below it, and page numbers', async () => {
  const dataUrl = await boardPicture(900, 2400);
  // The title has characters with a meaning in HTML. They must come out as typed, both on the page
  // and in the properties of the PDF.
  const { filePath } = await exportAs('pdf', {
    title: '<甲> & 乙',
    charts: [{ dataUrl, caption: '命盘' }],
  });
  const { title, creator, pages } = await readPdf(filePath);
  expect([title, creator]).toEqual(['<甲> & 乙', 'Vond']);
  // A board higher than a page is scaled down to fit on the first one.
  expect(pages).toHaveLength(2);
  // The caption directly before the footer shows that nothing else follows the board on the first
  // page. The notes come on the second.
  expect(pages[0]).toMatch(/^<甲> & 乙.*命盘Vond · 本地导出 1\/2$/);
  expect(pages[1]).toContain('事业宫有禄');
});

// The patterns run over the text of the first page, and `(?!…)` demands that a word does not
// follow. The second and third case have pictures of the same size and differ in `isBazi`: with it
// the board, the note and the code share the page, without it the code has to go.
test.each([
  ['a board and a short note are', ['命盘'], 2040, /命盘.*事业宫有禄.*扫码访问/],
  ['a higher board of 八字 and a short note are', ['八字'], 2379, /八字.*事业宫有禄.*扫码访问/],
  // They would be too small to read.
  ['a higher board without the code is', ['命盘'], 2379, /命盘.*事业宫有禄(?!.*扫码访问)/],
  ['one of two boards is', ['甲方', '乙方'], 2040, /甲方(?!.*乙方)/],
] as const)('%s on the first page of a PDF', async (_, captions, height, first) => {
  const dataUrl = await boardPicture(2109, height);
  const { filePath } = await exportAs('pdf', {
    charts: captions.map((caption) => ({ dataUrl, caption, isBazi: caption === '八字' })),
    bodyHtml: notes(1),
  });
  const { pages } = await readPdf(filePath);
  expect(pages[0]).toMatch(first);
});

test('a reading stays below its board if only the code has no room there', async () => {
  const charts = [{ dataUrl: await boardPicture(1400, 1000) }];
  // Nine lines still fit below this board, but not together with the code. The code alone moves to
  // the second page, and the reading must not move with it.
  const bodyHtml = `<section class="note">${'<p>事业宫有禄</p>'.repeat(9)}</section>`;
  const { filePath } = await exportAs('pdf', { charts, bodyHtml });
  const { pages } = await readPdf(filePath);
  expect(pages.map((text) => [text.includes('有禄'), text.includes('扫码访问')])).toEqual([
    [true, false],
    [false, true],
  ]);
});

test('a wide table is not cut off', async () => {
  const cells = '<td>Description</td>'.repeat(19) + '<td style="background: red">End</td>';
  const bodyHtml = `<table><tr>${cells}</tr></table>`;
  const { filePath } = await exportAs('pdf', { bodyHtml });
  const document = await getDocument({ data: new Uint8Array(readFileSync(filePath)) }).promise;
  const { items } = await (await document.getPage(1)).getTextContent();
  // The last of the twenty cells is the one that would be lost at the right edge. `transform[4]`
  // is the horizontal position of its text in points, and an A4 page is 595 points wide.
  const end = items.find((item) => 'str' in item && item.str.startsWith('E'));
  expect((end as { transform: number[] }).transform[4]).toBeLessThan(560);

  const picture = await exportAs('png', { bodyHtml });
  const { data, info } = await sharp(picture.filePath)
    .removeAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  expect(info.width).toBe(1240 * PICTURE_DENSITY);
  // Red is used for the last cell alone here, as no board is sent. Finding it shows that the cell
  // is in the picture, although the width stays fixed.
  expect(data.includes(Buffer.from([255, 0, 0]))).toBe(true);
});

test('names in a table stay whole beside a long sentence, on paper and on a phone', async () => {
  const names = ['命宫化禄', '庚申', '12-21', '中吉', '夫妻', '紫微', '丁未'];
  const sentence = '命宫化忌入迁移，外出多是非，宜守不宜攻。'.repeat(3);
  const head = `|${names.join('|')}|星曜|说明|`;
  const bodyHtml = mdToHtml(`${head}\n|---|\n|${names.join('|')}|天府、左辅|${sentence}|`);
  const pdf = await exportAs('pdf', { bodyHtml });
  const document = await getDocument({ data: new Uint8Array(readFileSync(pdf.filePath)) }).promise;
  const { items } = await (await document.getPage(1)).getTextContent();
  const texts = items.map((item) => ('str' in item ? item.str : ''));
  // A name broken over two lines comes out of the PDF as two items, so it would not be found whole
  // in the list.
  expect(names.filter((name) => !texts.includes(name))).toEqual([]);

  const { filePath } = await exportAs('html', { bodyHtml });
  const browser = await chromium.launch({ executablePath: findBrowser() });
  const phone = await browser.newPage({ viewport: { width: 390, height: 800 } });
  await phone.goto(pathToFileURL(filePath).href);
  // The long sentence may wrap, and it must be the only text that does.
  expect(await brokenNames(phone)).toEqual([sentence]);
  // Only the table scrolls sideways.
  expect(await phone.evaluate(() => globalThis.document.documentElement.scrollWidth)).toBe(390);
  await browser.close();
});

test('a table with a sentence for each of the twelve palaces can be read on paper', async () => {
  // Thirteen equal cells make a row: one for the first column and twelve for the palaces.
  const row = (cell: string) => `|${Array(13).fill(cell).join('|')}|`;
  const bodyHtml = mdToHtml(`${row('命宫')}\n|---|\n${row('化忌入迁移，外出多是非，宜守不宜攻')}`);
  const { filePath } = await exportAs('pdf', { bodyHtml });
  const document = await getDocument({ data: new Uint8Array(readFileSync(filePath)) }).promise;
  const { items } = await (await document.getPage(1)).getTextContent();
  const heights = items.flatMap((item) =>
    'str' in item && item.str === '命宫' ? [item.height] : [],
  );
  // Thirteen whole headings also show that none was broken in two. The height of an item is its
  // type size in points, so the limit of 7 keeps a table that was made smaller readable.
  expect(heights).toHaveLength(13);
  expect(Math.min(...heights)).toBeGreaterThan(7);
});

test('the first column of a wide table takes no more room than its names need', async () => {
  const heights: number[] = [];
  // The table is made smaller until it fits the paper, so the size of 命宫 tells how wide it was
  // before. With four characters in the first column it shrinks more than with two. A fixed width
  // for that column would give equal sizes and fail the test, which relies on the longer name
  // coming first.
  for (const name of ['大限四化', '四化']) {
    const bodyHtml = mdToHtml(
      `|${name}${'|命宫'.repeat(12)}|\n|---|\n|${name}${'|禄'.repeat(12)}|`,
    );
    const { filePath } = await exportAs('pdf', { bodyHtml });
    const document = await getDocument({ data: new Uint8Array(readFileSync(filePath)) }).promise;
    const { items } = await (await document.getPage(1)).getTextContent();
    const other = items.find((item) => 'str' in item && item.str === '命宫');
    heights.push((other as { height: number }).height);
  }
  expect(heights[1]).toBeGreaterThan(heights[0]!);
});

const turn = (role: 'user' | 'ai', body: string) =>
  `<section class="turn turn-${role}"><div class="turn-body">${body}</div></section>`;
const lines = (count: number) => '<p>化禄</p>'.repeat(count);

// The body of each case consists of 化禄, apart from one heading, so a page without that word holds
// little more than a heading or the code. The counts are tied to the height of a page, and a
// change of type size or margins may call for new ones.
test.each([
  [
    'a board as text',
    `<section style="break-inside:avoid"><pre>${'化禄\n'.repeat(45)}</pre></section>`,
  ],
  [
    'a table below its heading',
    turn('ai', `<h2>四化</h2><table>${'<tr><td>化禄</td></tr>'.repeat(26)}</table>`),
  ],
  ['an answer that stays with its question', turn('user', lines(12)) + turn('ai', lines(15))],
  // Without other text, the code at the end would need a third page.
  ['a text that ends with the second page', turn('ai', lines(56))],
])('no page of a PDF is left almost empty by %s', async (_, bodyHtml) => {
  const { filePath } = await exportAs('pdf', { bodyHtml });
  const { pages } = await readPdf(filePath);
  // With a single page the next check would prove nothing about page breaks.
  expect(pages.length).toBeGreaterThan(1);
  expect(pages.filter((text) => !text.includes('化禄'))).toEqual([]);
});

test('a picture has a readable QR code, unless it is switched off', async () => {
  const { answer, filePath } = await exportAs('png');
  expect(answer).toMatchObject({ ok: true, filePath });
  expect(await readQr(filePath)).toBe(SITE);

  // The setting is kept in the database and applies to later exports too. It is set back at the
  // end because the next test reads a code again.
  await page.evaluate(() => desk.db.setSetting('app.export.hideQr', '1'));
  await exportAs('png');
  await expect(readQr(filePath)).rejects.toThrow();
  const html = await exportAs('html');
  expect(readFileSync(html.filePath, 'utf8')).not.toContain('扫码访问');
  await page.evaluate(() => desk.db.setSetting('app.export.hideQr', '0'));
});

test('a picture is copied to the clipboard without a file box', async () => {
  const before = app.boxes.asked.length;
  const answer = await page.evaluate(
    (bodyHtml) =>
      desk.export.run({
        format: 'png',
        copyToClipboard: true,
        title: '甲',
        charts: [],
        bodyHtml,
        scene: 'note',
      }),
    notes(2),
  );
  expect(answer).toMatchObject({ ok: true, copied: true });
  // The number of questions is unchanged, so no file box was opened on the way to the clipboard.
  expect(app.boxes.asked).toHaveLength(before);
  await letReadClipboard(page);
  const copied = await page.evaluate(async () => {
    const [item] = await navigator.clipboard.read();
    return [...new Uint8Array(await (await item!.getType('image/png')).arrayBuffer())];
  });
  expect(await readQr(Buffer.from(copied))).toBe(SITE);
});

test('a text that is too long for a picture can still be exported as PDF', async () => {
  const { answer } = await exportAs('png', { bodyHtml: notes(700) });
  expect(answer).toEqual({
    ok: false,
    error: expect.stringMatching(/^导出失败：内容过长（\d{5}px），导出图片会难以查看，请改用 PDF$/),
  });
  const { filePath } = await exportAs('pdf', { bodyHtml: notes(700) });
  const { pages } = await readPdf(filePath);
  // The pages are joined before counting, so it does not matter where they break, and all 700
  // notes must be there.
  expect(pages.join('').match(/事业宫有禄/g)).toHaveLength(700);
});

test('closing the file box cancels the export, and only pictures can be copied', async () => {
  app.boxes.answer('saveFile', undefined);
  const answers = await page.evaluate(() => {
    const request = { format: 'pdf' as const, title: '甲', charts: [], bodyHtml: '', scene: '' };
    // Both requests start together, and `Promise.all` returns the answers in the order of the
    // requests. The first meets the closed file box, and the second is refused for its format.
    return Promise.all([
      desk.export.run(request),
      desk.export.run({ ...request, copyToClipboard: true }),
    ]);
  });
  expect(answers).toEqual([
    { canceled: true },
    { ok: false, error: '只有「图片」格式支持复制到剪切板' },
  ]);
});
