import { createReadStream, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { basename, join } from 'node:path';

const PATH = '/desktop/';

/**
 * Serves the files that `npm run package` has made to updaters and browsers. Returns false for any
 * other request.
 */
export function sendRelease(
  folder: string,
  { url = '', headers }: IncomingMessage,
  response: ServerResponse,
): boolean {
  if (!url.startsWith(PATH)) return false;
  const file = join(folder, basename(url));
  const found = statSync(file, { throwIfNoEntry: false });
  const start = Number(/^bytes=(\d+)-$/.exec(headers.range ?? '')?.[1] ?? 0);
  if (!found?.isFile() || start >= found.size) {
    response.writeHead(found?.isFile() ? 416 : 404).end();
    return true;
  }
  response.writeHead(start > 0 ? 206 : 200, { 'Content-Length': found.size - start });
  createReadStream(file, { start }).pipe(response);
  return true;
}
