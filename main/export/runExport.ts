/*
 * Carries out one export from the request to the finished file or clipboard picture. The target is
 * settled first, then the document is built as HTML, and a maker turns that page into the bytes of
 * the chosen format. The inner functions share the format, the path and the request of the call.
 * Errors while the document is made or written are logged and returned as a failed result, and
 * outcomes after the format check are tracked.
 */
import type { DialogResult, ExportRequest, ExportedDocument, OkResult } from '@vondrel/bridge';
import type { Shell, ShellWindow } from '@vondrel/shell';
import { getSetting } from '../db/dao/settings';
import { messageOf } from '../lib/failures';
import { writeChosen } from '../lib/writeChosen';
import { logError } from '../log/logger';
import { readLocal } from '../online/localUser';
import { track } from '../track/track';
import { buildExportHtml } from './buildExportHtml';
import { dialogSpec, suggestedName } from './fileBox';
import type { ExportFormat } from './fileBox';
import { frameTexts } from './frameTexts';
import { renderPdf, renderPngFullPage } from './render';

type ExportShell = Pick<Shell, 'clipboard' | 'dialogs' | 'windows'>;

const HIDE_QR_SETTING_KEY = 'app.export.hideQr';

interface Page {
  html: string;
  title: string;
  pageFoot: string;
}

/** Makes the file of each format from the document as a page. */
const MAKERS: Record<
  ExportFormat,
  (windows: ExportShell['windows'], page: Page) => Promise<Uint8Array>
> = {
  // A buffer's length counts bytes, so the reported size is right for Chinese text too.
  html: async (_, { html }) => Buffer.from(html, 'utf8'),
  pdf: (windows, { html, title, pageFoot }) => renderPdf(windows, html, title, pageFoot),
  png: async (windows, { html, title }) => (await renderPngFullPage(windows, html, title)).toPng(),
};

/** Asks for the file, makes the document and writes it, or puts its picture on the clipboard. */
export async function runExport(
  { clipboard, dialogs, windows }: ExportShell,
  owner: ShellWindow,
  request: ExportRequest,
): Promise<DialogResult<OkResult<ExportedDocument>>> {
  const { copyToClipboard = false, title, defaultName, scene } = request;
  // An unknown format counts as `html` from here on, so copying it to the clipboard is refused
  // below.
  const format = knownFormat(request.format);
  if (copyToClipboard && format !== 'png')
    return { ok: false, error: '只有「图片」格式支持复制到剪切板' };
  const count = (result: string, more = {}) =>
    track('export_action', { type: format, scene, result, ...more });

  // Asked before anything is rendered, so canceling costs no work.
  const filePath = copyToClipboard ? undefined : await askForFile();
  if (!copyToClipboard && !filePath) {
    count('canceled');
    return { canceled: true };
  }
  try {
    const bytes = await produce();
    count('ok', { bytes, target: filePath ? 'file' : 'clipboard' });
    return { ok: true, bytes, ...(filePath ? { filePath } : { copied: true }) };
  } catch (error) {
    logError('[export] 生成失败', error);
    count('fail');
    return { ok: false, error: `导出失败：${messageOf(error)}` };
  }

  function askForFile(): Promise<string | undefined> {
    const { title: boxTitle, name } = dialogSpec[format];
    return dialogs.saveFile({
      title: boxTitle,
      defaultPath: suggestedName(defaultName || title, format),
      filters: [{ name, extensions: [format] }],
      window: owner,
    });
  }

  /** Makes the document, writes or copies it, and resolves to its size in bytes. */
  async function produce(): Promise<number> {
    const watermark = getWatermark();
    // Without a watermark, the filter also keeps a dangling separator out of the foot.
    const pageFoot = [frameTexts(request.isTraditional).pageFoot, watermark]
      .filter(Boolean)
      .join(' · ');
    // The request is spread first, so that the values below win over fields of the same name.
    const html = buildExportHtml({
      ...request,
      watermark,
      exportedAt: new Date().toLocaleString('zh-CN', { hourCycle: 'h23' }),
      hideBrand: getSetting(HIDE_QR_SETTING_KEY) === '1',
    });
    if (filePath) {
      const data = await MAKERS[format](windows, { html, title, pageFoot });
      await writeChosen(filePath, data);
      return data.length;
    }
    // Without a path this is a copy, and the check at the start left only `png` for that.
    const image = await renderPngFullPage(windows, html, title);
    // Encoded only to learn the size; the clipboard gets the image itself.
    const png = await image.toPng();
    await clipboard.write({ image });
    return png.length;
  }
}

function knownFormat(format: ExportFormat): ExportFormat {
  // `in` would also accept inherited names such as `toString`, for which there is no maker.
  return Object.hasOwn(MAKERS, format) ? format : 'html';
}

/** The id of the user; if it can't be read, the document has no watermark. */
function getWatermark(): string | undefined {
  try {
    return readLocal()?.uid.trim() || undefined;
  } catch {
    return undefined;
  }
}
