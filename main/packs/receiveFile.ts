import { open, rm, stat } from 'node:fs/promises';
import { connectionFailure } from '../online/connectionFailure';
import { DownloadError, DownloadOverflowError } from './downloadErrors';
import { contentHeaders } from './source';

const SILENT_MS = 30_000;
/** Status codes that a retry wouldn't change. */
const REFUSALS = [403, 404];

export interface Transfer {
  url: string;
  /**
   * The file that is written to. It stays if the program ends, so that the download can go on
   * later.
   */
  part: string;
  /** As the manifest says; 0 if unknown. */
  size: number;
  signal: AbortSignal;
  /** Gets the number of bytes that the file has so far. */
  onReceived: (bytes: number) => void;
}

/**
 * Downloads the file or the missing rest of it. Resolves to true if it continued an earlier part.
 */
export async function receiveFile(transfer: Transfer): Promise<boolean> {
  const { url, part, size, signal } = transfer;
  const start = await startOf(part, size);
  const silence = new AbortController();
  const timer = setTimeout(
    () => silence.abort(new Error('timeout: 内容源 30 秒没有响应')),
    SILENT_MS,
  );
  try {
    const range = start > 0 && { Range: `bytes=${start}-` };
    const reply = await fetch(url, {
      headers: { ...contentHeaders(), ...range },
      signal: AbortSignal.any([signal, silence.signal]),
    });
    if (reply.status !== 200 && reply.status !== 206) throw await refusal(reply, part);
    if (!reply.body) throw new Error('响应无流');
    const isResumed = reply.status === 206 && start > 0;
    await pumpToFile(reply.body, isResumed ? start : 0, transfer, () => timer.refresh());
    return isResumed;
  } finally {
    clearTimeout(timer);
    // Closes the connection of a download that was given up half-way.
    silence.abort();
  }
}

/**
 * How many bytes an earlier attempt has left. A part that isn't shorter than the file can't be
 * continued and is deleted.
 */
async function startOf(part: string, size: number): Promise<number> {
  const held = await stat(part).then(
    (found) => found.size,
    () => 0,
  );
  if (held < size) return held;
  await rm(part, { force: true });
  return 0;
}

async function refusal({ status }: Response, part: string): Promise<Error> {
  // The published file has become shorter than our part of it.
  if (status === 416) await rm(part, { force: true });
  const message =
    status === 404
      ? '内容包文件不存在（HTTP 404，可能尚未上传该包文件）'
      : `下载失败 HTTP ${status}`;
  return REFUSALS.includes(status) ? new DownloadError(message, 'http') : new Error(message);
}

/** Writes each piece before it reads the next, so that pieces don't pile up in memory. */
async function pumpToFile(
  body: NonNullable<Response['body']>,
  start: number,
  { part, size, onReceived }: Transfer,
  onPiece: () => void,
): Promise<void> {
  const file = await open(part, start > 0 ? 'a' : 'w');
  try {
    let count = start;
    for await (const piece of piecesOf(body)) {
      onPiece();
      await file.writeFile(piece);
      count += piece.length;
      onReceived(count);
      if (downloadOverflowed(count, size)) throw new DownloadOverflowError(count, size);
    }
    await file.sync();
  } finally {
    await file.close();
  }
}

export function downloadOverflowed(count: number, size: number): boolean {
  return size > 0 && count > size + Math.max(1024, Math.floor(size / 100));
}

async function* piecesOf(body: NonNullable<Response['body']>): AsyncGenerator<Uint8Array> {
  const reader = body.getReader();
  while (true) {
    const { done, value } = await reader.read().catch((error: Error) => {
      throw connectionFailure(error);
    });
    if (done) return;
    yield value as Uint8Array;
  }
}
