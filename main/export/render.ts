import { setTimeout as wait } from 'node:timers/promises';
import { PICTURE_DENSITY } from '@vondrel/bridge';
import type { ShellImage, ShellWindow, ShellWindows } from '@vondrel/shell';
import { withCommonCharacters } from './commonCharacters';
import { FIT_TABLES } from './fitTables';
import { FIT_TO_PAGES } from './fitToPages';
import { withOurName } from './withOurName';

const RENDER_WIDTH = 1240;
const INITIAL_HEIGHT = 900;
/** Hardly any program shows a higher picture. */
const MAX_PNG_HEIGHT = 30_000;
/**
 * Up to this height, a picture has `PICTURE_DENSITY` pixels for each of the page. More would make
 * longer ones too large to send.
 */
const MAX_DENSE_HEIGHT = MAX_PNG_HEIGHT / PICTURE_DENSITY ** 2;
/** Pictures in the document are decoded after it counts as loaded. */
const AFTER_LOAD_MS = 120;
const AFTER_RESIZE_MS = 160;

/** Loads a document into an invisible window for `work`. Scripts in the document don't run. */
async function loadInHiddenWindow<T>(
  windows: ShellWindows,
  html: string,
  title: string,
  work: (window: ShellWindow) => Promise<T>,
): Promise<T> {
  const size = { width: RENDER_WIDTH, height: INITIAL_HEIGHT };
  const window = windows.create({ ...size, title, visible: false, scripts: false });
  try {
    await window.loadHtml(html);
    await wait(AFTER_LOAD_MS);
    return await work(window);
  } finally {
    window.destroy();
  }
}

/** Makes A4 pages; the document's title becomes the title of the PDF. */
export function renderPdf(
  windows: ShellWindows,
  html: string,
  title: string,
  foot: string,
): Promise<Uint8Array> {
  return loadInHiddenWindow(windows, html, title, async (window) => {
    await window.evaluate(FIT_TO_PAGES);
    const pdf = await window.printToPdf({
      printBackground: true,
      margins: { top: 0.3, bottom: 0.5, left: 0.3, right: 0.3 },
      headerTemplate: '<span></span>',
      footerTemplate: `<div style="display:flex;justify-content:space-between;width:100%;
padding:0 12mm;font-size:9px;color:#999"><span>${foot.replace(/[<>&"]/g, '')}</span>
<span><span class="pageNumber"></span>/<span class="totalPages"></span></span></div>`,
    });
    return withCommonCharacters(withOurName(pdf));
  });
}

/** The whole document as one picture. */
export function renderPngFullPage(
  windows: ShellWindows,
  html: string,
  title: string,
): Promise<ShellImage> {
  return loadInHiddenWindow(windows, html, title, async (window) => {
    await window.evaluate(FIT_TABLES);
    const [seenWidth, seenHeight] = await window.evaluate<[number, number]>(
      // The scroll height of a short document would be that of the window.
      '[document.documentElement.scrollWidth, document.documentElement.offsetHeight]',
    );
    const width = Math.max(RENDER_WIDTH, Math.ceil(seenWidth));
    const height = Math.max(1, Math.ceil(seenHeight));
    if (height > MAX_PNG_HEIGHT)
      throw new Error(`内容过长（${height}px），导出图片会难以查看，请改用 PDF`);
    await window.setContentSize(width, height);
    await wait(AFTER_RESIZE_MS);
    const density = height > MAX_DENSE_HEIGHT ? 1 : PICTURE_DENSITY;
    const image = await window.capture({ x: 0, y: 0, width, height }, density);
    if (image.empty) throw new Error('截图内容为空');
    return image;
  });
}
