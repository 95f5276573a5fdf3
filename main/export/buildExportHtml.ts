import type { PlateFigure } from '@vondrel/bridge';
import { SHARE_WEBSITE_URL } from '@vondrel/bridge';
import { escapeHtml } from '../lib/escapeHtml';
import { buildSiteQrSvg } from './siteQr';
import { STYLE } from './style';

export interface ExportDocument {
  title: string;
  subtitle?: string;
  charts: readonly PlateFigure[];
  /** HTML, inserted as it is. */
  bodyHtml: string;
  watermark?: string;
  exportedAt: string;
  hideBrand: boolean;
}

/** The body holds answers and notes, and the file is opened in browsers that know nothing of us. */
const CONTENT_RULE =
  "default-src 'none'; img-src data:; font-src data:; style-src 'unsafe-inline'; " +
  "base-uri 'none'; form-action 'none'";

/** One document that needs nothing outside itself; every format shows the same one. */
export function buildExportHtml(document: ExportDocument): string {
  const { title, subtitle, charts, bodyHtml, watermark, exportedAt, hideBrand } = document;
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
<div class="doc-meta"><span>导出时间：${escapeHtml(exportedAt)}</span>${mark && `<span class="wm">${mark}</span>`}</div>
</header>
${charts.map((figure) => figureHtml(figure, title)).join('\n')}
<main class="body">${bodyHtml}</main>
<footer class="doc-foot">本文件由Vond导出于本地生成，仅供个人学习参考${mark && ` · ${mark}`}</footer>
${hideBrand ? '' : brandHtml()}
</body>
</html>
`;
}

function figureHtml({ dataUrl, caption }: PlateFigure, title: string): string {
  if (!dataUrl) return '';
  const image = `<img src="${escapeHtml(dataUrl)}" alt="${escapeHtml(caption || title)}">`;
  const below = caption ? `<figcaption>${escapeHtml(caption)}</figcaption>` : '';
  return `<figure class="chart">${image}${below}</figure>`;
}

function brandHtml(): string {
  const link = escapeHtml(SHARE_WEBSITE_URL);
  return `<section class="doc-brand">
${buildSiteQrSvg()}
<div class="doc-brand-text">
<div class="doc-brand-title">扫码访问Vond官网</div>
<div>获取最新版本与更新说明</div>
<a class="doc-brand-url" href="${link}">${link}</a>
</div>
</section>`;
}
