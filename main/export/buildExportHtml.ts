import type { PlateFigure } from '@vondrel/bridge';
import { PICTURE_DENSITY, SHARE_WEBSITE_URL, escapeHtml } from '@vondrel/bridge';
import { frameTexts } from './frameTexts';
import { buildSiteQrSvg } from './siteQr';
import { STYLE } from './style';

export interface ExportDocument {
  title: string;
  subtitle?: string;
  charts: readonly PlateFigure[];
  /** HTML, inserted as it is. */
  bodyHtml: string;
  isTraditional?: boolean;
  watermark?: string;
  exportedAt: string;
  hideBrand: boolean;
}

/**
 * The body contains answers and notes, and the file is opened in ordinary browsers. So it may run
 * no scripts and send no requests.
 */
const CONTENT_RULE =
  "default-src 'none'; img-src data:; font-src data:; style-src 'unsafe-inline'; " +
  "base-uri 'none'; form-action 'none'";

/** Builds a document that needs no other files. All export formats are made from it. */
export function buildExportHtml(document: ExportDocument): string {
  const { title, subtitle, charts, bodyHtml, watermark, exportedAt, hideBrand } = document;
  const texts = frameTexts(document.isTraditional);
  const mark = watermark ? escapeHtml(watermark) : '';
  return `<!doctype html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${CONTENT_RULE}">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escapeHtml(title)}</title>
<style>${STYLE}</style>
</head>
<body>
<header class="doc-head">
<h1 class="doc-title">${escapeHtml(title)}</h1>
${subtitle ? `<p class="doc-sub">${escapeHtml(subtitle)}</p>` : ''}
<div class="doc-meta"><span>${texts.exportedAt}${escapeHtml(exportedAt)}</span>${mark && `<span class="wm">${mark}</span>`}</div>
</header>
${charts.map((figure) => figureHtml(figure, title)).join('\n')}
<main class="body">${bodyHtml}</main>
<footer class="doc-foot">${texts.origin}${mark && ` · ${mark}`}</footer>
${hideBrand ? '' : brandHtml(texts)}
</body>
</html>
`;
}

function figureHtml({ dataUrl, caption, isBazi }: PlateFigure, title: string): string {
  if (!dataUrl) return '';
  const size = `max-width: min(100%, ${widthOnPage(dataUrl)}px)`;
  const image = `<img src="${escapeHtml(dataUrl)}" alt="${escapeHtml(caption || title)}" style="${size}">`;
  const below = caption ? `<figcaption>${escapeHtml(caption)}</figcaption>` : '';
  return `<figure class="chart${isBazi ? ' bazi' : ''}">${image}${below}</figure>`;
}

/**
 * The width at which the document shows a picture if it has room: a pixel for each
 * `PICTURE_DENSITY` of the picture. Boards are captured with three for each of their own, so they
 * are shown 1.5 times as large and fill the page.
 */
function widthOnPage(png: string): number {
  const header = Buffer.from(png.slice(png.indexOf(',') + 1, png.indexOf(',') + 33), 'base64');
  return Math.round(header.readUInt32BE(16) / PICTURE_DENSITY);
}

function brandHtml({ site, siteOffers }: ReturnType<typeof frameTexts>): string {
  const link = escapeHtml(SHARE_WEBSITE_URL);
  return `<section class="doc-brand">
${buildSiteQrSvg()}
<div class="doc-brand-text">
<div class="doc-brand-title">${site}</div>
<div>${siteOffers}</div>
<a class="doc-brand-url" href="${link}">${link}</a>
</div>
</section>`;
}
