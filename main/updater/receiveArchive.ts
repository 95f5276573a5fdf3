import { createHash } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { mkdir, open, rm, stat } from 'node:fs/promises';
import { dirname } from 'node:path';
import type { ReleaseFile } from './feed';

/** The server's file isn't the one that the signed feed describes, so it must not be run. */
export class ForeignArchiveError extends Error {}

const SILENT_MS = 30_000;
const BROKEN = '与更新服务器的连接中断了';

/** Downloads the file, or the missing rest of it, and checks it. */
export async function receiveArchive(
  { url, size, sha256 }: ReleaseFile,
  part: string,
  onReceived: (bytes: number) => void,
): Promise<void> {
  await mkdir(dirname(part), { recursive: true });
  const held = (await stat(part).catch(() => undefined))?.size ?? 0;
  if (held < size) await receiveRest(url, size, part, held, onReceived);
  if ((await checksumOf(part)) === sha256) return;
  await rm(part);
  throw new ForeignArchiveError('下载的文件与更新信息不符，没有安装');
}

async function receiveRest(
  url: string,
  size: number,
  part: string,
  held: number,
  onReceived: (bytes: number) => void,
): Promise<void> {
  const silence = new AbortController();
  const timer = setTimeout(() => silence.abort(), SILENT_MS);
  const reply = await fetch(url, {
    headers: held > 0 ? { Range: `bytes=${held}-` } : {},
    signal: silence.signal,
  }).catch((cause: unknown) => {
    throw new Error('连不上更新服务器，请确认网络可用', { cause });
  });
  if (!reply.ok || !reply.body) throw new Error(`更新服务器没有给出文件（HTTP ${reply.status}）`);
  const isRest = reply.status === 206;
  const file = await open(part, isRest ? 'a' : 'w');
  try {
    let count = isRest ? held : 0;
    for await (const piece of piecesOf(reply.body)) {
      timer.refresh();
      count += piece.length;
      if (count > size) throw new ForeignArchiveError('更新服务器给出的文件过大，没有安装');
      await file.writeFile(piece);
      onReceived(count);
    }
    if (count < size) throw new Error(BROKEN);
  } finally {
    clearTimeout(timer);
    silence.abort();
    await file.close();
  }
}

async function* piecesOf(body: NonNullable<Response['body']>): AsyncGenerator<Uint8Array> {
  const reader = body.getReader();
  while (true) {
    const { done, value } = await reader.read().catch((cause: unknown) => {
      throw new Error(BROKEN, { cause });
    });
    if (done) return;
    yield value as Uint8Array;
  }
}

async function checksumOf(file: string): Promise<string> {
  const hash = createHash('sha256');
  for await (const piece of createReadStream(file)) hash.update(piece as Buffer);
  return hash.digest('hex');
}
