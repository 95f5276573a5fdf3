import { readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { isDiskFull } from '../lib/failures';
import { renameNew } from '../lib/renameNew';
import { resolveFileUrl } from './downloadLink';
import type { Release } from './feed';
import { receiveArchive } from './receiveArchive';
import { unzip } from './unzip';
import type { Versions } from './versions';

export interface Progress {
  percent: number;
  transferred: number;
  total: number;
  bytesPerSecond: number;
}

const PROGRESS_MS = 200;

/** Downloads and unpacks a release for the next start, unless it is there already. */
export async function bringVersion(
  { version, files }: Release,
  base: string,
  versions: Versions,
  onProgress: (progress: Progress) => void,
): Promise<void> {
  if (versions.hasFailed(version)) versions.forget(version);
  if (versions.list().includes(version)) return;
  const archive = files.find(({ url }) => url.toLowerCase().endsWith('.zip'));
  const url = resolveFileUrl(archive?.url, base);
  if (!archive || !url) throw new Error('更新信息里没有可用的文件');
  const part = join(versions.folder, `${archive.sha256}.part`);
  await removeUnfinished(versions.folder, part);
  try {
    await receiveArchive({ ...archive, url }, part, progressOf(archive.size, onProgress));
    // Unpacked under another name, so that a folder named after a version is always complete.
    const next = join(versions.folder, `${version}.new`);
    await unzip(part, next);
    await renameNew(next, versions.folderOf(version));
  } catch (failure) {
    // The user's own texts need what room is left.
    if (isDiskFull(failure)) await removeUnfinished(versions.folder).catch(warn);
    throw failure;
  }
  // If another program still reads the file, it is removed before the next download.
  await rm(part).catch(warn);
}

const warn = (error: unknown) => console.warn('[updater]', error);

/** Removes unfinished downloads, except for `kept`, which is resumed. */
async function removeUnfinished(folder: string, kept?: string): Promise<void> {
  for (const name of await readdir(folder).catch(() => [])) {
    const file = join(folder, name);
    if (/\.(part|new)$/.test(name) && file !== kept)
      await rm(file, { recursive: true, maxRetries: 3 });
  }
}

function progressOf(total: number, onProgress: (progress: Progress) => void) {
  const start = Date.now();
  let told = 0;
  let first: number | undefined;
  return (transferred: number): void => {
    first ??= transferred;
    const now = Date.now();
    if (now - told < PROGRESS_MS && transferred < total) return;
    told = now;
    const percent = Math.round((transferred / total) * 1000) / 10;
    const seconds = Math.max(1, now - start) / 1000;
    const bytesPerSecond = Math.round((transferred - first) / seconds);
    onProgress({ percent, transferred, total, bytesPerSecond });
  };
}
