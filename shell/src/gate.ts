import type { SchemeAnswer } from './api';
import type { Page } from './browser/page';
import { PAGES_ORIGIN } from './content';
import type { Content } from './content';

interface PausedRequest {
  requestId: string;
  request: { url: string };
  resourceType: string;
  frameId: string;
}

export interface GateEvents {
  title: string;
  onOutsideAddress: (url: string) => void;
  /** The page asks for a new document, so everything of the previous one is over. */
  onDocument: () => void;
  /** The page's document, or a script or a style sheet of it, is missing on the disk. */
  onMissing: (url: string) => void;
}

/**
 * Checks every request of a page. Documents, scripts and styles come only from the application, so
 * that no foreign code can run where `desk` is. Images may also come over https.
 */
export function guardRequests(page: Page, content: Content, events: GateEvents): void {
  page.on<PausedRequest>('Fetch.requestPaused', (paused) => {
    void answer(paused).catch((error: unknown) => {
      if (page.closed) return;
      console.error(`[shell] ${paused.request.url}`, error);
      // Without an answer the page would wait for ever.
      page.tell('Fetch.failRequest', { requestId: paused.requestId, errorReason: 'Failed' });
    });
  });
  page.tell('Fetch.enable', { patterns: [{ urlPattern: '*' }] });

  async function answer({ requestId, request, resourceType, frameId }: PausedRequest) {
    const { url } = request;
    const isMainDocument = resourceType === 'Document' && frameId === page.id;
    const isCode = ['Document', 'Script', 'Stylesheet'].includes(resourceType);
    if (isMainDocument) events.onDocument();
    const own = await (isCode ? content.answerCode(url) : content.answer(url));
    if (own) {
      const isNeeded = isMainDocument || (isCode && resourceType !== 'Document');
      if (isNeeded && own.status !== 200) events.onMissing(url);
      await page.send('Fetch.fulfillRequest', {
        requestId,
        responseCode: own.status,
        responseHeaders: headers(own),
        body: toBody(own, isMainDocument ? events.title : undefined),
      });
      return;
    }
    if (resourceType === 'Image' && url.startsWith('https:')) {
      await page.send('Fetch.continueRequest', { requestId });
      return;
    }
    if (isMainDocument) events.onOutsideAddress(url);
    // After `Aborted` the browser keeps the page that is open.
    const errorReason = resourceType === 'Document' ? 'Aborted' : 'BlockedByClient';
    await page.send('Fetch.failRequest', { requestId, errorReason });
  }
}

function headers({ contentType }: SchemeAnswer) {
  return [
    { name: 'Content-Type', value: contentType ?? 'application/octet-stream' },
    { name: 'X-Content-Type-Options', value: 'nosniff' },
    { name: 'Cache-Control', value: 'no-store' },
    { name: 'Access-Control-Allow-Origin', value: PAGES_ORIGIN },
  ];
}

/** Puts the window's title into the document, so that it doesn't change while the page loads. */
function toBody({ body }: SchemeAnswer, title: string | undefined): string | undefined {
  if (!body) return undefined;
  const bytes = Buffer.from(body.buffer, body.byteOffset, body.byteLength);
  if (title === undefined) return bytes.toString('base64');
  const safe = title.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
  const html = bytes.toString('utf8').replace(/<title>[^<]*/, () => `<title>${safe}`);
  return Buffer.from(html).toString('base64');
}
