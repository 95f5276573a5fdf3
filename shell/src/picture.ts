/*
 * Turns what a browser page shows into image or PDF bytes by sending it `Page` commands. `capture`
 * takes the area strip by strip, each command waiting for the one before, and joins the strips at
 * the end, while `printToPdf` needs a single command. Both get base64 text back and decode it.
 */
import type { PdfOptions, Rect, ShellImage } from './api';
import type { Page } from './browser/page';
import { NO_IMAGE, pngImage, stack } from './images';

/** Higher areas are captured in strips, because the browser can't paint them in one piece. */
const HIGHEST_STRIP = 4000;

/**
 * Captures a rectangle of the page as it is displayed. `scale` multiplies the screen's resolution.
 */
export async function capture(
  page: Page,
  rect: Rect | undefined,
  scale: number,
): Promise<ShellImage> {
  const area = rect ?? (await viewport(page));
  // Negated so that NaN sizes end here too, not only areas smaller than one pixel. No screenshot
  // is requested for them.
  if (!(area.width >= 1 && area.height >= 1)) return NO_IMAGE;
  const strips: ShellImage[] = [];
  // Heights here are CSS pixels before scaling: with scale 2 a strip is 2000 high, so an area of
  // 4500 gives strips of 2000, 2000 and 500.
  const highest = Math.floor(HIGHEST_STRIP / scale);
  for (let top = 0; top < area.height; top += highest) {
    const height = Math.min(highest, area.height - top);
    const { data } = await page.send<{ data: string }>('Page.captureScreenshot', {
      format: 'png',
      clip: { ...area, y: area.y + top, height, scale },
      optimizeForSpeed: true,
    });
    strips.push(pngImage(Buffer.from(data, 'base64')));
  }
  return stack(strips);
}

async function viewport(page: Page): Promise<Rect> {
  const { cssVisualViewport: seen } = await page.send<{
    cssVisualViewport: { pageX: number; pageY: number; clientWidth: number; clientHeight: number };
  }>('Page.getLayoutMetrics');
  return { x: seen.pageX, y: seen.pageY, width: seen.clientWidth, height: seen.clientHeight };
}

export async function printToPdf(page: Page, options: PdfOptions): Promise<Uint8Array> {
  const { printBackground, margins, headerTemplate, footerTemplate } = options;
  const { data } = await page.send<{ data: string }>('Page.printToPDF', {
    printBackground,
    // A4 in inches.
    paperWidth: 8.27,
    paperHeight: 11.69,
    marginTop: margins?.top,
    marginBottom: margins?.bottom,
    marginLeft: margins?.left,
    marginRight: margins?.right,
    displayHeaderFooter: headerTemplate !== undefined || footerTemplate !== undefined,
    headerTemplate: headerTemplate ?? '<span></span>',
    footerTemplate: footerTemplate ?? '<span></span>',
  });
  return Buffer.from(data, 'base64');
}
