import { createHash } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { open, readFile, writeFile } from 'node:fs/promises';
import type { InstalledPack, PackMeta } from '@vondrel/bridge';
import { messageOf } from '../lib/failures';
import { renameNew } from '../lib/renameNew';
import { extractPackAssets } from './assets';
import { CONTAINER_MAGIC, parsePackContainer } from './container';
import { packFile } from './content';
import { DownloadError } from './downloadErrors';
import { noteInstalled } from './installed';

export async function fileMd5(file: string): Promise<string> {
  const hash = createHash('md5');
  for await (const piece of createReadStream(file)) hash.update(piece as Buffer);
  return hash.digest('hex');
}

/**
 * Installs a downloaded file whose checksum is right. The pack is added to the index last, so an
 * interrupted installation doesn't count.
 */
export async function installPack(meta: PackMeta, received: string): Promise<InstalledPack> {
  const { id, fileName, dir, version, size, md5 } = meta;
  if (await isContainer(received)) await unpack(meta, received);
  await renameNew(received, packFile(meta));
  const installedAt = new Date().toISOString();
  const record: InstalledPack = {
    id,
    fileName,
    ...(dir !== undefined && { dir }),
    version,
    size,
    md5,
    installedAt,
    kind: 'free',
  };
  noteInstalled(id, record);
  return record;
}

async function isContainer(file: string): Promise<boolean> {
  const handle = await open(file);
  try {
    const { buffer } = await handle.read(Buffer.alloc(4), 0, 4, 0);
    return buffer.toString('latin1') === CONTAINER_MAGIC;
  } finally {
    await handle.close();
  }
}

/**
 * Writes the container's pictures into the pack's folder and replaces the received file by its
 * text.
 */
async function unpack({ id, fileName }: PackMeta, received: string): Promise<void> {
  const { json, assets } = readContainer(await readFile(received));
  // A picture must not overwrite the text; some disks ignore upper and lower case.
  const isFree = (rel: string) => rel.split('/')[0]?.toLowerCase() !== fileName.toLowerCase();
  await extractPackAssets(
    id,
    assets.filter(({ rel }) => isFree(rel)),
  );
  await writeFile(`${received}.text`, JSON.stringify(json));
  await renameNew(`${received}.text`, received);
}

function readContainer(bytes: Uint8Array) {
  try {
    return parsePackContainer(bytes);
  } catch (error) {
    throw new DownloadError(messageOf(error), 'verify', { cause: error });
  }
}
