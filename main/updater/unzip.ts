import { createReadStream, createWriteStream } from 'node:fs';
import { mkdir, open } from 'node:fs/promises';
import type { FileHandle } from 'node:fs/promises';
import path from 'node:path';
import { pipeline } from 'node:stream/promises';
import { createInflateRaw } from 'node:zlib';

const END_SIZE = 22;
const ENTRY_SIZE = 46;
const HEAD_SIZE = 30;

interface Entry {
  name: string;
  /** File permissions; without them programs would not run. */
  mode: number;
  packedSize: number;
  headAt: number;
}

/**
 * Unpacks an archive of `npm run package`, without its top folder. Each file is flushed to the
 * disk, so that it survives a power cut.
 */
export async function unzip(archive: string, folder: string): Promise<void> {
  const file = await open(archive);
  try {
    for (const entry of await entriesOf(file)) {
      const target = path.join(folder, entry.name.slice(entry.name.indexOf('/')));
      if (!target.startsWith(folder + path.sep)) throw new Error(`${entry.name} 不在更新之内`);
      await mkdir(path.dirname(target), { recursive: true });
      const head = await read(file, entry.headAt, HEAD_SIZE);
      const start = entry.headAt + HEAD_SIZE + head.readUInt16LE(26) + head.readUInt16LE(28);
      await pipeline(
        createReadStream(archive, { start, end: start + entry.packedSize - 1 }),
        createInflateRaw(),
        createWriteStream(target, { mode: entry.mode, flush: true }),
      );
    }
  } finally {
    await file.close();
  }
}

async function entriesOf(file: FileHandle): Promise<Entry[]> {
  const { size } = await file.stat();
  const end = await read(file, size - END_SIZE, END_SIZE);
  const list = await read(file, end.readUInt32LE(16), end.readUInt32LE(12));
  const entries: Entry[] = [];
  for (let at = 0; at < list.length;) {
    const [nameSize, extraSize] = [list.readUInt16LE(at + 28), list.readUInt16LE(at + 30)];
    entries.push({
      name: list.toString('utf8', at + ENTRY_SIZE, at + ENTRY_SIZE + nameSize),
      mode: (list.readUInt32LE(at + 38) >>> 16) & 0o777,
      packedSize: list.readUInt32LE(at + 20),
      headAt: list.readUInt32LE(at + 42),
    });
    at += ENTRY_SIZE + nameSize + extraSize;
  }
  return entries;
}

async function read(file: FileHandle, position: number, length: number): Promise<Buffer> {
  const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, position);
  if (bytesRead < length) throw new Error('更新文件不完整');
  return buffer;
}
