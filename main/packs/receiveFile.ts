import { open, rm, stat } from 'node:fs/promises';
import { connectionFailure } from '../online/connectionFailure';
import { DownloadError, DownloadOverflowError } from './downloadErrors';
import { contentHeaders } from './source';

const SILENT_MS = 30_000;
/** What the content source will say again a moment later. */
const REFUSALS = [403, 404];

export interface Transfer {
  url: string;
  /** Holds what has arrived, also after the program has ended. */
  part: string;
  /** As declared; 0 when nothing is known. */
  size: number;
  signal: AbortSignal;
  /** Bytes that the file holds. */
  onReceived: (bytes: number) => void;
}

/** Brings the file, or what is missing of it; tells whether it went on from an earlier part. */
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
    // Ends a transfer that was given up half-way.
    silence.abort();
  }
}

/** How much is there already. A part that is too long belongs to another version. */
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
  // The file has become shorter than the part of it that is here.
  if (status === 416) await rm(part, { force: true });
  const message =
    status === 404
      ? '内容包文件不存在（HTTP 404，可能尚未上传该包文件）'
      : `下载失败 HTTP ${status}`;
  return REFUSALS.includes(status) ? new DownloadError(message, 'http') : new Error(message);
}

/** One piece after the other: the next one is asked for when this one is in the file. */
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
