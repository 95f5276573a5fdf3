import type { ExportRequest } from '@vondrel/bridge';

export type ExportFormat = ExportRequest['format'];

/** What the save box says for each format. */
export const dialogSpec: Record<ExportFormat, { title: string; name: string }> = {
  pdf: { title: '导出为 PDF', name: 'PDF 文档' },
  html: { title: '导出为 HTML', name: 'HTML 文档' },
  png: { title: '导出为图片', name: 'PNG 图片' },
};

const LONGEST = 80;
/**
 * A file name can have 255 bytes, of which the time and the ending need 20. A Chinese character
 * takes three.
 */
const MOST_BYTES = 235;

/** Turns any text into the base of a file name that is valid on every system. */
export function safeFileName(text: string): string {
  const safe = (text || '导出')
    // oxlint-disable-next-line no-control-regex
    .replace(/[\\/:*?"<>|\u0000-\u001f]/g, '_')
    .replace(/\s+/g, ' ')
    .trim();
  const letters = Array.from(safe).slice(0, LONGEST);
  while (Buffer.byteLength(letters.join('')) > MOST_BYTES) letters.pop();
  return letters.join('') || '导出';
}

/** Such as `张三_20260214093005.pdf`; the time is UTC. */
export function suggestedName(base: string, format: ExportFormat): string {
  const time = new Date().toISOString().replace(/\D/g, '').slice(0, 14);
  return `${safeFileName(base)}_${time}.${format}`;
}
