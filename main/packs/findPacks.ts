import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import type { InstalledPack } from '@vondrel/bridge';

/** Of a pack whose record is lost. People read it, too. */
export const UNKNOWN_VERSION = '未知';

/**
 * The packs that lie whole in their folders. Which version they are is not written there: the list
 * adds it when the content source publishes the same file.
 */
export function findPacks(folder: string): Record<string, InstalledPack> {
  const folders = readdirSync(folder, { withFileTypes: true }).filter((each) => each.isDirectory());
  const found = folders.map(({ name }) => findPack(name, join(folder, name)));
  return Object.fromEntries(found.flatMap((pack) => (pack ? [[pack.id, pack]] : [])));
}

/** An earlier version may still lie beside the present one. */
function findPack(id: string, folder: string): InstalledPack | undefined {
  return readdirSync(folder, { withFileTypes: true })
    .filter((entry) => entry.isFile() && !entry.name.startsWith('.'))
    .flatMap(({ name }) => recordOf(id, name, join(folder, name)) ?? [])
    .sort((a, b) => b.installedAt.localeCompare(a.installedAt))[0];
}

function recordOf(id: string, fileName: string, file: string): InstalledPack | undefined {
  try {
    const data = readFileSync(file);
    const content = Object(JSON.parse(data.toString('utf8'))) as object;
    if (!(Array.isArray(content) || 'entries' in content || 'book' in content)) return undefined;
    const md5 = createHash('md5').update(data).digest('hex');
    const installedAt = statSync(file).mtime.toISOString();
    const { length: size } = data;
    return { id, fileName, version: UNKNOWN_VERSION, size, md5, installedAt, kind: 'free' };
  } catch {
    // A picture, or half a pack.
    return undefined;
  }
}
