/*
 * Writes the pictures of a container into the pack's folder and later finds a pack's file again,
 * on disk or at the content source. Relative paths go through `assertSafeRelPath` first, and both
 * lookups turn a thrown error into undefined.
 */
import { statSync } from 'node:fs';
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, join, resolve, sep } from 'node:path';
import { isWebAddress } from '@vondrel/bridge';
import { renameNew, SHORT_PATIENCE_MS } from '../lib/renameNew';
import { currentApiEnv } from '../online/environment';
import { assertSafeRelPath } from './container';
import type { PackAsset } from './container';
import { installedPack, kbPackDir } from './installed';
import { contentUrl } from './source';

interface Written {
  written: number;
  failed: { rel: string; error: string }[];
}

/** Writes each file on its own: one that fails doesn't affect the others. */
export async function writeContainerAssets(
  folder: string,
  assets: readonly PackAsset[],
): Promise<Written> {
  const result: Written = { written: 0, failed: [] };
  for (const { rel, data } of assets) {
    try {
      const target = resolve(folder, assertSafeRelPath(rel));
      // An empty path resolves to the folder itself and is refused here, since the separator must
      // follow the folder's name.
      if (!target.startsWith(resolve(folder) + sep)) throw new Error('路径越界');
      await mkdir(dirname(target), { recursive: true });
      // The data goes to a `.part` file first, so an interrupted write leaves no half file under
      // the final name.
      await writeFile(`${target}.part`, data);
      await renameNew(`${target}.part`, target, SHORT_PATIENCE_MS);
      result.written++;
    } catch (error) {
      result.failed.push({ rel, error: error instanceof Error ? error.message : String(error) });
    }
  }
  return result;
}

/** Puts the pictures of a pack into its folder. */
export async function extractPackAssets(
  packId: string,
  assets: readonly PackAsset[],
): Promise<number> {
  const { written, failed } = await writeContainerAssets(kbPackDir(packId), assets);
  if (failed.length > 0) console.warn(`[kbpack] 部分资源未能写入 ${packId}`, failed);
  return written;
}

/** The path of a pack's file on this computer; undefined if it isn't there. */
export function packAssetPath(packId: string, relPath: string): string | undefined {
  try {
    if (!installedPack(packId)) return undefined;
    const file = join(kbPackDir(packId), assertSafeRelPath(relPath));
    // `statSync` throws for a missing file, which ends in the catch below; a folder gives
    // undefined too.
    return statSync(file).isFile() ? file : undefined;
  } catch {
    return undefined;
  }
}

/** The address of a pack's file at the content source. */
export function packAssetRemoteUrl(packId: string, relPath: string): string | undefined {
  try {
    const record = installedPack(packId);
    const path = assertSafeRelPath(relPath);
    if (!record) return undefined;
    // The address is returned as it was given, because the cleaned `path` has lost one slash of
    // its `//`.
    if (isWebAddress(relPath)) return relPath;
    if (!record.dir?.replaceAll('/', '')) return undefined;
    // Each part is encoded by itself to keep the slashes: `img/a b.svg` becomes `img/a%20b.svg`.
    const encoded = path.split('/').map(encodeURIComponent).join('/');
    return contentUrl(currentApiEnv(), record.dir, encoded);
  } catch {
    return undefined;
  }
}
